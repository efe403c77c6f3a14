import { type DbState, getChunks, type Table } from '@/store/tables';

const bigIntToText = (_key: string, value: unknown) => (typeof value === 'bigint' ? String(value) : value);

const toText = (value: unknown) => {
  try {
    return JSON.stringify(value);
  } catch {
    // One number that JSON can't hold must not keep all wallets from being stored.
    return JSON.stringify(value, bigIntToText);
  }
};

/** The text of rows that have been written before. */
const knownTexts = new WeakMap<object, string>();

const serializeRows = ({ ids, rows }: ReturnType<typeof getChunks>[number]) => {
  let text = knownTexts.get(rows);
  if (text === undefined) {
    text = toText(Object.fromEntries(ids.map((id, index) => [id, rows[index]]))).slice(1, -1);
    knownTexts.set(rows, text);
  }
  return text;
};

function* serializeTable(table: Table): Generator<string> {
  const { items, meta } = table;
  yield `{"items":${JSON.stringify(items)},"itemsById":{`;
  let separator = '';
  for (const chunk of getChunks(table)) {
    const text = serializeRows(chunk);
    if (!text) continue;
    yield separator + text;
    separator = ',';
  }
  yield `},"meta":${JSON.stringify(meta ?? {})}}`;
}

/** The `db` slice as JSON text, piece by piece, without the exchange pairs of older versions. */
export function* serializeDb(db: DbState): Generator<string> {
  yield '{';
  let separator = '';
  for (const [name, table] of Object.entries(db)) {
    if (name === 'ExchangePair' || !table) continue;
    yield `${separator}${JSON.stringify(name)}:`;
    yield* serializeTable(table);
    separator = ',';
  }
  yield '}';
}
