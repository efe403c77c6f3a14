/*
 * Prepares the operations that give an account to a baker or take it back, and asks the wallet
 * server about bakers and past delegations. The estimate comes first: it reads the chain, builds
 * the operations, simulates them and returns them with their fee, branch and protocol. The forging
 * step then takes those operations, renews their counters and turns them into bytes. Signing and
 * sending are left to the caller.
 */
import {
  getAddressFromOperations,
  getDelegateOperation,
  mergeDataToDelegateOperations,
} from '@/chains/tezos/calculation';
import {
  checkAndUpdateCounter,
  forgeOperation,
  getContract,
  getCounter,
  getHeader,
  getManager,
  getPublicKey,
  simulate,
  simulateConstant,
} from '@/chains/tezos/client';
import type { TezosOperation } from '@/chains/tezos/operations';
import { walletServer } from '@/chains/tezos/walletServer';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';

/** What an XTZ is worth, and in which currency. */
export const getAsset = async ({ id }: Pick<WalletRecord, 'id'>) => ({
  price: selectMainAssetTokenByWallet(id)?.price ?? '',
  symbol: selectCurrencyWithUnit().symbol ?? '',
});

export const getContracts = getContract;

/**
 * The wallet server gets its parameters as a list, so even a single query is wrapped in one.
 */
export const getBaker = (address: string) => walletServer.getBakerInfo([{ address }]);
export const getBakers = (query: unknown) => walletServer.getBakerLists([query]);
export const getDelegationTxByHash = (txHash: string) => walletServer.getDelegateTxByHash([{ txHash }]);
export const getDelegationTxsByAddress = (query: unknown) =>
  walletServer.getDelegateTxsListByAddress([query]);

export const initDelegateOperation = async (
  address: string,
  delegate: string | undefined,
  manager: string | null,
  publicKey: string,
) =>
  getDelegateOperation({ source: address, delegate, counter: await getCounter(address) }, manager, publicKey);

/** The operations that give the account to a baker, or take it back without one, and what they cost in mutez. */
export async function getFeeWithDelegate(
  { address, delegate }: { address: string; delegate?: string },
  wallet: Partial<WalletRecord>,
) {
  const [header, manager] = await Promise.all([getHeader(), getManager(address)]);
  // A known manager means that the key is already revealed, so the key is looked up only for an
  // account without one.
  const publicKey = manager ? '' : await getPublicKey(address, wallet);
  const operations = await initDelegateOperation(address, delegate, manager, publicKey);
  // Only a failed simulation falls back to simulateConstant. When the header, manager, key or
  // counter can't be read, the whole call rejects.
  const { fee, storageLimit } = await simulate(operations, header.chain_id, header.hash).catch(
    simulateConstant,
  );
  return {
    operations: mergeDataToDelegateOperations(operations, { fee, storage_limit: storageLimit }),
    fee: String(fee),
    branch: header.hash,
    protocol: header.protocol,
  };
}

/** Forges the operations under fresh counters. */
export async function makeBytes(
  operations: TezosOperation[],
): Promise<{ bytes: string; operations: TezosOperation[] }> {
  const address = getAddressFromOperations(operations);
  const numbered = address ? await checkAndUpdateCounter(operations, address) : operations;
  const { hash } = await getHeader();
  const bytes = await forgeOperation(numbered, hash);
  if (!bytes) throw new Error('make bytes failed');
  // The bytes hold the renewed counters, so the caller has to send these operations and not the
  // ones passed in.
  return { bytes, operations: numbered };
}
