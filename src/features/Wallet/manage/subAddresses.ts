import { bitcoinClient } from '@/chains/bitcoin/walletServer';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { SubAddress, WalletRecord } from '@/store/models/types';
import { isTorviWallet } from '@/store/wallets/sources';

const RECEIVING = 'EXTERNAL';
const MOST = 1000;
const BATCH = 20;

export const indexOf = ({ derivedPath }: SubAddress): number => Number(derivedPath.split('/').at(-1));

function readAddress(record: unknown): SubAddress[] {
  const { address, derivedPath, type, used } = (record ?? {}) as Partial<Record<keyof SubAddress, unknown>>;
  if (type !== RECEIVING || typeof address !== 'string' || typeof derivedPath !== 'string') return [];
  return /^0\/\d{1,9}$/.test(derivedPath) ? [{ address, derivedPath, type, used: used === true }] : [];
}

export const readAddresses = (list: unknown): SubAddress[] =>
  Array.isArray(list) ? list.slice(0, MOST).flatMap(readAddress) : [];

/** One record an address: the first. */
export const mergeAddresses = (first: SubAddress[], others: SubAddress[]): SubAddress[] => [
  ...new Map([...others, ...first].map((record) => [record.address, record])).values(),
];

/** A new address takes the next index that none of the listed has. */
export function findNextIndex(listed: SubAddress[]): number {
  const taken = new Set(listed.map(indexOf));
  let index = listed.length;
  while (taken.has(index)) index += 1;
  return index;
}

/** Each batch of addresses must be used before the next one begins. */
export const canAddAddress = (listed: SubAddress[]): boolean =>
  listed.length % BATCH !== 0 || listed.every(({ used }) => used);

/** Whether the key store derives the same address: what the server names could be anyone's. */
async function isOwn({ fileId: id = '' }: WalletRecord, record: SubAddress): Promise<boolean> {
  const { address } = await legacyKeyStore.calcExternalAddress({ id, externalIdx: indexOf(record) });
  return address === record.address;
}

/** The wallet's addresses that its server knows; with `isScan` it looks for further used ones first. */
export async function fetchSubAddresses(wallet: WalletRecord, isScan = false): Promise<SubAddress[]> {
  const ask = isScan ? bitcoinClient.scanWalletAddresses : bitcoinClient.getWalletAddresses;
  const records = readAddresses(await ask(wallet));
  // Only the device itself could tell for its accounts.
  if (isTorviWallet(wallet.source)) return records;
  const areOwn = await Promise.all(records.map((record) => isOwn(wallet, record)));
  return records.filter((_, position) => areOwn[position]);
}
