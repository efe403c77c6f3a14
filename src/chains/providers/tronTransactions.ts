import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import protobuf from 'protobufjs/minimal';

export type TronResource = 'BANDWIDTH' | 'ENERGY';

/** Addresses, data and names of tokens are hexadecimal texts. */
type Value = string | number | undefined;

/** What a node counts as the latest block when a transaction is built. */
export interface TronBlockReference {
  ref_block_bytes: string;
  ref_block_hash: string;
  /** In milliseconds. */
  expiration: number;
  timestamp: number;
}

export interface TronTransaction {
  visible: boolean;
  txID: string;
  raw_data: TronBlockReference & {
    contract: {
      type: string;
      parameter: { type_url: string; value: Record<string, Value> };
      Permission_id?: number;
    }[];
    fee_limit?: number;
  };
  raw_data_hex: string;
  signature?: string[];
}

/** The number of each contract type, and those of its fields. */
const contractTypes = {
  TransferContract: { id: 1, fields: { owner_address: 1, to_address: 2, amount: 3 } },
  TransferAssetContract: { id: 2, fields: { asset_name: 1, owner_address: 2, to_address: 3, amount: 4 } },
  FreezeBalanceContract: {
    id: 11,
    fields: { owner_address: 1, frozen_balance: 2, frozen_duration: 3, resource: 10, receiver_address: 15 },
  },
  UnfreezeBalanceContract: { id: 12, fields: { owner_address: 1, resource: 10, receiver_address: 15 } },
  TriggerSmartContract: { id: 31, fields: { owner_address: 1, contract_address: 2, data: 4 } },
} satisfies Record<string, { id: number; fields: Record<string, number> }>;

export type TronContractType = keyof typeof contractTypes;

const resources: Record<TronResource, number> = { BANDWIDTH: 0, ENERGY: 1 };

/** Protocol buffers leave empty fields out. */
function encode(fields: [fieldNumber: number, value: Uint8Array | number | undefined][]): Uint8Array {
  const writer = protobuf.Writer.create();
  for (const [fieldNumber, value] of fields) {
    if (!value) continue;
    if (typeof value === 'number') writer.uint32(fieldNumber << 3).int64(value);
    else writer.uint32((fieldNumber << 3) | 2).bytes(value);
  }
  return writer.finish();
}

function encodeContract(type: TronContractType, value: Record<string, Value>): Uint8Array {
  return encode(
    Object.entries(contractTypes[type].fields).map(([name, fieldNumber]) => {
      const field = value[name];
      if (name === 'resource') return [fieldNumber, resources[field as TronResource]];
      return [fieldNumber, typeof field === 'string' ? hexToBytes(field) : field];
    }),
  );
}

/** Built here and not by the node, so that what is signed is what was asked for. */
export function makeTronTransaction(
  type: TronContractType,
  value: Record<string, Value>,
  reference: TronBlockReference,
  { feeLimit, permissionId }: { feeLimit?: number; permissionId?: number } = {},
): TronTransaction {
  const type_url = `type.googleapis.com/protocol.${type}`;
  const parameter = encode([
    [1, utf8ToBytes(type_url)],
    [2, encodeContract(type, value)],
  ]);
  const contract = encode([
    [1, contractTypes[type].id],
    [2, parameter],
    [5, permissionId],
  ]);
  const rawData = encode([
    [1, hexToBytes(reference.ref_block_bytes)],
    [4, hexToBytes(reference.ref_block_hash)],
    [8, reference.expiration],
    [11, contract],
    [14, reference.timestamp],
    [18, feeLimit],
  ]);
  return {
    visible: false,
    txID: bytesToHex(sha256(rawData)),
    raw_data: {
      contract: [
        { type, parameter: { type_url, value }, ...(permissionId && { Permission_id: permissionId }) },
      ],
      ...reference,
      ...(feeLimit && { fee_limit: feeLimit }),
    },
    raw_data_hex: bytesToHex(rawData),
  };
}
