import { findByChain, type WalletChainType } from '@/base/chainTypes';
import { ACTION_NAMES, createScheme, PROTOCOL_TYPE } from '@/base/codes/offlineSigning';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import type { FeeGears, NetworkRecord, WalletRecord } from '@/store/models/types';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import { getCoin } from '@/wallet/signRequest/coin';
import type { MessageParams, TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { MessageOf, Owner, TransactionFields, TransactionOf } from './requests';

/** What the sheet has completed, or the user has changed, of a transaction. Amounts are whole numbers as text. */
export interface CompletedFields {
  nonce?: number | string;
  gas?: string;
  gasPrice?: string;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  data?: string;
  sequence?: number | string;
  accountNumber?: number | string;
  symbol?: string;
  decimal?: number;
  tronRawTx?: TronTransaction;
  /** The bytes of a Substrate payload. */
  rawData?: string;
}

export interface Transaction {
  request: { signParams: TransactionParams; previewParams: PreviewParams };
  wallet: WalletRecord;
  network: NetworkRecord;
  fields: CompletedFields;
}

type Builder<Chain extends WalletChainType> = (
  transaction: Transaction,
  asked: TransactionParams<Chain>,
) => TransactionOf<Chain>;

const toText = (amount: Numeric) => toBN(amount).toFixed();
const getOwner = ({ wallet: { address, fileId } }: Transaction): Owner => ({ address, fileId });

const buildEthereum = (
  transaction: Transaction,
  asked: TransactionParams<'ETHEREUM'>,
): TransactionOf<'ETHEREUM'> => {
  const { network, fields } = transaction;
  const isEIP1559 = isEIP1559Tx(asked);
  return {
    chainType: 'ETHEREUM',
    ...getOwner(transaction),
    chainId: network.chainId,
    to: asked.to,
    value: asked.value,
    type: asked.type,
    accessList: asked.accessList,
    nonce: fields.nonce,
    gas: fields.gas,
    data: fields.data,
    gasPrice: isEIP1559 ? undefined : fields.gasPrice,
    maxFeePerGas: isEIP1559 ? fields.maxFeePerGas : undefined,
    maxPriorityFeePerGas: isEIP1559 ? fields.maxPriorityFeePerGas : undefined,
  };
};

const buildBitcoin = (
  transaction: Transaction,
  asked: TransactionParams<'BITCOIN'>,
): TransactionOf<'BITCOIN'> => ({
  chainType: 'BITCOIN',
  ...getOwner(transaction),
  chainId: transaction.network.chainId,
  to: asked.to,
  amount: asked.amount,
  fee: toText(asked.fee),
  outputs: asked.outputs ?? [],
  internalUsed: asked.internalUsed,
  segWit: transaction.wallet.segWit,
  protocol: asked.protocol,
  extra: asked.extra,
});

const buildFork = (
  transaction: Transaction,
  asked: TransactionParams<'LITECOIN' | 'BITCOINCASH'>,
): Owner & TransactionFields['LITECOIN' | 'BITCOINCASH'] => ({
  ...getOwner(transaction),
  network: asked.network,
  to: asked.to,
  amount: asked.amount,
  fee: toText(asked.fee),
  outputs: asked.outputs ?? [],
  internalUsed: asked.internalUsed,
  changeAddress: transaction.wallet.address,
  segWit: transaction.wallet.segWit || SEGWIT_NONE,
  extra: asked.extra,
});

const buildEos = (transaction: Transaction, asked: TransactionParams<'EOS'>): TransactionOf<'EOS'> => ({
  chainType: 'EOS',
  ...getOwner(transaction),
  chainId: transaction.network.chainId,
  from: transaction.wallet.address,
  to: asked.to,
  amount: asked.amount,
  symbol: transaction.request.previewParams.symbol,
  transactions: asked.transactions ?? [{ txHex: asked.txHex, publicKeys: asked.publicKeys }],
  tr: asked.tr,
  txHex: asked.txHex,
  publicKeys: asked.publicKeys,
  transactionSerialized: asked.transactionSerialized,
});

const buildCosmos = (
  transaction: Transaction,
  asked: TransactionParams<'COSMOS'>,
): TransactionOf<'COSMOS'> => ({
  chainType: 'COSMOS',
  ...getOwner(transaction),
  chainId: transaction.network.chainId,
  msgs: asked.msgs,
  fee: asked.fee,
  memo: asked.memo,
  sequence: transaction.fields.sequence ?? 0,
  accountNumber: transaction.fields.accountNumber ?? 0,
});

const buildTron = (transaction: Transaction, asked: TransactionParams<'TRON'>): TransactionOf<'TRON'> => ({
  chainType: 'TRON',
  ...getOwner(transaction),
  rawTx: transaction.fields.tronRawTx ?? asked.rawTx,
});

const buildNervos = (
  transaction: Transaction,
  asked: TransactionParams<'NERVOS'>,
): TransactionOf<'NERVOS'> => ({
  chainType: 'NERVOS',
  ...getOwner(transaction),
  network: asked.network,
  to: asked.to,
  amount: asked.amount,
  fee: toText(asked.fee),
  changeAddress: transaction.wallet.address,
  input: asked.input,
  inputTx: asked.inputTx,
});

const buildSubstrate = (
  transaction: Transaction,
  payload: TransactionParams<'KUSAMA' | 'POLKADOT'>,
): Owner & TransactionFields['KUSAMA' | 'POLKADOT'] => ({
  ...payload,
  ...getOwner(transaction),
  input: { rawData: transaction.fields.rawData ?? '' },
});

const buildFilecoin = (
  transaction: Transaction,
  asked: TransactionParams<'FILECOIN'>,
): TransactionOf<'FILECOIN'> => ({
  chainType: 'FILECOIN',
  ...getOwner(transaction),
  amount: asked.amount,
  fee: asked.fee,
  baseFee: asked.baseFee,
  input: {
    from: transaction.wallet.address,
    to: asked.to,
    value: asked.value,
    nonce: transaction.fields.nonce ?? 0,
    gasLimit: asked.gasLimit,
    gasFeeCap: asked.gasFeeCap,
    gasPremium: asked.gasPremium,
    method: asked.method ?? 0,
    params: asked.params ?? '',
  },
});

const buildTezos = (transaction: Transaction, asked: TransactionParams<'TEZOS'>): TransactionOf<'TEZOS'> => ({
  chainType: 'TEZOS',
  ...getOwner(transaction),
  operationBytes: asked.operationBytes,
  input: asked.input,
  branch: asked.branch,
  protocol: asked.protocol,
});

const builders: { [Chain in WalletChainType]: Builder<Chain> } = {
  ETHEREUM: buildEthereum,
  BITCOIN: buildBitcoin,
  LITECOIN: (transaction, asked) => ({ ...buildFork(transaction, asked), chainType: 'LITECOIN' }),
  BITCOINCASH: (transaction, asked) => ({ ...buildFork(transaction, asked), chainType: 'BITCOINCASH' }),
  EOS: buildEos,
  COSMOS: buildCosmos,
  TRON: buildTron,
  NERVOS: buildNervos,
  KUSAMA: (transaction, payload) => ({ ...buildSubstrate(transaction, payload), chainType: 'KUSAMA' }),
  POLKADOT: (transaction, payload) => ({ ...buildSubstrate(transaction, payload), chainType: 'POLKADOT' }),
  FILECOIN: buildFilecoin,
  TEZOS: buildTezos,
};

const build = <Chain extends WalletChainType>(transaction: Transaction, asked: TransactionParams<Chain>) =>
  findByChain(builders, asked.chainType)?.(transaction, asked);

/** The transaction as it is sealed; nothing for a chain that signs none. */
export const getSignParams = (transaction: Transaction): TransactionOf | undefined =>
  build(transaction, transaction.request.signParams);

const pick = <Fields extends object>(record: Fields, ...names: (keyof Fields)[]) =>
  Object.fromEntries(names.map((name) => [name, record[name]]));

/** The transaction as a watch wallet shows it to a cold device, which signs for Ethereum alone. */
export function getOnlineUrlScheme(
  { request, wallet, network, fields }: Transaction,
  feeGears?: FeeGears,
): string | undefined {
  const { signParams, previewParams } = request;
  if (signParams.chainType !== 'ETHEREUM') return undefined;
  return createScheme({
    protocol: PROTOCOL_TYPE.velmorav2,
    actionName: ACTION_NAMES.offlineSignTransaction,
    params: {
      ...pick(signParams, 'to', 'chainId', 'type', 'accessList'),
      ...pick(previewParams, 'memo', 'orderInfo'),
      ...pick(fields, 'data', 'nonce', 'gas', 'gasPrice', 'maxFeePerGas', 'maxPriorityFeePerGas'),
      ...pick(fields, 'symbol', 'decimal'),
      value: toText(signParams.value),
      from: wallet.address,
      chainType: wallet.chainType,
      feeSymbol: getCoin({ currentNetwork: network, feeToken: previewParams.feeToken }).symbol,
      baseFeePerGas: feeGears?.baseFeePerGas,
    },
  });
}

/** A transaction that lacks nothing: of whatever else its description holds, nothing is signed. */
export function getEthereumParams(
  { chainId, to, value, data, nonce, gas, type, accessList, ...fees }: TransactionParams<'ETHEREUM'>,
  { address, fileId }: Pick<WalletRecord, 'address' | 'fileId'>,
): TransactionOf<'ETHEREUM'> {
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = fees;
  return {
    chainType: 'ETHEREUM',
    address,
    fileId,
    chainId: chainId ?? '',
    to,
    value,
    data,
    nonce,
    gas,
    type,
    accessList,
    gasPrice,
    maxFeePerGas,
    maxPriorityFeePerGas,
  };
}

const toJSON = (record: unknown) => (is.string(record) ? record : JSON.stringify(record));

/** The message that a request asks to sign; nothing for a chain whose messages nobody signs. */
export function getSignMessage(
  asked: MessageParams,
  { typedData }: PreviewParams,
  fileId?: string,
): MessageOf | undefined {
  const { address = '', message, isHex } = asked;
  const common = { address, fileId, data: message, isHex: Boolean(isHex) };
  switch (asked.chainType) {
    case 'ETHEREUM':
      return {
        ...common,
        chainType: 'ETHEREUM',
        typedData: typedData ? toJSON(typedData) : undefined,
      };
    case 'EOS':
      return { ...common, chainType: 'EOS', publicKey: asked.publicKey };
    case 'TRON':
      return { ...common, chainType: 'TRON', useTronHeader: Boolean(asked.useTronHeader) };
    default:
      return undefined;
  }
}
