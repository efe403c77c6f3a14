import { type ChainType, chainTypes, isBitcoinLike, isEthereum, isSubstrate } from '@/base/chainTypes';
import { chainClients } from '@/chains/chainClients';
import { normalizeTx } from '@/chains/cosmos/history';
import { AminoType, CosmosMsgType } from '@/chains/cosmos/messageTypes';
import { type EosNodeAction, normalizeEosTx } from '@/chains/eos/history';
import { genEosAddress } from '@/chains/eos/node';
import { txsApi } from '@/services/api/txs';
import { genAssetTokenId, genTxId } from '@/store/models/ids';
import type { TxRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { isLagerUTXO } from '@/store/transactions/transactions';
import { readServerTx, type Tx, withOwnPayment } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { loadTronTx } from './loadTronTx';

/** What identifies a transaction; the rest comes from the notice that named it. */
export interface TxParams {
  chainType: ChainType;
  chainId?: number | string;
  /** The wallet's own. */
  address: string;
  txHash: string;
  direction?: TxRecord['direction'];
  contractAddress?: string;
  eventIndex?: number;
  globalActionSeq?: number | string;
  encXPub?: string | null;
  segWit?: string | null;
  sender?: string;
  receiver?: string;
  amount?: string;
  symbol?: string;
  unit?: string;
  timestamp?: number;
}

type Loader = (params: TxParams) => Promise<object | null | undefined>;

const loadCosmosTx: Loader = async ({ address, txHash, globalActionSeq, chainId }) => {
  const message = await chainClients.COSMOS.getTxByHash({ address, txHash, rowId: globalActionSeq });
  const isSend = [CosmosMsgType.MsgSend, AminoType.MsgSend].includes(message.msgType);
  const [coin] = [(message.value as { amount?: { denom: string }[] })?.amount ?? []].flat();
  const token =
    isSend && coin
      ? selectAssetTokenById(
          genAssetTokenId({
            chainId,
            chainType: chainTypes.COSMOS,
            walletAddress: address,
            tokenAddress: coin.denom,
          }),
        )
      : undefined;
  return normalizeTx(message, token, address, chainId);
};

type EosTrace = EosNodeAction['action_trace'] & { receipt?: { global_sequence?: unknown } };

const loadEosTx: Loader = async (params) => {
  const { txHash, address, contractAddress = '', globalActionSeq, symbol = '', chainId } = params;
  const record = await chainClients.EOS.getRawTransaction(txHash);
  const traces = (record.traces ?? []) as EosTrace[];
  const found = traces.find(
    ({ receipt }) =>
      globalActionSeq !== undefined && String(receipt?.global_sequence) === String(globalActionSeq),
  );
  const told: EosTrace = {
    trx_id: txHash,
    act: {
      account: contractAddress,
      data: { from: params.sender, to: params.receiver, quantity: params.amount },
    },
    receipt: { receiver: address },
  };
  const action_trace = found ?? told;
  const { account } = action_trace.act;
  const action = {
    action_trace,
    block_time: String(record.block_time),
    block_num: Number(record.block_num),
    global_action_seq: globalActionSeq,
  };
  const tokenAddress = account ? genEosAddress(String(account), symbol) : contractAddress;
  return normalizeEosTx(action, address, tokenAddress, symbol, chainId);
};

const loaders: Partial<Record<ChainType, Loader>> = {
  COSMOS: loadCosmosTx,
  TRON: loadTronTx,
  EOS: loadEosTx,
  FILECOIN: ({ txHash, address, chainId }) => chainClients.FILECOIN.getTxByHash(txHash, address, chainId),
  TEZOS: ({ txHash, address, chainId }) => chainClients.TEZOS.getTxByHash(txHash, address, chainId),
};

/** The transaction as its chain or the wallet server tells it; rejects when neither knows it. */
export async function loadTx(params: TxParams): Promise<Tx> {
  const { chainType, txHash, chainId, direction, globalActionSeq } = params;
  const load: Loader = loaders[chainType] ?? ((query) => txsApi.getTxByHash(chainType, query));
  const raw = (await load(params)) as Partial<TxRecord> | null | undefined;
  if (!raw?.status) throw new Error('tx_detail_fetch_data_fail');

  const isTooLarge = isBitcoinLike(chainType) && isLagerUTXO(raw);
  const { eventIndex, rowId } = raw;
  const index = isEthereum(chainType) || isSubstrate(chainType) ? eventIndex : rowId;
  const id = genTxId({
    chainType,
    txHash,
    contractAddress: raw.contractAddress,
    direction,
    chainId,
    actionIndex: index ?? globalActionSeq,
  });
  const told = readServerTx({ ...raw, ...(isTooLarge && { vin: null, vout: null }) });
  return {
    ...withOwnPayment(told, selectTxById(id)),
    chainType,
    txHash,
    address: raw.address || params.address,
    // Some servers write it as text.
    timestamp: Number(raw.timestamp),
    direction: direction ?? raw.direction,
    id,
  };
}
