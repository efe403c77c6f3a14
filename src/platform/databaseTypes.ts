export type ScalarType = 'string' | 'bool' | 'int' | 'double';

export interface PropertySchema {
  /** A scalar, or the name of an embedded object type. */
  type: ScalarType | (string & {});
  /** An ordered list of the type; never null. */
  isList?: boolean;
  /** May be null. Embedded single objects always may. */
  isOptional?: boolean;
  default?: unknown;
}

/** A table with a primary key, or an embedded object type without one. */
export interface ObjectSchema {
  name: string;
  primaryKey?: string;
  properties: Record<string, PropertySchema>;
}

export interface DatabaseOptions {
  schema: ObjectSchema[];
  schemaVersion: number;
  /** Told of stored rows that cannot be read and of writes that the device refused afterwards. */
  onError?: (error: unknown) => void;
}

/** Rows are plain frozen records: the database changes only through `create` and `delete`. */
export type Results<Row> = readonly Row[] & {
  sorted: (field: keyof Row & string, isReverse?: boolean) => Results<Row>;
  /** Calls once soon after registering and after each write that changes rows of the table. */
  addListener: (listener: (rows: Results<Row>) => void) => void;
};

/** Reads and writes are synchronous. */
export interface Database {
  readonly isClosed: boolean;
  readonly path: string;
  close: () => void;
  /** Runs one transaction: when the function throws, the database stays as it was. */
  write: <Result>(change: () => Result) => Result;
  objects: <Row = Record<string, unknown>>(table: string) => Results<Row>;
  objectForPrimaryKey: <Row = Record<string, unknown>>(table: string, key: string) => Row | null;
  /** Creates a row; with "modified" it updates an existing one with the given fields. */
  create: (table: string, record: object, mode?: 'modified') => void;
  delete: (rows: object | Iterable<object>) => void;
  deleteAll: () => void;
  removeAllListeners: () => void;
  /** Takes over the change listeners of a database that was closed. */
  adoptListeners: (closed: Database) => void;
}
