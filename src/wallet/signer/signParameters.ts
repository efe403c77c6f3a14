import { findByChain, type WalletChainType } from '@/base/chainTypes';
import { ACTION_NAMES, createScheme, PROTOCOL_TYPE } from '@/base/codes/offlineSigning';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import type { FeeGears, NetworkRecord, WalletRecord } from '@/store/models/types';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import type { MessageParams, TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { MessageOf, TransactionOf } from './requests';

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
const getOwner = ({ wallet: { address, fileId } }: Transaction) => ({ address, fileId });

const buildEthereum: Builder<'ETHEREUM'> = (transaction, asked) => {
  const { to, value, type, accessList } = asked;
  const { network, fields } = transaction;
  const { nonce, gas, data, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = fields;
  return {
    chainType: 'ETHEREUM',
    ...getOwner(transaction),
    chainId: network.chainId,
    ...{ to, value, type, accessList, nonce, gas, data },
    ...(isEIP1559Tx(asked) ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice }),
  };
};

const buildBitcoin: Builder<'BITCOIN'> = (transaction, asked) => {
  const { amount, internalUsed, to, protocol, extra, outputs = [], fee } = asked;
  const { wallet, network } = transaction;
  return {
    chainType: 'BITCOIN',
    ...getOwner(transaction),
    ...{ amount, internalUsed, to, protocol, extra, outputs },
    fee: toText(fee),
    chainId: network.chainId,
    segWit: wallet.segWit,
  };
};

const buildFork =
  <Chain extends 'LITECOIN' | 'BITCOINCASH'>(chainType: Chain) =>
  (transaction: Transaction, asked: TransactionParams<Chain>) => {
    const { network, amount, internalUsed, to, extra, outputs = [], fee } = asked;
    const { address, segWit } = transaction.wallet;
    return {
      chainType,
      ...getOwner(transaction),
      ...{ network, amount, internalUsed, to, extra, outputs },
      changeAddress: address,
      fee: toText(fee),
      segWit: segWit || SEGWIT_NONE,
    };
  };

const buildEos: Builder<'EOS'> = (transaction, asked) => {
  const { amount, to, txHex, tr, publicKeys, transactionSerialized } = asked;
  return {
    chainType: 'EOS',
    ...getOwner(transaction),
    ...{ amount, to, txHex, tr, publicKeys, transactionSerialized },
    from: transaction.wallet.address,
    symbol: transaction.request.previewParams.symbol,
    transactions: asked.transactions ?? [{ txHex, publicKeys }],
    chainId: transaction.network.chainId,
  };
};

const buildCosmos: Builder<'COSMOS'> = (transaction, { msgs, fee, memo }) => {
  const { sequence = 0, accountNumber = 0 } = transaction.fields;
  const chainId = transaction.network.chainId;
  return {
    chainType: 'COSMOS',
    ...getOwner(transaction),
    ...{ msgs, fee, memo, sequence, accountNumber, chainId },
  };
};

const buildTron: Builder<'TRON'> = (transaction, { rawTx }) => ({
  chainType: 'TRON',
  ...getOwner(transaction),
  rawTx: transaction.fields.tronRawTx ?? rawTx,
});

const buildNervos: Builder<'NERVOS'> = (transaction, { network, amount, input, inputTx, to, fee }) => ({
  chainType: 'NERVOS',
  ...getOwner(transaction),
  ...{ network, amount, input, inputTx, to },
  changeAddress: transaction.wallet.address,
  fee: toText(fee),
});

const buildSubstrate =
  <Chain extends 'KUSAMA' | 'POLKADOT'>(chainType: Chain) =>
  (transaction: Transaction, payload: TransactionParams<Chain>) => ({
    ...payload,
    ...getOwner(transaction),
    chainType,
    input: { rawData: transaction.fields.rawData ?? '' },
  });

const buildFilecoin: Builder<'FILECOIN'> = (transaction, asked) => {
  const { fee, baseFee, amount, to, value } = asked;
  const { gasPremium, gasFeeCap, gasLimit, params = '', method = 0 } = asked;
  const { address } = transaction.wallet;
  return {
    chainType: 'FILECOIN',
    ...getOwner(transaction),
    ...{ fee, baseFee, amount },
    input: {
      ...{ to, value, gasPremium, gasFeeCap, gasLimit, params, method },
      from: address,
      nonce: transaction.fields.nonce ?? 0,
    },
  };
};

const buildTezos: Builder<'TEZOS'> = (transaction, { operationBytes, input, branch, protocol }) => ({
  chainType: 'TEZOS',
  ...getOwner(transaction),
  ...{ operationBytes, input, branch, protocol },
});

const builders: { [Chain in WalletChainType]: Builder<Chain> } = {
  ETHEREUM: buildEthereum,
  BITCOIN: buildBitcoin,
  LITECOIN: buildFork('LITECOIN'),
  BITCOINCASH: buildFork('BITCOINCASH'),
  EOS: buildEos,
  COSMOS: buildCosmos,
  TRON: buildTron,
  NERVOS: buildNervos,
  KUSAMA: buildSubstrate('KUSAMA'),
  POLKADOT: buildSubstrate('POLKADOT'),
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
  { request, wallet, fields }: Transaction,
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
      feeSymbol: previewParams.feeToken?.symbol,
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
    ...{ to, value, data, nonce, gas, type, accessList, gasPrice, maxFeePerGas, maxPriorityFeePerGas },
  };
}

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
        ...(typedData ? { typedData: is.string(typedData) ? typedData : JSON.stringify(typedData) } : {}),
      };
    case 'EOS':
      return { ...common, chainType: 'EOS', publicKey: asked.publicKey };
    case 'TRON':
      return { ...common, chainType: 'TRON', useTronHeader: Boolean(asked.useTronHeader) };
    default:
      return undefined;
  }
}
