import { chainTypes } from '@/base/chainTypes';
import { isBigNumber, type Numeric, toBN } from '@/base/math';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import type { SignParams } from '@/wallet/signRequest/signRequest';

type Fields = Record<string, unknown>;

const orNone = (segWit: unknown) => segWit || SEGWIT_NONE;
const toNumber = (amount: unknown) => toBN(amount as Numeric).toNumber();
const toText = (amount: Numeric) => (isBigNumber(amount) ? amount.toFixed() : amount);

/** The property id of an Omni token is a number for both signers. */
export function formatExtra(extra: unknown): Fields | null {
  if (!extra) return null;
  const { propertyId, ...fields } = extra as Fields;
  if (propertyId === undefined) return fields;
  return { ...fields, propertyId: typeof propertyId === 'string' ? Number(propertyId) : propertyId };
}

/** The parts of a Bitcoin-like transaction that the phone and the hardware wallet take alike. */
export const formatCoinInput = ({ to, amount, outputs, fee, internalUsed, segWit }: SignParams) => ({
  to,
  amount: toNumber(amount),
  unspents: outputs,
  fee: toNumber(fee),
  changeAddressIndex: Number(internalUsed) + 1,
  segWit: orNone(segWit),
});

/** The messages of Litecoin and Bitcoin Cash have no place for OP_RETURN data: it must not get lost unsaid. */
export function formatForkInput(params: SignParams) {
  if ((params.extra as Fields | undefined)?.opReturn) throw new Error('invalid_opreturn');
  return { ...formatCoinInput(params), changeAddress: params.changeAddress };
}

const authentication = ({ fileId, password, derivedKey, chainId, chainType }: SignParams) => ({
  id: fileId,
  password,
  derivedKey,
  chainId: String(chainId),
  chainType,
});

/** What phone and hardware wallet sign alike. Both read decimal numbers; pages write hexadecimal ones too. */
export const formatEthereumInput = (params: SignParams) => ({
  to: params.to ?? '',
  nonce: toBN(params.nonce || 0).toFixed(),
  value: toBN(params.value || 0).toFixed(),
  data: params.data,
  chainId: String(params.chainId),
  type: params.type,
  maxFeePerGas: params.maxFeePerGas,
  maxPriorityFeePerGas: params.maxPriorityFeePerGas,
  accessList: params.accessList ?? [],
});

export const formatEthereum = (params: SignParams) => ({
  ...authentication(params),
  ...formatEthereumInput(params),
  gasLimit: toText(params.gas),
  gasPrice: toText(params.gasPrice),
});

export const formatBitcoin = (params: SignParams) => ({
  ...authentication(params),
  outputs: params.outputs,
  internalUsed: params.internalUsed,
  fee: params.fee,
  amount: params.amount,
  to: params.to,
  segWit: orNone(params.segWit),
  protocol: params.protocol || 'BITCOIN',
  extra: formatExtra(params.extra),
});

export const formatEos = (params: SignParams) => ({
  ...authentication(params),
  amount: params.amount,
  symbol: params.symbol,
  from: params.from,
  to: params.to,
  transactions: params.transactions,
  tr: params.tr,
  txHex: params.txHex,
});

export const formatCosmos = (params: SignParams) => ({
  ...authentication(params),
  sequence: params.sequence,
  accountNumber: params.accountNumber,
  fee: params.fee,
  msgs: params.msgs,
  memo: params.memo,
});

/** Biometric signing has a derived key in place of the password. */
export const forKeyStore = (
  { password, derivedKey, chainType, address }: SignParams,
  id: unknown,
  input: unknown,
) => ({ id, ...(derivedKey ? { derivedKey } : { password }), chainType, address, input });

/** The hexadecimal form of an unsigned Tron transaction. */
export const getTronRawData = ({ rawTx }: SignParams) => (rawTx as { raw_data_hex?: string })?.raw_data_hex;

export function formatMessage(params: SignParams): object {
  const { id, data, isHex, password, derivedKey, chainType } = params;
  if (chainType === chainTypes.TRON) {
    return forKeyStore(params, id, {
      value: data,
      isHex: /^(0x)?[\da-f]+$/i.test(data ?? ''),
      isTronHeader: params.useTronHeader ?? false,
    });
  }
  const input = { id, data, isHex, password, derivedKey };
  return chainType === chainTypes.EOS ? { ...input, publicKey: params.publicKey } : input;
}
