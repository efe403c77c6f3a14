/*
 * Loads one transaction from its chain or the wallet server and merges it with what the phone has
 * stored of it. A loader chosen by chain type fetches the record, and an answer without a status
 * is treated as not found. The id is then built from the record and the params, and used to look
 * up the phone's own payment, whose data is merged into the server's. What was asked for, such as
 * chain type and hash, is written last so that no answer can change it.
 */
import { type ChainType, chainTypes, isBitcoinLike, isEthereum, isSubstrate } from '@/base/chainTypes';
import { ADDRESS_EOS } from '@/base/constants';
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
import { findStored } from '@/wallet/transactions/history';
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
  /**
   * Names one action or message among several in a transaction. Servers and notices may give it as
   * number or text, so compare it as text.
   */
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

/**
 * A loader may resolve with nothing for an unknown transaction; loadTx turns that into a
 * rejection.
 */
type Loader = (params: TxParams) => Promise<object | null | undefined>;

const loadCosmosTx: Loader = async ({ address, txHash, globalActionSeq, chainId }) => {
  const message = await chainClients.COSMOS.getTxByHash({ address, txHash, rowId: globalActionSeq });
  // The same send message has two type names, depending on its encoding. Other message types get
  // no token, since their value need not hold a coin.
  const isSend = [CosmosMsgType.MsgSend, AminoType.MsgSend].includes(message.msgType);
  // The amount may be a single coin or a list of them: wrapping and flattening makes both a list,
  // and a missing amount an empty one. Only the first coin is used.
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

/** From the chain's own record: what the notice says of the action is nobody's word. */
const loadEosTx: Loader = async ({ txHash, address, globalActionSeq, chainId, ...notice }) => {
  const record = await chainClients.EOS.getRawTransaction(txHash);
  const traces = (record.traces ?? []) as EosTrace[];
  // Without the check for undefined, a trace lacking a receipt would match a notice lacking an
  // index, as both become the text "undefined".
  const isNamed = ({ receipt }: EosTrace) =>
    globalActionSeq !== undefined && String(receipt?.global_sequence) === String(globalActionSeq);
  const isOwnTransfer = ({ act: { name, data } }: EosTrace) =>
    name === 'transfer' && [data?.from, data?.to].includes(address);
  // The named trace goes first, and the account's own transfer is the fallback for an index that
  // is missing or matches nothing. If neither exists, the result is undefined and the notice's
  // claims are not used in its place.
  const found = traces.find(isNamed) ?? traces.find(isOwnTransfer);
  if (!found) return undefined;

  // For an own transfer the receipt is rewritten to name the account as receiver, so it makes no
  // difference which of the three traces was found.
  const action = {
    // Contract, payer and payee each have a trace of the same transfer.
    action_trace: isOwnTransfer(found) ? { ...found, receipt: { receiver: address } } : found,
    block_time: String(record.block_time),
    block_num: Number(record.block_num),
    global_action_seq: globalActionSeq,
  };
  const { account, data } = found.act;
  // A quantity such as "2.5000 EOS" gives the symbol EOS. The notice's symbol is used only when
  // the action has no such second word.
  const [, symbol = notice.symbol ?? ''] = String(data?.quantity ?? '').split(' ');
  // The address joins symbol and issuing contract: EOS issued by thief1234512 becomes
  // EOS@thief1234512, which differs from the address of the real coin.
  const tokenAddress = account ? genEosAddress(account, symbol) : (notice.contractAddress ?? '');
  const tx = normalizeEosTx(action, address, tokenAddress, symbol, chainId);
  const token = { chainType: chainTypes.EOS, chainId, walletAddress: address, tokenAddress };
  // A token that the wallet doesn't hold can call itself anything.
  const isForeign =
    data?.quantity && tokenAddress !== ADDRESS_EOS && !selectAssetTokenById(genAssetTokenId(token));
  return isForeign ? { ...tx, symbol: tokenAddress } : tx;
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
  // Chains without a loader of their own are asked of the wallet server, which gets the whole
  // params as its query.
  const load: Loader = loaders[chainType] ?? ((query) => txsApi.getTxByHash(chainType, query));
  const raw = (await load(params)) as Partial<TxRecord> | null | undefined;
  // This also catches an object that has some fields but no status, not just an empty answer.
  if (!raw?.status) throw new Error('tx_detail_fetch_data_fail');

  // For Bitcoin-like chains, a record judged too large has its inputs and outputs set to null
  // before it is read any further.
  const isTooLarge = isBitcoinLike(chainType) && isLagerUTXO(raw);
  const { eventIndex, rowId } = raw;
  // Ethereum and Substrate chains tell the parts of a transaction apart by event index, the others
  // by row id. Where the record has neither, the notice's action index is used.
  const index = isEthereum(chainType) || isSubstrate(chainType) ? eventIndex : rowId;
  // The fields must be the same as when a payment is stored, or the lookup by id below misses it.
  // The contract comes from the record, not from the notice.
  const id = genTxId({
    chainType,
    txHash,
    contractAddress: raw.contractAddress,
    direction,
    chainId,
    actionIndex: index ?? globalActionSeq,
  });
  const told = readServerTx({ ...raw, ...(isTooLarge && { vin: null, vout: null }) });
  // The lookup by id comes first; findStored then searches by the record's fields, which still
  // finds a payment that the server lists under another index. The fields after the spread
  // override the merged record, so their order matters.
  return {
    ...withOwnPayment(
      told,
      selectTxById(id) ?? findStored({ ...told, chainType, chainId, txHash, direction }),
    ),
    chainType,
    txHash,
    address: raw.address || params.address,
    // Some servers write it as text.
    timestamp: Number(raw.timestamp),
    direction: direction ?? raw.direction,
    id,
  };
}
