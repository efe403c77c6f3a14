import protobuf from 'protobufjs/minimal';
import type { Integer } from '@/native/keyStore/chains/types';

// protobufjs builds the codecs of its reflection API as source text at run time, which a page's security policy
// and Hermes refuse. So a schema is plain data here, over the library's own reader and writer.

type FieldType = string | readonly [string];

/**
 * Messages by their full names, each with its fields in the order of their numbers, which start at 1. A field is a
 * scalar or the name of a message; in a list it is repeated.
 */
export type ProtobufSchema = Readonly<Record<string, Readonly<Record<string, FieldType>>>>;

interface Scalars {
  string: string;
  bytes: Uint8Array;
  bool: boolean;
  enum: number;
  int32: number;
  uint32: number;
  /** A number as long as that is exact. */
  int64: number | bigint;
  uint64: number | bigint;
}

type Value<Schema, Type> = Type extends readonly [infer Item]
  ? NonNullable<Value<Schema, Item>>[]
  : Type extends keyof Scalars
    ? Scalars[Type]
    : Type extends keyof Schema
      ? MessageOf<Schema, Type> | null
      : never;

export type MessageOf<Schema, Name extends keyof Schema> = {
  -readonly [Field in keyof Schema[Name]]: Value<Schema, Schema[Name][Field]>;
};

type InputValue<Schema, Type> = Type extends readonly [infer Item]
  ? readonly InputValue<Schema, Item>[]
  : Type extends 'int64' | 'uint64'
    ? Integer
    : Type extends keyof Scalars
      ? Scalars[Type]
      : Type extends keyof Schema
        ? MessageInputOf<Schema, Type>
        : never;

/** What the encoder takes: any part of a message, 64-bit numbers in any form. */
export type MessageInputOf<Schema, Name extends keyof Schema> = {
  [Field in keyof Schema[Name]]?: InputValue<Schema, Schema[Name][Field]> | null;
};

type Plain = Record<string, unknown>;

const VARINT = 0;
const DELIMITED = 2;
const scalarNames = new Set(['string', 'bytes', 'bool', 'enum', 'int32', 'uint32', 'int64', 'uint64']);
const isDelimited = (type: string) => type === 'string' || type === 'bytes' || !scalarNames.has(type);
const itemType = (type: FieldType) => (typeof type === 'string' ? type : type[0]);

function longBits(value: unknown) {
  const bits = BigInt.asUintN(64, BigInt(String(value)));
  return { low: Number(bits & 0xffffffffn), high: Number(bits >> 32n), unsigned: true };
}

/** The library's own 64-bit readers round beyond 53 bits. */
export function readLong(reader: protobuf.Reader, isSigned: boolean): number | bigint {
  let bits = 0n;
  for (let shift = 0n; shift < 70n; shift += 7n) {
    const byte = reader.pos < reader.len ? reader.buf[reader.pos] : undefined;
    if (byte === undefined) break;
    reader.pos += 1;
    bits |= BigInt(byte & 127) << shift;
    if (byte < 128) {
      const exact = isSigned ? BigInt.asIntN(64, bits) : BigInt.asUintN(64, bits);
      return Number.isSafeInteger(Number(exact)) ? Number(exact) : exact;
    }
  }
  throw new RangeError('invalid varint');
}

function writeValue(schema: ProtobufSchema, writer: protobuf.Writer, type: string, value: unknown): void {
  if (type === 'string') writer.string(String(value));
  else if (type === 'bytes') writer.bytes(value as Uint8Array);
  else if (type === 'bool') writer.bool(Boolean(value));
  else if (type === 'uint32') writer.uint32(Number(value));
  else if (type === 'int32' || type === 'enum') writer.int32(Number(value));
  else if (type === 'int64' || type === 'uint64') writer.uint64(longBits(value));
  else {
    writer.fork();
    writeMessage(schema, writer, type, value as Plain);
    writer.ldelim();
  }
}

function writeMessage(schema: ProtobufSchema, writer: protobuf.Writer, name: string, record: Plain): void {
  Object.entries(schema[name] ?? {}).forEach(([field, type], index) => {
    const value = record[field];
    if (value === undefined || value === null) return;
    const inner = itemType(type);
    for (const item of typeof type === 'string' ? [value] : (value as unknown[])) {
      writer.uint32(((index + 1) << 3) | (isDelimited(inner) ? DELIMITED : VARINT));
      writeValue(schema, writer, inner, item);
    }
  });
}

function readValue(schema: ProtobufSchema, reader: protobuf.Reader, type: string): unknown {
  if (type === 'string') return reader.string();
  if (type === 'bytes') return reader.bytes();
  if (type === 'bool') return reader.bool();
  if (type === 'uint32') return reader.uint32();
  if (type === 'int32' || type === 'enum') return reader.int32();
  if (type === 'int64') return readLong(reader, true);
  if (type === 'uint64') return readLong(reader, false);
  return readMessage(schema, reader, type, reader.uint32());
}

function emptyValue(type: FieldType): unknown {
  if (typeof type !== 'string') return [];
  if (type === 'string') return '';
  if (type === 'bytes') return new Uint8Array();
  if (type === 'bool') return false;
  return scalarNames.has(type) ? 0 : null;
}

function readMessage(schema: ProtobufSchema, reader: protobuf.Reader, name: string, length: number): Plain {
  const fields = Object.entries(schema[name] ?? {});
  const record = Object.fromEntries(fields.map(([field, type]) => [field, emptyValue(type)]));
  const end = reader.pos + length;
  while (reader.pos < end) {
    const tag = reader.uint32();
    const known = fields[(tag >>> 3) - 1];
    const wireType = tag & 7;
    if (!known || wireType !== (isDelimited(itemType(known[1])) ? DELIMITED : VARINT)) {
      reader.skipType(wireType);
      continue;
    }
    const [field, type] = known;
    const value = readValue(schema, reader, itemType(type));
    if (typeof type === 'string') record[field] = value;
    else (record[field] as unknown[]).push(value);
  }
  return record;
}

export function createCodec<const Schema extends ProtobufSchema>(schema: Schema) {
  return {
    /** Fields that the message doesn't declare are dropped. */
    encodeMessage<Name extends keyof Schema & string>(
      name: Name,
      record: MessageInputOf<Schema, Name>,
    ): Uint8Array {
      const writer = protobuf.Writer.create();
      writeMessage(schema, writer, name, record);
      return writer.finish();
    },
    /** Absent scalars read as their type's default, absent lists as empty, absent messages as null. */
    decodeMessage<Name extends keyof Schema & string>(
      name: Name,
      bytes: Uint8Array,
    ): MessageOf<Schema, Name> {
      return readMessage(schema, protobuf.Reader.create(bytes), name, bytes.length) as MessageOf<
        Schema,
        Name
      >;
    },
  };
}
