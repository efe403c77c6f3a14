import { createCodec } from '@/native/keyStore/kpx/codec';
import type { Coin } from './client';
import { CosmosMsgType } from './messageTypes';

export interface CosmosMessage {
  typeUrl: string;
  value: Record<string, unknown>;
}

export interface CosmosFee {
  amount: Coin[];
  gas: number | string;
}

const staked = {
  delegatorAddress: 'string',
  validatorAddress: 'string',
  amount: 'Coin',
} as const;

/** The messages of the Cosmos SDK by their full names, and the records inside them. */
const { encodeMessage, decodeMessage } = createCodec({
  Any: { typeUrl: 'string', value: 'bytes' },
  Coin: { denom: 'string', amount: 'string' },
  Party: { address: 'string', coins: ['Coin'] },
  Height: { revisionNumber: 'uint64', revisionHeight: 'uint64' },
  Description: {
    moniker: 'string',
    identity: 'string',
    website: 'string',
    securityContact: 'string',
    details: 'string',
  },
  WeightedOption: { option: 'enum', weight: 'string' },
  CommissionRates: { rate: 'string', maxRate: 'string', maxChangeRate: 'string' },

  PubKey: { key: 'bytes' },
  SingleMode: { mode: 'enum' },
  ModeInfo: { single: 'SingleMode' },
  SignerInfo: { publicKey: 'Any', modeInfo: 'ModeInfo', sequence: 'uint64' },
  Fee: { amount: ['Coin'], gasLimit: 'uint64' },
  AuthInfo: { signerInfos: ['SignerInfo'], fee: 'Fee' },
  TxBody: { messages: ['Any'], memo: 'string' },
  SignDoc: { bodyBytes: 'bytes', authInfoBytes: 'bytes', chainId: 'string', accountNumber: 'uint64' },
  TxRaw: { bodyBytes: 'bytes', authInfoBytes: 'bytes', signatures: ['bytes'] },

  [CosmosMsgType.MsgSend]: { fromAddress: 'string', toAddress: 'string', amount: ['Coin'] },
  [CosmosMsgType.MsgMultiSend]: { inputs: ['Party'], outputs: ['Party'] },
  [CosmosMsgType.MsgFundCommunityPool]: { amount: ['Coin'], depositor: 'string' },
  [CosmosMsgType.MsgSetWithdrawAddress]: { delegatorAddress: 'string', withdrawAddress: 'string' },
  [CosmosMsgType.MsgWithdrawDelegatorReward]: { delegatorAddress: 'string', validatorAddress: 'string' },
  [CosmosMsgType.MsgWithdrawValidatorCommission]: { validatorAddress: 'string' },
  [CosmosMsgType.MsgDeposit]: { proposalId: 'uint64', depositor: 'string', amount: ['Coin'] },
  [CosmosMsgType.MsgVote]: { proposalId: 'uint64', voter: 'string', option: 'enum' },
  [CosmosMsgType.MsgVoteWeighted]: { proposalId: 'uint64', voter: 'string', options: ['WeightedOption'] },
  [CosmosMsgType.MsgVoteV1]: { proposalId: 'uint64', voter: 'string', option: 'enum', metadata: 'string' },
  [CosmosMsgType.MsgVoteWeightedV1]: {
    proposalId: 'uint64',
    voter: 'string',
    options: ['WeightedOption'],
    metadata: 'string',
  },
  [CosmosMsgType.MsgSubmitProposal]: { content: 'Any', initialDeposit: ['Coin'], proposer: 'string' },
  [CosmosMsgType.MsgBeginRedelegate]: {
    delegatorAddress: 'string',
    validatorSrcAddress: 'string',
    validatorDstAddress: 'string',
    amount: 'Coin',
  },
  [CosmosMsgType.MsgCreateValidator]: {
    description: 'Description',
    commission: 'CommissionRates',
    minSelfDelegation: 'string',
    delegatorAddress: 'string',
    validatorAddress: 'string',
    pubkey: 'Any',
    value: 'Coin',
  },
  [CosmosMsgType.MsgDelegate]: staked,
  [CosmosMsgType.MsgEditValidator]: {
    description: 'Description',
    validatorAddress: 'string',
    commissionRate: 'string',
    minSelfDelegation: 'string',
  },
  [CosmosMsgType.MsgUndelegate]: staked,
  [CosmosMsgType.MsgCancelUnbondingDelegation]: { ...staked, creationHeight: 'int64' },
  [CosmosMsgType.MsgTransfer]: {
    sourcePort: 'string',
    sourceChannel: 'string',
    token: 'Coin',
    sender: 'string',
    receiver: 'string',
    timeoutHeight: 'Height',
    timeoutTimestamp: 'uint64',
    memo: 'string',
  },
});

type MessageName = Parameters<typeof encodeMessage>[0];

const isEmpty = (value: unknown) => !value || (value as Uint8Array).length === 0;

/** The chain signs messages without their empty fields. Pages send bytes as records of numbered members. */
function withoutEmptyFields(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutEmptyFields);
  if (typeof value !== 'object' || value === null || value instanceof Uint8Array) return value;
  if ('0' in value) return Uint8Array.from(Object.values(value));
  const fields = Object.entries(value).filter(([, field]) => !isEmpty(field));
  return Object.fromEntries(fields.map(([name, field]) => [name, withoutEmptyFields(field)]));
}

/** The chain would read "1_000" too, and take "010" for 8. */
const AMOUNT = /^(0|[1-9]\d*)$/;

/** Refuses coins whose amount a sheet would read otherwise than the chain, wherever they lie. */
export function checkCoins(value: unknown): void {
  if (typeof value !== 'object' || value === null || value instanceof Uint8Array) return;
  if ('denom' in value && 'amount' in value && !AMOUNT.test(String(value.amount))) {
    throw new Error('invalid_amount');
  }
  for (const member of Object.values(value)) checkCoins(member);
}

export const encode = <Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof encodeMessage<Name>>[1],
): Uint8Array => {
  checkCoins(fields);
  return encodeMessage(name, withoutEmptyFields(fields) as typeof fields);
};

const knownTypes = new Set<string>(Object.values(CosmosMsgType));

/** The message with its type, as transactions hold it. */
export function toAny({ typeUrl, value }: CosmosMessage): { typeUrl: string; value: Uint8Array } {
  if (!knownTypes.has(typeUrl)) throw new Error(`Unknown message type: ${typeUrl}`);
  return { typeUrl, value: encode(typeUrl as MessageName, value) };
}

/** What the chain reads of a message: members that it doesn't know are not signed. */
export function readEncoded(message: CosmosMessage): CosmosMessage {
  const { typeUrl, value } = toAny(message);
  const signed = decodeMessage(typeUrl as MessageName, value);
  return { typeUrl, value: withoutEmptyFields(signed) as Record<string, unknown> };
}
