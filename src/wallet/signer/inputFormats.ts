import { type Numeric, toBN } from '@/base/math';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import type { BitcoinExtra, MessageOf, TransactionOf } from './requests';
import type { BitcoinInput, EosInput, EthereumInput, ForkInput, MessageInputs } from './sealed';

const orNone = (segWit?: string) => segWit || SEGWIT_NONE;
const toText = (amount: Numeric) => toBN(amount).toFixed();
const toOptionalText = (amount?: Numeric) =>
  amount === undefined || amount === null ? undefined : toText(amount);

/** The property id of an Omni token is a number for both signers. */
function formatExtra(extra?: BitcoinExtra | null): BitcoinInput['extra'] {
  if (!extra) return null;
  const { opReturn, propertyId, feeMode } = extra;
  return {
    ...(opReturn !== undefined && { opReturn }),
    ...(propertyId !== undefined && { propertyId: Number(propertyId) }),
    ...(feeMode !== undefined && { feeMode }),
  };
}

/** Both signers read decimal numbers; pages write hexadecimal ones too. */
export const formatEthereum = (request: TransactionOf<'ETHEREUM'>): EthereumInput => ({
  to: request.to ?? '',
  nonce: toText(request.nonce || 0),
  value: toText(request.value || 0),
  data: request.data,
  chainId: String(request.chainId),
  type: request.type,
  gasLimit: toOptionalText(request.gas),
  gasPrice: toOptionalText(request.gasPrice),
  maxFeePerGas: toOptionalText(request.maxFeePerGas),
  maxPriorityFeePerGas: toOptionalText(request.maxPriorityFeePerGas),
  accessList: request.accessList ?? [],
});

export const formatBitcoin = (request: TransactionOf<'BITCOIN'>): BitcoinInput => ({
  chainId: String(request.chainId),
  to: request.to,
  amount: toText(request.amount),
  fee: toText(request.fee),
  outputs: request.outputs,
  internalUsed: Number(request.internalUsed),
  segWit: orNone(request.segWit),
  protocol: request.protocol || 'BITCOIN',
  extra: formatExtra(request.extra),
});

/** The messages of Litecoin and Bitcoin Cash have no place for OP_RETURN data: it must not get lost unsaid. */
export function formatFork(request: TransactionOf<'LITECOIN' | 'BITCOINCASH'>): ForkInput {
  if (request.extra?.opReturn) throw new Error('invalid_opreturn');
  return {
    to: request.to,
    amount: toBN(request.amount).toNumber(),
    fee: toBN(request.fee).toNumber(),
    unspents: request.outputs,
    changeAddressIndex: Number(request.internalUsed) + 1,
    changeAddress: request.changeAddress,
    network: request.network,
    segWit: orNone(request.segWit),
  };
}

export const formatEos = (request: TransactionOf<'EOS'>): EosInput => ({
  amount: request.amount,
  symbol: request.symbol,
  from: request.from,
  to: request.to,
  transactions: request.transactions,
  tr: request.tr,
  txHex: request.txHex,
  chainId: String(request.chainId),
});

const HEX = /^(0x)?[\da-f]+$/i;

export const formatTronMessage = (request: MessageOf<'TRON'>): MessageInputs['TRON'] => ({
  value: request.data,
  isHex: HEX.test(request.data),
  isTronHeader: request.useTronHeader ?? false,
});
