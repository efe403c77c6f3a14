/*
 * Turns the `db` slice into JSON text through generators, so that a consumer can pause between
 * pieces or join them all at once.
 */
import { type DbState, getRow, type Table } from '@/app/store/tables';

const ROWS_A_PIECE = 100;

function* serializeTable(table: Table): Generator<string> {
  const { items, meta } = table;
  yield `{"items":${JSON.stringify(items)},"itemsById":{`;
  let separator = '';
  for (let start = 0; start < items.length; start += ROWS_A_PIECE) {
    const rows = items.slice(start, start + ROWS_A_PIECE).map((id) => [id, getRow(table, id)]);
    // Without its outer braces each chunk fits into the one object around it: `{"a":1}` becomes
    // `"a":1`.
    const text = JSON.stringify(Object.fromEntries(rows)).slice(1, -1);
    // Undefined rows leave no text, and a comma for them would break the JSON.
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
