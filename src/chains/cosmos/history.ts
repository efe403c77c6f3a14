import { chainTypes } from '@/base/chainTypes';
import type { AssetTokenRecord, TxRecord } from '@/store/models/types';
import type { Coin, CosmosHistoryEntry } from './client';
import { AminoType, type CosmosMsgName, CosmosMsgType } from './messageTypes';

type Token = Partial<Pick<AssetTokenRecord, 'address' | 'decimal' | 'name' | 'unit' | 'symbol'>>;

/** The fields of a message that the app reads. */
interface MessageFields {
  from_address?: string;
  to_address?: string;
  delegator_address?: string;
  validator_address?: string;
  validator_dst_address?: string;
  withdraw_address?: string;
  proposer?: string;
  depositor?: string;
  voter?: string;
  amount?: Coin | Coin[];
  initial_deposit?: Coin[];
  inputs?: Party[];
  outputs?: Party[];
  sender?: string;
  receiver?: string;
  token?: Coin;
}

interface Party {
  address?: string;
  coins?: Coin[];
}

interface Reading {
  sender?: string;
  other?: string;
  amount?: string;
}

interface Context {
  walletAddress: string;
  denom?: string;
}

type Reader = (value: MessageFields, context: Context) => Reading;

const NOBODY = '~';

/** The amount of the token that the history is about; the first one where it isn't among them. */
function amountOf(coins: Coin | Coin[] | undefined, denom?: string): string | undefined {
  const list = coins ? [coins].flat() : [];
  return (list.find((coin) => coin.denom === denom) ?? list[0])?.amount;
}

const delegate: Reader = ({ delegator_address, validator_address, amount }, { denom }) => ({
  sender: delegator_address,
  other: validator_address,
  amount: amountOf(amount, denom),
});
const undelegate: Reader = (value, context) => ({ ...delegate(value, context), amount: '0' });
const ofValidator: Reader = ({ validator_address }) => ({
  sender: validator_address,
  other: NOBODY,
  amount: '0',
});

const vote: Reader = ({ voter }) => ({ sender: voter, other: NOBODY, amount: '0' });

const readers: Partial<Record<CosmosMsgName, Reader>> = {
  MsgSend: ({ from_address, to_address, amount }, { denom }) => ({
    sender: from_address,
    other: to_address,
    amount: amountOf(amount, denom),
  }),
  MsgMultiSend: ({ inputs = [], outputs = [] }, { walletAddress, denom }) => {
    const isOwn = ({ address }: Party) => address === walletAddress;
    const payer = inputs.find(isOwn);
    const payee = payer ? outputs[0] : outputs.find(isOwn);
    return {
      sender: (payer ?? inputs[0])?.address,
      other: payee?.address,
      amount: amountOf((payer ?? payee)?.coins, denom),
    };
  },
  MsgTransfer: ({ sender, receiver, token }, { denom }) => ({
    sender,
    other: receiver,
    amount: amountOf(token, denom),
  }),
  MsgDelegate: delegate,
  MsgUndelegate: undelegate,
  MsgWithdrawDelegatorReward: undelegate,
  MsgBeginRedelegate: ({ validator_dst_address, ...value }, context) => ({
    ...delegate(value, context),
    other: validator_dst_address,
  }),
  MsgCreateValidator: ofValidator,
  MsgEditValidator: ofValidator,
  MsgWithdrawValidatorCommission: ofValidator,
  MsgSubmitProposal: ({ proposer, initial_deposit }, { denom }) => ({
    sender: proposer,
    other: NOBODY,
    amount: amountOf(initial_deposit, denom),
  }),
  MsgDeposit: ({ depositor, amount }, { denom }) => ({
    sender: depositor,
    other: NOBODY,
    amount: amountOf(amount, denom),
  }),
  MsgVote: vote,
  MsgVoteWeighted: vote,
  MsgVoteV1: vote,
  MsgVoteWeightedV1: vote,
  MsgCancelUnbondingDelegation: undelegate,
  MsgSetWithdrawAddress: ({ withdraw_address }, { walletAddress }) => ({
    sender: walletAddress,
    other: withdraw_address,
    amount: '0',
  }),
};

function findReader(msgType: string): Reader | undefined {
  const names = Object.keys(CosmosMsgType) as CosmosMsgName[];
  const name = names.find((known) => CosmosMsgType[known] === msgType || AminoType[known] === msgType);
  return name && readers[name];
}

function readParties({ msgType, value }: CosmosHistoryEntry, context: Context) {
  const read = findReader(msgType);
  if (!read) return { address: '', counterparty: '', amount: '', direction: 'SEND' as const };
  const { sender = '', other = '', amount = '' } = read(value ?? {}, context);
  return sender === context.walletAddress
    ? { address: sender, counterparty: other, amount, direction: 'SEND' as const }
    : { address: other, counterparty: sender, amount, direction: 'RECEIVE' as const };
}

/** The record of a message in the wallet server's history. */
export function normalizeTx(
  entry: CosmosHistoryEntry,
  token: Token | null | undefined,
  walletAddress: string,
  chainId?: number | string,
): TxRecord {
  const { rowId, txHash, status, fee, blockNumber, timestamp, memo, msgType } = entry;
  return {
    ...readParties(entry, { walletAddress, denom: token?.address }),
    rowId,
    chainType: chainTypes.COSMOS,
    chainId,
    contractAddress: token?.address,
    txHash,
    status,
    fee,
    blockNumber,
    timestamp,
    decimal: token?.decimal ?? 6,
    name: token?.name,
    unit: token?.unit,
    symbol: token?.symbol,
    memo,
    msgType,
  };
}
