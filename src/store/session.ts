import deepEqual from 'fast-deep-equal';
import {
  type DbState,
  draftTable,
  EMPTY_TABLE,
  getRow,
  getRowsWhere,
  type ModelName,
  type ModelRecords,
  type Table,
  type TableDraft,
} from '@/store/tables';

/** Reverse relations: the model whose rows a row reaches under that name. */
interface Relations {
  Chain: { wallets: 'Wallet'; assetTokens: 'AssetToken'; txs: 'Tx'; contacts: 'Contact' };
  Wallet: { assetTokens: 'AssetToken' };
  AssetToken: Record<never, never>;
  Tx: Record<never, never>;
  Contact: Record<never, never>;
  AllowancePending: Record<never, never>;
}

const FOREIGN_KEYS: { [Name in ModelName]?: Record<string, [ModelName, string]> } = {
  Chain: {
    wallets: ['Wallet', 'chainType'],
    assetTokens: ['AssetToken', 'chainType'],
    txs: ['Tx', 'chainType'],
    contacts: ['Contact', 'chainType'],
  },
  Wallet: { assetTokens: ['AssetToken', 'walletId'] },
};

export interface RowSet<Row> {
  /** The rows' plain records in table order; they belong to the store and must not be changed. */
  toRefArray: () => Row[];
  filter: (test: (row: Row) => boolean) => RowSet<Row>;
  delete: () => void;
}

export type ModelRow<Name extends ModelName> = {
  /** The plain record, which belongs to the store and must not be changed. */
  readonly ref: ModelRecords[Name];
  /** Does nothing when every given field already has its value. */
  update: (fields: Partial<ModelRecords[Name]>) => void;
  delete: () => void;
} & {
  readonly [Relation in keyof Relations[Name]]: Relations[Name][Relation] extends ModelName
    ? RowSet<ModelRecords[Relations[Name][Relation]]>
    : never;
};

export type NewRecord<Name extends ModelName> = Partial<ModelRecords[Name]> & { id: string };

export interface ModelTable<Name extends ModelName> {
  create: (record: NewRecord<Name>) => ModelRow<Name>;
  /** Creates the row, or updates it with the given fields. */
  upsert: (record: NewRecord<Name>) => ModelRow<Name>;
  withId: (id: string) => ModelRow<Name> | null;
  idExists: (id: string) => boolean;
  all: () => RowSet<ModelRecords[Name]>;
  /** The rows whose field holds exactly this value, without a walk through the whole table. */
  where: <Field extends keyof ModelRecords[Name] & string>(
    field: Field,
    value: ModelRecords[Name][Field],
  ) => RowSet<ModelRecords[Name]>;
}

export type Session = { readonly [Name in ModelName]: ModelTable<Name> } & {
  /** The state with the session's changes; the same object when there are none. */
  readonly state: DbState;
};

/** Something a session has read: called on another state it tells whether that has changed. */
export type Read = (db: DbState) => readonly unknown[];

export interface SessionOptions {
  defaults: { [Name in ModelName]: () => Partial<ModelRecords[Name]> };
  /** Writes into the given state object instead of yielding a new one. */
  isMutable?: boolean;
  onRead?: (read: Read) => void;
}

type AnyRow = Record<string, unknown> & { id: string };

const tableOf = (db: DbState, name: ModelName) => (db?.[name] ?? EMPTY_TABLE) as Table<AnyRow>;

export function openSession(source: DbState, options: SessionOptions): Session {
  const { defaults, isMutable, onRead } = options;
  const drafts = new Map<ModelName, TableDraft<AnyRow>>();
  const models = new Map<ModelName, unknown>();

  const draftOf = (name: ModelName) => {
    let draft = drafts.get(name);
    if (!draft) {
      draft = draftTable(tableOf(source, name));
      drafts.set(name, draft);
    }
    return draft;
  };

  const written = (name: ModelName) => {
    if (!isMutable) return;
    Object.assign(source, { [name]: draftOf(name).finish() });
  };

  const put = (name: ModelName, row: AnyRow) => {
    draftOf(name).put(row.id, row);
    written(name);
  };

  const remove = (name: ModelName, id: string) => {
    draftOf(name).remove(id);
    written(name);
  };

  const rowSet = (name: ModelName, rows: AnyRow[]): RowSet<AnyRow> => ({
    toRefArray: () => rows,
    filter: (test) => rowSet(name, rows.filter(test)),
    delete: () => {
      for (const { id } of rows) remove(name, id);
    },
  });

  const where = (name: ModelName, field: string, value: unknown) => {
    onRead?.((db) => getRowsWhere(tableOf(db, name), field, value));
    return rowSet(name, draftOf(name).where(field, value));
  };

  /** Records come from JSON again and again, so equal content counts as no change. */
  const update = (name: ModelName, id: string, fields: Partial<AnyRow>) => {
    const row = draftOf(name).get(id);
    if (!row) return;
    const changed = Object.entries(fields).filter(([field, value]) => !deepEqual(row[field], value));
    if (changed.length > 0) put(name, { ...row, ...Object.fromEntries(changed), id });
  };

  const modelRow = (name: ModelName, id: string) => {
    const row = {
      get ref() {
        return draftOf(name).get(id);
      },
      update: (fields: Partial<AnyRow>) => update(name, id, fields),
      delete: () => remove(name, id),
    };
    for (const [relation, [model, field]] of Object.entries(FOREIGN_KEYS[name] ?? {})) {
      Object.defineProperty(row, relation, { get: () => where(model, field, id) });
    }
    return row;
  };

  const modelTable = (name: ModelName) => {
    const create = (record: AnyRow) => {
      const row = { ...record };
      for (const [field, value] of Object.entries(defaults[name]())) {
        if (row[field] === undefined) row[field] = value;
      }
      put(name, row);
      return modelRow(name, record.id);
    };
    return {
      create,
      upsert: (record: AnyRow) => {
        if (!draftOf(name).get(record.id)) return create(record);
        update(name, record.id, record);
        return modelRow(name, record.id);
      },
      withId: (id: string) => {
        onRead?.((db) => [getRow(tableOf(db, name), id)]);
        return draftOf(name).get(id) ? modelRow(name, id) : null;
      },
      idExists: (id: string) => {
        onRead?.((db) => [getRow(tableOf(db, name), id) !== undefined]);
        return draftOf(name).get(id) !== undefined;
      },
      all: () => {
        onRead?.((db) => [versionOf(tableOf(db, name))]);
        return rowSet(name, draftOf(name).all());
      },
      where: (field: string, value: unknown) => where(name, field, value),
    };
  };

  const session = {
    get state() {
      if (isMutable) return source;
      const changed: Partial<Record<ModelName, unknown>> = {};
      for (const [name, draft] of drafts) {
        const table = draft.finish();
        if (table !== source[name]) changed[name] = table;
      }
      return Object.keys(changed).length > 0 ? { ...source, ...changed } : source;
    },
  };
  for (const name of Object.keys(defaults) as ModelName[]) {
    Object.defineProperty(session, name, {
      get: () => {
        if (!models.has(name)) models.set(name, modelTable(name));
        return models.get(name);
      },
    });
  }
  return session as Session;
}

const versions = new WeakMap<object, number>();
let lastVersion = 0;

/** A number that stands for an object without keeping it in memory. */
export const versionOf = (object: object) => {
  let version = versions.get(object);
  if (version === undefined) {
    version = ++lastVersion;
    versions.set(object, version);
  }
  return version;
};
