import type {
  AllowancePendingRecord,
  AssetTokenRecord,
  ChainRecord,
  ContactRecord,
  TxRecord,
  WalletRecord,
} from '@/store/models/types';

/** The record of each model, in the order in which the models are registered. */
export interface ModelRecords {
  Chain: ChainRecord;
  Wallet: WalletRecord;
  AssetToken: AssetTokenRecord;
  Tx: TxRecord;
  Contact: ContactRecord;
  AllowancePending: AllowancePendingRecord;
}

export type ModelName = keyof ModelRecords;

/** One object table as it is stored: ids in insertion order and the rows by id. */
export interface Table<Row = unknown> {
  items: string[];
  itemsById: Record<string, Row>;
  meta: Record<string, unknown>;
}

export type DbState = { [Name in ModelName]: Table<ModelRecords[Name]> };

/**
 * The rows behind a table. Each id has a slot for good, and rows lie in chunks by slot, so that a new
 * version of a table copies only the chunks it changes.
 */
interface Rows {
  slots: Map<string, number>;
  chunks: (object | undefined)[][];
}

type Index = Map<unknown, string[]>;

const CHUNK_BITS = 7;
const CHUNK_MASK = (1 << CHUNK_BITS) - 1;

const rowsByTable = new WeakMap<object, Rows>();
const indexesByTable = new WeakMap<object, Map<string, Index>>();

const readRow = ({ slots, chunks }: Rows, id: string) => {
  const slot = slots.get(id);
  return slot === undefined ? undefined : chunks[slot >> CHUNK_BITS]?.[slot & CHUNK_MASK];
};

const rowsOf = (table: Table): Rows => {
  if (table.items.length === 0) return { slots: new Map(), chunks: [] };
  let rows = rowsByTable.get(table);
  if (!rows) {
    rows = { slots: new Map(), chunks: [] };
    const { slots, chunks } = rows;
    for (const id of table.items) {
      const slot = slots.get(id) ?? slots.size;
      slots.set(id, slot);
      chunks[slot >> CHUNK_BITS] ??= [];
      (chunks[slot >> CHUNK_BITS] as object[])[slot & CHUNK_MASK] = table.itemsById[id] as object;
    }
    rowsByTable.set(table, rows);
  }
  return rows;
};

/** `itemsById` is built when something asks for it: with many rows that costs more than most actions. */
const makeTable = (items: string[], rows: Rows, meta: Table['meta']): Table => {
  let itemsById: Record<string, unknown> | undefined;
  const table: Table = {
    items,
    get itemsById() {
      itemsById ??= Object.fromEntries(items.map((id) => [id, readRow(rows, id)]));
      return itemsById;
    },
    meta,
  };
  rowsByTable.set(table, rows);
  return table;
};

export const EMPTY_TABLE: Table<never> = { items: [], itemsById: {}, meta: {} };

export const getRow = <Row>(table: Table<Row>, id: string) => readRow(rowsOf(table), id) as Row | undefined;

/** The ids and rows by chunk. Versions of a table share the row lists of all chunks that are the same. */
export const getChunks = (table: Table) => {
  const { slots, chunks } = rowsOf(table);
  const ids = [...slots.keys()];
  return chunks.map((rows, position) => ({
    ids: ids.slice(position << CHUNK_BITS, (position + 1) << CHUNK_BITS),
    rows,
  }));
};

const indexesOf = (table: Table) => {
  let indexes = indexesByTable.get(table);
  if (!indexes) {
    indexes = new Map();
    indexesByTable.set(table, indexes);
  }
  return indexes;
};

const indexOf = (table: Table, field: string) => {
  const indexes = indexesOf(table);
  let index = indexes.get(field);
  if (!index) {
    index = new Map();
    for (const id of table.items) {
      const value = (getRow(table, id) as Record<string, unknown>)[field];
      const group = index.get(value);
      if (group) group.push(id);
      else index.set(value, [id]);
    }
    indexes.set(field, index);
  }
  return index;
};

/** The rows whose field holds exactly the value, found through an index. */
export const getRowsWhere = <Row>(table: Table<Row>, field: string, value: unknown) =>
  (indexOf(table, field).get(value) ?? []).map((id) => getRow(table, id) as Row);

/** The indexes of a table while rows change; it copies only the groups that do. */
function draftIndexes(known: Map<string, Index>) {
  const indexes = new Map(known);
  const own = new Set<Index | string[]>();

  const getGroup = (field: string, row: object) => {
    let index = indexes.get(field) as Index;
    if (!own.has(index)) {
      index = new Map(index);
      own.add(index);
      indexes.set(field, index);
    }
    const value = (row as Record<string, unknown>)[field];
    let group = index.get(value);
    if (!group || !own.has(group)) {
      group = group?.slice() ?? [];
      own.add(group);
      index.set(value, group);
    }
    return group;
  };

  return {
    indexes,
    add: (id: string, row: object) => {
      for (const field of indexes.keys()) getGroup(field, row).push(id);
    },
    remove: (id: string, row: object) => {
      for (const field of indexes.keys()) {
        const group = getGroup(field, row);
        group.splice(group.indexOf(id), 1);
      }
    },
    /** Groups keep the order of the table: an index whose field changes is built anew when it is needed. */
    update: <Row extends object>(before: Row, after: Row) => {
      for (const field of indexes.keys()) {
        if (before[field as keyof Row] !== after[field as keyof Row]) indexes.delete(field);
      }
    },
  };
}

/** A table during one session: it copies what it changes and leaves the table it began with as it was. */
export interface TableDraft<Row> {
  get: (id: string) => Row | undefined;
  all: () => Row[];
  where: (field: string, value: unknown) => Row[];
  put: (id: string, row: Row) => void;
  remove: (id: string) => void;
  /** The table so far; the same one when nothing has changed. */
  finish: () => Table<Row>;
}

export function draftTable<Row extends object>(source: Table<Row>): TableDraft<Row> {
  let { slots, chunks } = rowsOf(source);
  let base = source;
  let { items } = base;
  let added: string[] = [];
  const removed = new Set<string>();
  const ownChunks = new Set<number>();
  /** There from the first change on: the base may get further indexes later, which know nothing of it. */
  let draft: ReturnType<typeof draftIndexes> | undefined;

  const get = (id: string) => readRow({ slots, chunks }, id) as Row | undefined;

  const startDraft = () => {
    chunks = chunks.slice();
    draft = draftIndexes(indexesOf(base));
    return draft;
  };

  const write = (slot: number, row: Row | undefined) => {
    const position = slot >> CHUNK_BITS;
    if (!ownChunks.has(position)) {
      chunks[position] = chunks[position]?.slice() ?? [];
      ownChunks.add(position);
    }
    (chunks[position] as (object | undefined)[])[slot & CHUNK_MASK] = row;
  };

  /** The ids in order, once added and removed ones are accounted for. */
  const settleItems = () => {
    if (added.length > 0) items = items.concat(added);
    if (removed.size > 0) items = items.filter((id) => !removed.has(id));
    added = [];
    removed.clear();
    return items;
  };

  const all = () => settleItems().map((id) => get(id) as Row);

  return {
    get,
    all,
    where: (field, value) => {
      if (!draft) return getRowsWhere(base, field, value);
      const index = draft.indexes.get(field);
      if (!index) return all().filter((row) => row[field as keyof Row] === value);
      return (index.get(value) ?? []).map((id) => get(id) as Row);
    },
    put: (id, row) => {
      const { add, update } = draft ?? startDraft();
      const before = get(id);
      if (before) update(before, row);
      else {
        add(id, row);
        if (removed.has(id)) settleItems();
        added.push(id);
        if (!slots.has(id)) slots.set(id, slots.size);
      }
      write(slots.get(id) as number, row);
    },
    remove: (id) => {
      const before = get(id);
      if (!before) return;
      (draft ?? startDraft()).remove(id, before);
      write(slots.get(id) as number, undefined);
      removed.add(id);
    },
    finish: () => {
      if (!draft) return base;
      base = makeTable(settleItems(), { slots, chunks }, base.meta) as Table<Row>;
      indexesByTable.set(base, draft.indexes);
      draft = undefined;
      ownChunks.clear();
      return base;
    },
  };
}
