import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_TRON } from '@/base/constants';
import { chainClients } from '@/chains/chainClients';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { genWalletId } from '@/store/models/ids';
import { txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { readTransaction } from '@/wallet/decoding/tronTransaction';
import type { Payment } from '@/wallet/signer/facts/facts';
import { readWith } from '@/wallet/signer/facts/source';
import { readTronDeeds } from '@/wallet/signer/facts/tron';
import type { TxParams } from './loadTx';

const PAGE_SIZE = 50;

/** From the account's own history of the token, as the token's page has it. */
async function findInHistory(params: TxParams): Promise<Tx | undefined> {
  const { address, chainId, txHash, direction, contractAddress = ADDRESS_TRON } = params;
  const query = { address, chainId, contractAddress, start: 0, limit: PAGE_SIZE };
  const answer = await chainClients.TRON.getTransactions(query);
  const txs = Array.isArray(answer) ? answer : answer.txs;
  return txs.find((tx) => tx.txHash === txHash && (!direction || tx.direction === direction));
}

async function readStatus(txHash: string): Promise<string> {
  const result = (await chainClients.TRON.getConfirmedTransaction(txHash)).ret?.[0]?.contractRet;
  if (!result) return txStatus.pending;
  return result === 'SUCCESS' ? txStatus.success : txStatus.failed;
}

/** What the signed bytes say, which the hash stands for. Nothing where they don't pay the account, or from it. */
async function readFromNode(params: TxParams): Promise<Tx | undefined> {
  const { address, chainId, txHash, direction } = params;
  const { raw_data_hex: rawData, raw_data } = await chainClients.TRON.getTransaction(txHash);
  if (!rawData || bytesToHex(sha256(hexToBytes(rawData))) !== txHash) return undefined;
  const { contracts } = readTransaction(rawData);
  const [deeds, status] = await Promise.all([
    readWith((source) => readTronDeeds(contracts, address, source), new Map()),
    readStatus(txHash),
  ]);
  const isAskedFor = ({ from, to }: Payment) => (direction === 'SEND' ? !from : to === address);
  const payment = deeds.find((deed): deed is Payment => deed.kind === 'payment' && isAskedFor(deed));
  if (!payment) return undefined;
  const { asset, amount, to, from = address } = payment;
  return {
    chainType: chainTypes.TRON,
    chainId,
    address,
    txHash,
    contractAddress: asset.contract ?? ADDRESS_TRON,
    counterparty: direction === 'SEND' ? to : from,
    direction,
    symbol: asset.symbol,
    decimal: asset.decimal ?? 0,
    amount,
    timestamp: Number(raw_data?.timestamp) / 1000 || params.timestamp,
    status,
  };
}

/** The history lacks older payments, and those that aren't final yet. */
export async function loadTronTx(params: TxParams): Promise<Tx | undefined> {
  const wallet = selectWalletById(genWalletId(chainTypes.TRON, params.address));
  setProviderForWallet({ ...wallet, chainType: chainTypes.TRON });
  // The node knows the payment also where no history answers.
  const found = await findInHistory(params).catch(() => undefined);
  if (!found) return readFromNode(params);
  // A token that the wallet doesn't hold can call itself anything.
  return found.contractAddress && !found.unit ? { ...found, symbol: found.contractAddress } : found;
}
