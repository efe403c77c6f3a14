import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import protobuf from 'protobufjs/minimal';
import { base58check } from '@/base/addresses/bitcoinFormat';
import { readLong } from '@/native/keyStore/kpx/codec';

/** Addresses are hexadecimal, amounts in base units. */
export interface TronContractValue {
  data?: string;
  contract_address?: string;
  to_address?: string;
  amount?: number | string;
  /** The id of a TRC-10 token, in hexadecimal. */
  asset_name?: string;
  /** TRX and a TRC-10 token that a call takes along. */
  call_value?: number | string;
  call_token_value?: number | string;
  token_id?: number | string;
  [field: string]: unknown;
}

export interface TronContract {
  type?: string;
  parameter?: { value?: TronContractValue };
}

/** An entry of a map has a key and a value, which are whole numbers. */
export type FieldType = 'text' | 'entry' | readonly string[] | { [fieldNumber: number]: Field };
type Field = string | readonly [name: string, type: FieldType, isRepeated?: true];
export type Fields = Record<number, Field>;

const resource: Field = ['resource', ['BANDWIDTH', 'ENERGY']];

const permission: Fields = {
  1: ['type', ['Owner', 'Witness', 'Active']],
  2: 'id',
  3: ['permission_name', 'text'],
  4: 'threshold',
  5: 'parent_id',
  6: 'operations',
  7: ['keys', { 1: 'address', 2: 'weight' }, true],
};

const parameter: Fields = { 1: 'indexed', 2: ['name', 'text'], 3: ['type', 'text'] };

/** What a contract tells of each of its methods. */
const method: Fields = {
  1: 'anonymous',
  2: 'constant',
  3: ['name', 'text'],
  4: ['inputs', parameter, true],
  5: ['outputs', parameter, true],
  6: ['type', ['UnknownEntryType', 'Constructor', 'Function', 'Event', 'Fallback', 'Receive', 'Error']],
  7: 'payable',
  8: ['stateMutability', ['UnknownMutabilityType', 'Pure', 'View', 'Nonpayable', 'Payable']],
};

const newContract: Fields = {
  1: 'origin_address',
  2: 'contract_address',
  3: ['abi', { 1: ['entrys', method, true] }],
  4: 'bytecode',
  5: 'call_value',
  6: 'consume_user_resource_percent',
  7: ['name', 'text'],
  8: 'origin_energy_limit',
};

const exchange: Fields = { 1: 'owner_address', 2: 'exchange_id', 3: 'token_id', 4: 'quant' };

/** The kinds of contract by their numbers, with their fields by name as nodes write them. */
export const contractTypes: Record<number, readonly [type: string, fields: Fields]> = {
  0: ['AccountCreateContract', { 1: 'owner_address', 2: 'account_address', 3: 'type' }],
  1: ['TransferContract', { 1: 'owner_address', 2: 'to_address', 3: 'amount' }],
  2: ['TransferAssetContract', { 1: 'asset_name', 2: 'owner_address', 3: 'to_address', 4: 'amount' }],
  4: [
    'VoteWitnessContract',
    { 1: 'owner_address', 2: ['votes', { 1: 'vote_address', 2: 'vote_count' }, true], 3: 'support' },
  ],
  5: ['WitnessCreateContract', { 1: 'owner_address', 2: 'url' }],
  6: [
    'AssetIssueContract',
    {
      1: 'owner_address',
      2: 'name',
      3: 'abbr',
      4: 'total_supply',
      5: ['frozen_supply', { 1: 'frozen_amount', 2: 'frozen_days' }, true],
      6: 'trx_num',
      7: 'precision',
      8: 'num',
      9: 'start_time',
      10: 'end_time',
      16: 'vote_score',
      20: 'description',
      21: 'url',
      22: 'free_asset_net_limit',
      23: 'public_free_asset_net_limit',
    },
  ],
  9: ['ParticipateAssetIssueContract', { 1: 'owner_address', 2: 'to_address', 3: 'asset_name', 4: 'amount' }],
  10: ['AccountUpdateContract', { 1: 'account_name', 2: 'owner_address' }],
  11: [
    'FreezeBalanceContract',
    { 1: 'owner_address', 2: 'frozen_balance', 3: 'frozen_duration', 10: resource, 15: 'receiver_address' },
  ],
  12: ['UnfreezeBalanceContract', { 1: 'owner_address', 10: resource, 15: 'receiver_address' }],
  13: ['WithdrawBalanceContract', { 1: 'owner_address' }],
  15: [
    'UpdateAssetContract',
    { 1: 'owner_address', 2: 'description', 3: 'url', 4: 'new_limit', 5: 'new_public_limit' },
  ],
  16: ['ProposalCreateContract', { 1: 'owner_address', 2: ['parameters', 'entry', true] }],
  17: ['ProposalApproveContract', { 1: 'owner_address', 2: 'proposal_id', 3: 'is_add_approval' }],
  18: ['ProposalDeleteContract', { 1: 'owner_address', 2: 'proposal_id' }],
  19: ['SetAccountIdContract', { 1: 'account_id', 2: 'owner_address' }],
  30: [
    'CreateSmartContract',
    { 1: 'owner_address', 2: ['new_contract', newContract], 3: 'call_token_value', 4: 'token_id' },
  ],
  31: [
    'TriggerSmartContract',
    {
      1: 'owner_address',
      2: 'contract_address',
      3: 'call_value',
      4: 'data',
      5: 'call_token_value',
      6: 'token_id',
    },
  ],
  33: [
    'UpdateSettingContract',
    { 1: 'owner_address', 2: 'contract_address', 3: 'consume_user_resource_percent' },
  ],
  41: [
    'ExchangeCreateContract',
    {
      1: 'owner_address',
      2: 'first_token_id',
      3: 'first_token_balance',
      4: 'second_token_id',
      5: 'second_token_balance',
    },
  ],
  42: ['ExchangeInjectContract', exchange],
  43: ['ExchangeWithdrawContract', exchange],
  44: ['ExchangeTransactionContract', { ...exchange, 5: 'expected' }],
  45: ['UpdateEnergyLimitContract', { 1: 'owner_address', 2: 'contract_address', 3: 'origin_energy_limit' }],
  46: [
    'AccountPermissionUpdateContract',
    {
      1: 'owner_address',
      2: ['owner', permission],
      3: ['witness', permission],
      4: ['actives', permission, true],
    },
  ],
  48: ['ClearABIContract', { 1: 'owner_address', 2: 'contract_address' }],
  49: ['UpdateBrokerageContract', { 1: 'owner_address', 2: 'brokerage' }],
  54: ['FreezeBalanceV2Contract', { 1: 'owner_address', 2: 'frozen_balance', 3: resource }],
  55: ['UnfreezeBalanceV2Contract', { 1: 'owner_address', 2: 'unfreeze_balance', 3: resource }],
  56: ['WithdrawExpireUnfreezeContract', { 1: 'owner_address' }],
  57: [
    'DelegateResourceContract',
    { 1: 'owner_address', 2: resource, 3: 'balance', 4: 'receiver_address', 5: 'lock', 6: 'lock_period' },
  ],
  58: [
    'UnDelegateResourceContract',
    { 1: 'owner_address', 2: resource, 3: 'balance', 4: 'receiver_address' },
  ],
  59: ['CancelAllUnfreezeV2Contract', { 1: 'owner_address' }],
};

/** Names in bytes, which nodes write as words where they write addresses for people. */
export const WORDS = [
  ...['asset_name', 'account_name', 'account_id', 'url', 'name', 'abbr', 'description'],
  ...['token_id', 'first_token_id', 'second_token_id'],
];

type Raw = number | bigint | Uint8Array;

function readRaw(bytes: Uint8Array): [fieldNumber: number, value: Raw][] {
  const reader = protobuf.Reader.create(bytes);
  const fields: [number, Raw][] = [];
  while (reader.pos < reader.len) {
    const tag = reader.uint32();
    const isBytes = (tag & 7) === 2;
    if (!isBytes && (tag & 7) !== 0) throw new Error('invalid_tx');
    fields.push([tag >>> 3, isBytes ? reader.bytes() : readLong(reader, true)]);
  }
  return fields;
}

/** The one value of a field: of two, it would depend on the reader which of them counts. */
function readOne(fields: [number, Raw][], wanted: number): Raw | undefined {
  const found = fields.filter(([fieldNumber]) => fieldNumber === wanted);
  if (found.length > 1) throw new Error('invalid_tx');
  return found[0]?.[1];
}

function toBytes(value: Raw | undefined): Uint8Array {
  if (!(value instanceof Uint8Array)) throw new Error('invalid_tx');
  return value;
}

function describeValue(value: Raw, type?: FieldType): unknown {
  if (Array.isArray(type)) return type[Number(value)] ?? Number(value);
  if (type === 'text') return new TextDecoder().decode(toBytes(value));
  if (type === 'entry') return describeFields(toBytes(value), { 1: 'key', 2: 'value' });
  if (typeof type === 'object') return describeFields(toBytes(value), type);
  if (value instanceof Uint8Array) return bytesToHex(value);
  return typeof value === 'bigint' ? String(value) : value;
}

function describeFields(bytes: Uint8Array, fields: Fields): Record<string, unknown> {
  const record: Record<string, unknown> = {};
  for (const [fieldNumber, raw] of readRaw(bytes)) {
    const field = fields[fieldNumber] ?? `#${fieldNumber}`;
    const [name, type, isRepeated] = typeof field === 'string' ? [field] : field;
    const value = describeValue(raw, type);
    if (isRepeated) record[name] = [...((record[name] as unknown[]) ?? []), value];
    else if (name in record) throw new Error('invalid_tx');
    else record[name] = value;
  }
  return record;
}

const [MEMO, CONTRACT, FEE_LIMIT] = [10, 11, 18];

function readContract(bytes: Uint8Array): TronContract {
  const fields = readRaw(bytes);
  const number = Number(readOne(fields, 1) ?? 0);
  const value = toBytes(readOne(readRaw(toBytes(readOne(fields, 2))), 2) ?? new Uint8Array());
  const [type, names] = contractTypes[number] ?? [`#${number}`];
  return { type, parameter: { value: names ? describeFields(value, names) : { data: bytesToHex(value) } } };
}

/** A memo that is no text stays in hexadecimal. */
function readMemo(memo: Uint8Array): string {
  const text = new TextDecoder().decode(memo);
  return text.includes('\ufffd') ? bytesToHex(memo) : text;
}

interface ReadTransaction {
  contracts: TronContract[];
  memo?: string;
  /** In sun: the most that calls of contracts may burn. */
  feeLimit?: string;
}

/** What the bytes say that are signed of a transaction. */
export function readTransaction(rawData: string): ReadTransaction {
  const fields = readRaw(hexToBytes(rawData.replace(/^0x/, '')));
  const memo = readOne(fields, MEMO);
  const feeLimit = readOne(fields, FEE_LIMIT);
  return {
    contracts: fields
      .filter(([fieldNumber]) => fieldNumber === CONTRACT)
      .map(([, contract]) => readContract(toBytes(contract))),
    ...(memo !== undefined && { memo: readMemo(toBytes(memo)) }),
    ...(feeLimit !== undefined && { feeLimit: String(feeLimit) }),
  };
}

const emptyValues = new Set(['', '0', 'false', 'bandwidth', 'undefined', 'null']);

/** Pages write addresses and names as nodes do in either of their two forms. */
function getForms(value: unknown): string[] {
  const text = String(value);
  const isAddress = /^T[1-9A-HJ-NP-Za-km-z]{33}$/.test(text);
  const address = isAddress ? [bytesToHex(base58check.decode(text))] : [];
  return [text.toLowerCase().replace(/^0x/, ''), bytesToHex(utf8ToBytes(text)), ...address];
}

function isSameValue(told: unknown, signed: unknown): boolean {
  // The sheet shows lists and records as they are signed.
  if (typeof (signed ?? told) === 'object') return true;
  // Pages write a yes as a truth, the chain as a number.
  if (told === true) return Number(signed) === 1;
  const text = String(signed).toLowerCase();
  return emptyValues.has(text) ? emptyValues.has(String(told).toLowerCase()) : getForms(told).includes(text);
}

function isSameContract(told: TronContract | undefined, signed: TronContract): boolean {
  if (signed.type?.startsWith('#')) return true;
  if (told?.type !== signed.type) return false;
  const [toldValue, value] = [told?.parameter?.value ?? {}, signed.parameter?.value ?? {}];
  return Object.keys({ ...toldValue, ...value }).every((name) => isSameValue(toldValue[name], value[name]));
}

/** Whether the page has described the transaction as it is. */
export const isToldTruly = (told: TronContract[], signed: TronContract[]): boolean =>
  told.length === signed.length && signed.every((contract, index) => isSameContract(told[index], contract));
