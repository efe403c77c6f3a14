/*
 * Turns the flat list of wallets into what the selector shows: the menus at the side and, for the
 * chosen one, a single list of typed rows with headings in between. A chain's menu gets a title
 * and that chain's wallets in the order given. Any other name gets the identity view, grouped into
 * identity wallets, hardware devices and the rest. The order of WALLET_TYPES decides the order of
 * the menus and of the chains within the identity view's groups.
 */
import type { ChainType } from '@/base/chainTypes';
import type { WalletRecord } from '@/store/models/types';
import { WALLET_TYPES, type WalletType } from '@/store/wallets/paths';
import { isIdentityWallet, isTorviWallet } from '@/store/wallets/sources';

export const IDENTITY = 'identity';

export type WalletRow = { key: string } & (
  | { type: 'title'; text: string }
  | { type: 'device'; deviceId: string }
  | { type: 'deviceOffer' }
  | { type: 'wallet'; wallet: WalletRecord }
);

const chains = WALLET_TYPES.filter(({ type }) => type === 'chain');

/**
 * A record without an address doesn't count, so EOS keys that wait for an account are absent from
 * the chain's menu. They can still appear in the identity view, which doesn't use this check.
 */
const isOfChain = (wallet: WalletRecord, chainType: ChainType | '') =>
  wallet.chainType === chainType && Boolean(wallet.address);

/** The menus beside the list: those of the given chains, else those that have something to show. */
export function getMenus(wallets: WalletRecord[], chainTypes: ChainType[] = []): readonly WalletType[] {
  // Requested chains are listed whether or not they have wallets, and in the order of
  // WALLET_TYPES: asking for BITCOIN and ETHEREUM gives Ethereum first.
  if (chainTypes.length > 0)
    return chains.filter(({ chainType }) => chainTypes.includes(chainType as ChainType));
  return WALLET_TYPES.filter(
    ({ tab, name, chainType }) =>
      tab && (name === IDENTITY || wallets.some((wallet) => isOfChain(wallet, chainType))),
  );
}

/** By chain in the order of the menus, the newest first. */
export const sortWallets = (wallets: WalletRecord[]): WalletRecord[] =>
  chains.flatMap(({ chainType }) =>
    wallets
      .filter((wallet) => wallet.chainType === chainType)
      .sort((one, other) => (other.createdAt ?? 0) - (one.createdAt ?? 0)),
  );

/**
 * The fileId is part of the key, so records with the same id from different files stay apart in
 * the list.
 */
const toRows = (wallets: WalletRecord[]): WalletRow[] =>
  wallets.map((wallet) => ({ type: 'wallet', key: `${wallet.id}-${wallet.fileId}`, wallet }));

const withTitle = (text: string, wallets: WalletRecord[]): WalletRow[] =>
  wallets.length > 0 ? [{ type: 'title', key: text, text }, ...toRows(wallets)] : [];

function getDeviceRows(wallets: WalletRecord[]): WalletRow[] {
  if (wallets.length === 0) return [{ type: 'deviceOffer', key: 'deviceOffer' }];
  // A Set keeps the order of first appearance, so the device that owns the first wallet of the
  // sorted list leads. Wallets without a fileId form one group.
  const deviceIds = [...new Set(wallets.map(({ fileId = '' }) => fileId))];
  return deviceIds.flatMap((deviceId) => [
    { type: 'device', key: `device-${deviceId}`, deviceId },
    ...toRows(wallets.filter(({ fileId = '' }) => fileId === deviceId)),
  ]);
}

/** What a menu shows, top to bottom; titles are text keys in the identity's menu and names in the others. */
export function getWalletRows(active: string, wallets: WalletRecord[]): WalletRow[] {
  const chain = chains.find(({ name }) => name === active);
  if (chain) {
    const ofChain = wallets.filter((wallet) => isOfChain(wallet, chain.chainType));
    // The title stays even when the chain has no wallets, unlike the groups made by withTitle.
    return [{ type: 'title', key: chain.name, text: chain.desc }, ...toRows(ofChain)];
  }
  // Leaves out wallets of chains that WALLET_TYPES doesn't list. The given array keeps its order,
  // since the sorting runs on filtered copies.
  const sorted = sortWallets(wallets);
  const isImported = ({ source }: WalletRecord) => !isIdentityWallet(source) && !isTorviWallet(source);
  return [
    ...withTitle(
      'wallets_under_your_identity',
      sorted.filter(({ source }) => isIdentityWallet(source)),
    ),
    ...getDeviceRows(sorted.filter(({ source }) => isTorviWallet(source))),
    ...withTitle('created_or_imported', sorted.filter(isImported)),
  ];
}

/** The chains without a wallet of the identity, as one text. */
export function getCreateAbleChainCoinNames(wallets: WalletRecord[]): string {
  // Looks at the source alone, so a pending record without an address also marks its chain as
  // taken.
  const taken = new Set(
    wallets.filter(({ source }) => isIdentityWallet(source)).map(({ chainType }) => chainType),
  );
  return chains
    .filter(({ chainType }) => !taken.has(chainType as ChainType))
    .map(({ name }) => name)
    .join('、')
    .toUpperCase();
}
