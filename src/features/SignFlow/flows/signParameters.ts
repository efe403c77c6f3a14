import { findByChain, isEthereum, type WalletChainType } from '@/base/chainTypes';
import { ACTION_NAMES, createScheme, PROTOCOL_TYPE } from '@/base/codes/offlineSigning';
import { type Numeric, toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import type { Payload } from '@/chains/substrate/payload';
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import type { FeeGears, NetworkRecord, WalletRecord } from '@/store/models/types';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import type { SignParams } from '@/wallet/signRequest/signRequest';

/** What the sheet has completed, or the user has changed, of a transaction. Amounts are whole numbers as text. */
export interface TransactionFields {
  nonce?: number | string | null;
  gas?: string;
  gasPrice?: string;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  data?: string | null;
  sequence?: unknown;
  accountNumber?: unknown;
  symbol?: string;
  decimal?: number;
  tronRawTx?: object;
}

export interface Transaction {
  request: Pick<SignFlowRequest, 'signParams' | 'previewParams'>;
  wallet: WalletRecord;
  network: NetworkRecord;
  fields: TransactionFields;
}

type Builder = (transaction: Transaction) => SignParams | Promise<SignParams>;

const toText = (amount: unknown) => toBN(amount as Numeric).toFixed();

const pick = (record: object, ...names: string[]) =>
  Object.fromEntries(names.map((name) => [name, record[name as never]]));

const getOwner = ({ wallet: { chainType, fileId } }: Transaction) => ({ chainType, fileId });

const FEES = ['maxFeePerGas', 'maxPriorityFeePerGas'];

const buildEthereum: Builder = (transaction) => {
  const { request, network, fields } = transaction;
  return {
    ...getOwner(transaction),
    chainId: network.chainId,
    ...pick(request.signParams, 'to', 'value', 'type', 'accessList'),
    ...pick(fields, 'nonce', 'gas', 'data', ...(isEIP1559Tx(request.signParams) ? FEES : ['gasPrice'])),
  };
};

const buildBitcoin: Builder = (transaction) => {
  const { signParams } = transaction.request;
  return {
    ...getOwner(transaction),
    ...pick(signParams, 'amount', 'internalUsed', 'to', 'protocol', 'extra'),
    outputs: signParams.outputs ?? [],
    fee: toText(signParams.fee),
    chainId: transaction.network.chainId,
    segWit: transaction.wallet.segWit,
  };
};

const buildLitecoin = (transaction: Transaction): SignParams => {
  const { signParams } = transaction.request;
  const { address, segWit } = transaction.wallet;
  return {
    ...getOwner(transaction),
    ...pick(signParams, 'network', 'amount', 'internalUsed', 'to'),
    address,
    changeAddress: address,
    outputs: signParams.outputs ?? [],
    fee: toText(signParams.fee),
    segWit: segWit || SEGWIT_NONE,
  };
};

const buildBitcoinCash: Builder = (transaction) => ({
  ...buildLitecoin(transaction),
  extra: transaction.request.signParams.extra,
});

const buildEos: Builder = (transaction) => {
  const { signParams, previewParams } = transaction.request;
  return {
    ...getOwner(transaction),
    ...pick(signParams, 'amount', 'to', 'txHex', 'tr', 'publicKeys', 'transactionSerialized'),
    from: transaction.wallet.address,
    symbol: previewParams.symbol,
    transactions: signParams.transactions ?? [pick(signParams, 'txHex', 'publicKeys')],
    chainId: transaction.network.chainId,
  };
};

const buildCosmos: Builder = ({ request, wallet, network, fields }) => ({
  ...request.signParams,
  ...pick(fields, 'sequence', 'accountNumber'),
  fileId: wallet.fileId,
  chainId: network.chainId,
});

const buildTron: Builder = ({ request, wallet, fields }) => ({
  ...request.signParams,
  ...(fields.tronRawTx && { rawTx: fields.tronRawTx }),
  ...pick(wallet, 'address', 'fileId'),
});

const buildNervos: Builder = (transaction) => {
  const { signParams } = transaction.request;
  const { address } = transaction.wallet;
  return {
    ...getOwner(transaction),
    ...pick(signParams, 'network', 'amount', 'input', 'inputTx', 'to'),
    address,
    changeAddress: address,
    fee: toText(signParams.fee),
  };
};

const buildSubstrate =
  (chainType: 'KUSAMA' | 'POLKADOT'): Builder =>
  async (transaction) => {
    const { signParams } = transaction.request;
    const payload = signParams as unknown as Payload;
    const rawData = await chainClients[chainType].payloadToRaw({ chainType, payload });
    return {
      ...getOwner(transaction),
      ...pick(signParams, 'amount', 'to', 'era', 'nonce', 'tip'),
      ...pick(signParams, 'specVersion', 'transactionVersion', 'genesisHash', 'blockHash'),
      address: transaction.wallet.address,
      input: { rawData },
    };
  };

const buildFilecoin: Builder = (transaction) => {
  const { signParams } = transaction.request;
  const { address } = transaction.wallet;
  return {
    ...getOwner(transaction),
    ...pick(signParams, 'fee', 'baseFee', 'amount'),
    address,
    input: {
      ...pick(signParams, 'to', 'value', 'gasPremium', 'gasFeeCap', 'gasLimit', 'params', 'method'),
      from: address,
      nonce: transaction.fields.nonce,
    },
  };
};

const buildTezos: Builder = (transaction) => ({
  ...transaction.request.signParams,
  ...getOwner(transaction),
  address: transaction.wallet.address,
});

const builders: Record<WalletChainType, Builder> = {
  ETHEREUM: buildEthereum,
  BITCOIN: buildBitcoin,
  LITECOIN: buildLitecoin,
  BITCOINCASH: buildBitcoinCash,
  EOS: buildEos,
  COSMOS: buildCosmos,
  TRON: buildTron,
  NERVOS: buildNervos,
  KUSAMA: buildSubstrate('KUSAMA'),
  POLKADOT: buildSubstrate('POLKADOT'),
  FILECOIN: buildFilecoin,
  TEZOS: buildTezos,
};

/** The transaction as the signer takes it, without any authentication; nothing for a chain that signs none. */
export const getSignParams = async (transaction: Transaction): Promise<SignParams | undefined> =>
  findByChain(builders, transaction.wallet.chainType)?.(transaction);

/** The transaction as a watch wallet shows it to a cold device, which signs for Ethereum alone. */
export function getOnlineUrlScheme(
  { request, wallet, fields }: Transaction,
  feeGears?: FeeGears,
): string | undefined {
  const { chainType, address } = wallet;
  if (!isEthereum(chainType)) return undefined;
  const { signParams, previewParams } = request;
  return createScheme({
    protocol: PROTOCOL_TYPE.velmorav2,
    actionName: ACTION_NAMES.offlineSignTransaction,
    params: {
      ...pick(signParams, 'to', 'chainId', 'type', 'accessList'),
      ...pick(previewParams, 'memo', 'orderInfo'),
      ...pick(fields, 'data', 'nonce', 'gas', 'gasPrice', ...FEES, 'symbol', 'decimal'),
      value: toText(signParams.value),
      from: address,
      chainType,
      feeSymbol: previewParams.feeToken?.symbol,
      baseFeePerGas: feeGears?.baseFeePerGas,
    },
  });
}
