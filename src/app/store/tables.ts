import type {
  AllowancePendingRecord,
  AssetTokenRecord,
  ChainRecord,
  ContactRecord,
  TxRecord,
  WalletRecord,
} from '@/app/models/types';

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

/** A row that a session added or removed. */
interface Coming {
  id: string;
  row: object;
  isGone: boolean;
}

type IndexFollower = (field: string, comings: Coming[]) => Index;

/** Keeps a copy of an index up with the rows that come and go; it copies only the groups it changes. */
function makeFollower(known: Index): IndexFollower {
  let index = known;
  let seen = 0;
  const ownGroups = new Map<unknown, string[]>();
  return (field, comings) => {
    if (seen < comings.length && index === known) index = new Map(known);
    for (; seen < comings.length; seen += 1) {
      const { id, row, isGone } = comings[seen] as Coming;
      const value = (row as Record<string, unknown>)[field];
      const group = ownGroups.get(value) ?? [...(index.get(value) ?? [])];
      if (isGone) group.splice(group.indexOf(id), 1);
      else group.push(id);
      ownGroups.set(value, group);
      index.set(value, group);
    }
    return index;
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
  const ownChunks = new Set<number>();
  const removed = new Set<string>();
  const staleFields = new Set<string>();
  let comings: Coming[] = [];
  const followers = new Map<string, IndexFollower>();

  const get = (id: string) => readRow({ slots, chunks }, id) as Row | undefined;
  const isChanged = () => ownChunks.size > 0;

  const write = (slot: number, row: Row | undefined) => {
    const position = slot >> CHUNK_BITS;
    if (!isChanged()) chunks = chunks.slice();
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

  /** Indexes hold ids alone: they outlive every update but that of their field. */
  const markStale = (before: Row, after: Row) => {
    for (const field of indexesOf(base).keys()) {
      const key = field as keyof Row;
      if (before[key] !== after[key]) staleFields.add(field);
    }
  };

  /** The index with the rows that came and went so far; none where it has to be built anew. */
  const followIndex = (field: string): Index | undefined => {
    const known = indexesOf(base).get(field);
    if (!known || staleFields.has(field)) return undefined;
    let follower = followers.get(field);
    if (!follower) {
      follower = makeFollower(known);
      followers.set(field, follower);
    }
    return follower(field, comings);
  };

  return {
    get,
    all,
    where: (field, value) => {
      if (!isChanged()) return getRowsWhere(base, field, value);
      const index = followIndex(field);
      if (!index) return all().filter((row) => row[field as keyof Row] === value);
      return (index.get(value) ?? []).map((id) => get(id) as Row);
    },
    put: (id, row) => {
      const before = get(id);
      if (before) markStale(before, row);
      else {
        comings.push({ id, row, isGone: false });
        if (removed.has(id)) settleItems();
        added.push(id);
        if (!slots.has(id)) slots.set(id, slots.size);
      }
      write(slots.get(id) as number, row);
    },
    remove: (id) => {
      const before = get(id);
      if (!before) return;
      comings.push({ id, row: before, isGone: true });
      write(slots.get(id) as number, undefined);
      removed.add(id);
    },
    finish: () => {
      if (!isChanged()) return base;
      const table = makeTable(settleItems(), { slots, chunks }, base.meta) as Table<Row>;
      const indexes = [...indexesOf(base).keys()].flatMap((field) => {
        const index = followIndex(field);
        return index ? [[field, index] as const] : [];
      });
      indexesByTable.set(table, new Map(indexes));
      base = table;
      ownChunks.clear();
      staleFields.clear();
      followers.clear();
      comings = [];
      return table;
    },
  };
}
