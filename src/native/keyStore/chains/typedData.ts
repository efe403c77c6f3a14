import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { TypedDataEncoder, type TypedDataField } from 'ethers/hash';
import { fromHex, orFail } from './encoding';

export interface TypedData {
  domain: Record<string, unknown>;
  types: Record<string, TypedDataField[]>;
  primaryType: string;
  message: Record<string, unknown>;
}

type Types = TypedData['types'];

const invalid = () => new Error('invalid_toSignData');

/** The library also takes an older form, in which nobody recognises an address: a sheet would leave it out. */
const ADDRESS = /^(0x)?[\da-f]{40}$/i;

/** Encodes what is no struct and no list. */
const values = TypedDataEncoder.from({ Value: [] });

const isAbsent = (value: unknown) => value === null || value === undefined;

const getFields = (types: Types, type: string) => (Object.hasOwn(types, type) ? types[type] : undefined);

/** The type of a list's items, and their number where the type fixes it. */
function readList(type: string): { item: string; count: string } | undefined {
  const [, item, count = ''] = /^(.+)\[(\d*)\]$/.exec(type) ?? [];
  return item === undefined ? undefined : { item, count };
}

/** Only the struct's own types count: pages send others too. */
function findStructs(types: Types, type: string, found = new Set<string>()): Set<string> {
  const name = type.replace(/\[.*$/, '');
  const fields = getFields(types, name);
  if (!fields || found.has(name)) return found;
  found.add(name);
  for (const field of fields) findStructs(types, field.type, found);
  return found;
}

/** What parts the names in a struct's description. */
const SEPARATORS = /[(),]/;

/**
 * A contract knows a struct by its description alone. Names that hold separators, or stand there twice, would have it
 * read other fields than those that a sheet shows.
 */
function describeFields(struct: string, fields: TypedDataField[]): string {
  const texts = fields.map(({ type, name }) => `${type} ${name}`);
  const names = new Set(fields.map(({ name }) => String(name)));
  if (names.size < fields.length || [struct, ...texts].some((text) => SEPARATORS.test(text))) throw invalid();
  return `${struct}(${texts.join(',')})`;
}

/** Types stand in it as the page has written them, "uint" without a size too. */
function describeStruct(types: Types, name: string): string {
  const [, ...others] = findStructs(types, name);
  return [name, ...others.sort()].map((struct) => describeFields(struct, types[struct] ?? [])).join('');
}

type Struct = Record<string, unknown>;

function makeStructHash(types: Types, isVersion4: boolean) {
  function encodeValue(type: string, value: unknown): Uint8Array {
    const list = readList(type);
    if (list) {
      const items = Array.isArray(value) ? value : [];
      if (items !== value || (list.count && items.length !== Number(list.count))) throw invalid();
      return keccak_256(concatBytes(...items.map((item) => encodeValue(list.item, item))));
    }
    if (!getFields(types, type)) {
      if (type === 'address' && !ADDRESS.test(String(value))) throw invalid();
      return fromHex(values.getEncoder(type.replace(/^(u?int)$/, '$1256'))(value));
    }
    // So ends a struct that holds its own kind. Older versions have no sign for it.
    if (isAbsent(value) && isVersion4) return new Uint8Array(32);
    return hashStruct(type, value as Struct);
  }
  function hashStruct(name: string, value: Struct): Uint8Array {
    const fields = getFields(types, name);
    if (!fields) throw invalid();
    const parts = fields.map((field) => encodeValue(field.type, value[field.name]));
    return keccak_256(concatBytes(keccak_256(utf8ToBytes(describeStruct(types, name))), ...parts));
  }
  return hashStruct;
}

function pickSigned(types: Types, type: string, value: unknown): unknown {
  const item = readList(type)?.item;
  if (item !== undefined) return (value as unknown[]).map((one) => pickSigned(types, item, one));
  const fields = getFields(types, type);
  if (!fields) return type === 'bool' ? Boolean(value) : value;
  return isAbsent(value) ? null : pickFields(types, fields, value as Struct);
}

const pickFields = (types: Types, fields: TypedDataField[], record: Struct) =>
  Object.fromEntries(fields.map(({ name, type }) => [name, pickSigned(types, type, record[name])]));

/** What the signature covers: no member that the types leave out, and each text in place of a truth as true. */
export function readSignedData({ domain, types, primaryType, message }: TypedData): Partial<TypedData> {
  const domainFields = getFields(types, 'EIP712Domain');
  const signedDomain = domainFields ? pickFields(types, domainFields, domain) : domain;
  if (primaryType === 'EIP712Domain') return { domain: signedDomain };
  return { domain: signedDomain, message: pickFields(types, getFields(types, primaryType) ?? [], message) };
}

/** What is signed of typed data, given as JSON; a hash stands for itself. The third version knows no absent structs. */
export function typedDataHash(text: string, isVersion4 = true): Uint8Array {
  if (/^(0x)?[\da-f]{64}$/i.test(text)) return fromHex(text);
  return orFail('invalid_toSignData', () => {
    const { domain, types, primaryType, message }: TypedData = JSON.parse(text);
    const hashStruct = makeStructHash(types, isVersion4);
    const domainHash = types.EIP712Domain
      ? hashStruct('EIP712Domain', domain)
      : fromHex(TypedDataEncoder.hashDomain(domain));
    const parts = [Uint8Array.of(0x19, 0x01), domainHash];
    if (primaryType !== 'EIP712Domain') parts.push(hashStruct(primaryType, message));
    return keccak_256(concatBytes(...parts));
  });
}
