import type { ObjectSchema, PropertySchema } from '@/platform/databaseTypes';

export type Schemas = Map<string, ObjectSchema>;
export type DatabaseRecord = Readonly<Record<string, unknown>>;

const EMPTY_VALUES: Record<string, unknown> = { string: '', bool: false, int: 0, double: 0 };

const isScalar = (type: string) => type in EMPTY_VALUES;

const toNumber = (value: unknown) =>
  typeof value === 'string' && value.trim() !== '' ? Number(value) : value;

const readScalar: Record<string, (value: unknown) => unknown> = {
  string: (value) => (typeof value === 'number' ? String(value) : value),
  bool: (value) => value,
  int: toNumber,
  double: toNumber,
};

const isOfType: Record<string, (value: unknown) => boolean> = {
  string: (value) => typeof value === 'string',
  bool: (value) => typeof value === 'boolean',
  int: Number.isInteger,
  double: Number.isFinite,
};

/**
 * Brings a record into the form of its schema and freezes it. Numbers count as their text and numeric texts
 * as numbers; other values of a wrong type are refused. A stored record may lack fields that a later
 * version added: they start empty.
 */
export function toDatabaseRecord(
  schemas: Schemas,
  schemaName: string,
  record: Record<string, unknown>,
  isStored = false,
): DatabaseRecord {
  const schema = schemas.get(schemaName);
  if (!schema) throw new Error(`Unknown object type ${schemaName}`);

  const read = (name: string, { type }: PropertySchema, value: unknown): unknown => {
    if (!isScalar(type)) {
      return toDatabaseRecord(schemas, type, value as Record<string, unknown>, isStored);
    }
    const scalar = readScalar[type]?.(value);
    if (!isOfType[type]?.(scalar)) throw new TypeError(`${schemaName}.${name} must be of type ${type}`);
    return scalar;
  };

  const readProperty = (name: string, property: PropertySchema) => {
    const { type, isList, isOptional } = property;
    const value = record[name] === undefined ? property.default : record[name];
    if (isList) {
      const list = value ?? [];
      if (!Array.isArray(list)) throw new TypeError(`${schemaName}.${name} must be a list`);
      return Object.freeze(list.map((item) => (item === null ? null : read(name, property, item))));
    }
    if (value !== undefined && value !== null) return read(name, property, value);
    if (isOptional || !isScalar(type)) return null;
    if (isStored) return EMPTY_VALUES[type];
    throw new TypeError(`${schemaName}.${name} is missing`);
  };

  return Object.freeze(
    Object.fromEntries(
      Object.entries(schema.properties).map(([name, property]) => [name, readProperty(name, property)]),
    ),
  );
}

const isSameField = (one: unknown, other: unknown) =>
  one === other || (typeof one === 'object' && JSON.stringify(one) === JSON.stringify(other));

export const isSameRecord = (one: DatabaseRecord, other: DatabaseRecord) =>
  Object.keys(one).every((name) => isSameField(one[name], other[name]));
