import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { TypedDataEncoder, type TypedDataField } from 'ethers/hash';
import { fromHex, orFail } from './encoding';

export interface TypedData {
  domain: Record<string, unknown>;
  types: Record<string, TypedDataField[]>;
  primaryType: string;
  message: Record<string, unknown>;
}

/** Pages send types that the message never uses; the encoder wants the reachable ones alone. */
function reachableTypes(
  types: TypedData['types'],
  name: string,
  found: TypedData['types'] = {},
): TypedData['types'] {
  const fields = types[name];
  if (!fields || found[name]) return found;
  found[name] = fields;
  for (const field of fields) reachableTypes(types, field.type.replace(/\[.*$/, ''), found);
  return found;
}

const pickFields = (record: Record<string, unknown>, fields: TypedDataField[]) =>
  Object.fromEntries(fields.map(({ name }) => [name, record[name]]));

/** What the signature covers: no member that the types leave out, and each text in place of a truth as true. */
export function readSignedData({ domain, types, primaryType, message }: TypedData): Partial<TypedData> {
  const signedDomain = types.EIP712Domain ? pickFields(domain, types.EIP712Domain) : domain;
  if (primaryType === 'EIP712Domain') return { domain: signedDomain };
  const encoder = TypedDataEncoder.from(reachableTypes(types, primaryType));
  const toSigned = (type: string, value: unknown) => (type === 'bool' ? Boolean(value) : value);
  return { domain: signedDomain, message: encoder.visit(message, toSigned) };
}

/** What is signed of typed data, given as JSON; a hash stands for itself. */
export function typedDataHash(text: string): Uint8Array {
  if (/^(0x)?[\da-f]{64}$/i.test(text)) return fromHex(text);
  return orFail('invalid_toSignData', () => {
    const { domain, types, primaryType, message }: TypedData = JSON.parse(text);
    const domainTypes = { EIP712Domain: types.EIP712Domain ?? [] };
    const domainHash = types.EIP712Domain
      ? TypedDataEncoder.hashStruct('EIP712Domain', domainTypes, domain)
      : TypedDataEncoder.hashDomain(domain);
    const parts = ['0x1901', domainHash];
    if (primaryType !== 'EIP712Domain') {
      parts.push(TypedDataEncoder.hashStruct(primaryType, reachableTypes(types, primaryType), message));
    }
    return keccak_256(concatBytes(...parts.map((part) => fromHex(part))));
  });
}
