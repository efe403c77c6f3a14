import { bitcoinClient } from '@/chains/bitcoin/walletServer';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { bitcoinAddress } from '@/native/keyStore/chains/bitcoinAddress';
import { delay } from '@/services/tasks/tasks';
import type { SubAddress, WalletRecord } from '@/store/models/types';
import { isTorviWallet } from '@/store/wallets/sources';
import { openExtendedKey } from '@/wallet/accounts/extendedKey';

const RECEIVING = 'EXTERNAL';
const MOST = 1000;
const BATCH = 20;
/** Of every address that a server names. */
const LISTED_PATH = /^0\/\d{1,9}$/;

export const indexOf = ({ derivedPath }: Pick<SubAddress, 'derivedPath'>): number =>
  Number(derivedPath.split('/').at(-1));

function readAddress(record: unknown): SubAddress[] {
  const { address, derivedPath, type, used } = (record ?? {}) as Partial<Record<keyof SubAddress, unknown>>;
  if (type !== RECEIVING || typeof address !== 'string' || typeof derivedPath !== 'string') return [];
  return LISTED_PATH.test(derivedPath) ? [{ address, derivedPath, type, used: used === true }] : [];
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

type Derive = (externalIdx: number) => Promise<string>;

/** Derives a hardware wallet's receiving addresses; nothing where its public key can't be read. */
function openPublicAddresses({ chainType, segWit, encXPub }: WalletRecord) {
  const key = openExtendedKey({ encXPub });
  const branch = key?.account.deriveChild(0);
  return (
    branch &&
    ((externalIdx: number): string => {
      const { publicKey } = branch.deriveChild(externalIdx);
      return publicKey ? bitcoinAddress(publicKey, { chainType, network: key?.network, segWit }) : '';
    })
  );
}

/** Derives receiving addresses on the phone, where it can. */
function openAddresses(wallet: WalletRecord): Derive | undefined {
  const { source, fileId: id = '' } = wallet;
  if (!isTorviWallet(source)) {
    return async (externalIdx) => (await legacyKeyStore.calcExternalAddress({ id, externalIdx })).address;
  }
  const derive = openPublicAddresses(wallet);
  return (
    derive &&
    (async (externalIdx) => {
      // One at a time, so that the page stays alive.
      await delay(0);
      return derive(externalIdx);
    })
  );
}

/**
 * The address that the user has chosen to receive at. Earlier versions have offered him whatever the server named for
 * a hardware wallet's account: one that isn't its own is chosen no more.
 */
export function getChosenAddress(wallet: WalletRecord): string | undefined {
  const { externalAddress, source } = wallet;
  if (typeof externalAddress !== 'object' || !externalAddress?.address) return undefined;
  const { address, derivedPath = '' } = externalAddress;
  if (!isTorviWallet(source) || !LISTED_PATH.test(derivedPath)) return address;
  const derive = openPublicAddresses(wallet);
  return !derive || derive(indexOf({ derivedPath })) === address ? address : undefined;
}

/** The wallet's addresses that its server knows; with `isScan` it looks for further used ones first. */
export async function fetchSubAddresses(wallet: WalletRecord, isScan = false): Promise<SubAddress[]> {
  const ask = isScan ? bitcoinClient.scanWalletAddresses : bitcoinClient.getWalletAddresses;
  const records = readAddresses(await ask(wallet));
  const derive = openAddresses(wallet);
  if (!derive) return records;
  // What the server names could be anyone's.
  const areOwn = await Promise.all(
    records.map(async (record) => (await derive(indexOf(record))) === record.address),
  );
  return records.filter((_, position) => areOwn[position]);
}
