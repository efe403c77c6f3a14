import { type ChainType, isTezos } from '@/base/chainTypes';
import { joinNames } from '@/i18n/joinNames';
import type { TextKey } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { WALLET_TYPES, type WalletType } from '@/store/wallets/paths';
import { isIdentityWallet, isTorviWallet } from '@/store/wallets/sources';

export const IDENTITY = 'identity';

export type WalletRow = { key: string } & (
  | { type: 'title' | 'identity'; text: TextKey }
  | { type: 'chain'; name: string }
  | { type: 'addChains' }
  | { type: 'device'; deviceId: string }
  | { type: 'addDeviceChains'; deviceId: string; names: string }
  | { type: 'deviceOffer' }
  | { type: 'wallet'; wallet: WalletRecord }
);

const chains = WALLET_TYPES.filter(({ type }) => type === 'chain');

const isOfChain = (wallet: WalletRecord, chainType: ChainType | '') =>
  wallet.chainType === chainType && Boolean(wallet.address);

/** The menus beside the list: those of the given chains, else those that have something to show. */
export function getMenus(wallets: WalletRecord[], chainTypes: ChainType[] = []): readonly WalletType[] {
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

const toRows = (wallets: WalletRecord[]): WalletRow[] =>
  wallets.map((wallet) => ({ type: 'wallet', key: `${wallet.id}-${wallet.fileId}`, wallet }));

const withTitle = (type: 'title' | 'identity', text: TextKey, wallets: WalletRecord[]): WalletRow[] =>
  wallets.length > 0 ? [{ type, key: text, text }, ...toRows(wallets)] : [];

/** The chains that none of the wallets is of, as one text. */
function nameMissingChains(wallets: WalletRecord[], offered = chains): string {
  const taken = new Set<string>(wallets.map(({ chainType }) => chainType));
  const missing = offered.filter(({ chainType }) => !taken.has(chainType));
  return joinNames(missing.map(({ name }) => name.toUpperCase()));
}

/** The chains without a wallet of the identity. */
export const getCreateAbleChainCoinNames = (wallets: WalletRecord[]): string =>
  nameMissingChains(wallets.filter(({ source }) => isIdentityWallet(source)));

const deviceChains = chains.filter(({ chainType }) => !isTezos(chainType));

function getDeviceRows(wallets: WalletRecord[]): WalletRow[] {
  if (wallets.length === 0) return [{ type: 'deviceOffer', key: 'deviceOffer' }];
  const deviceIds = [...new Set(wallets.map(({ fileId = '' }) => fileId))];
  return deviceIds.flatMap((deviceId): WalletRow[] => {
    const ofDevice = wallets.filter(({ fileId = '' }) => fileId === deviceId);
    const names = nameMissingChains(ofDevice, deviceChains);
    return [
      { type: 'device', key: `device-${deviceId}`, deviceId },
      ...toRows(ofDevice),
      ...(names ? [{ type: 'addDeviceChains' as const, key: `add-${deviceId}`, deviceId, names }] : []),
    ];
  });
}

const isOffer = ({ type }: WalletRow) => type === 'addChains' || type === 'addDeviceChains';

/** What a menu shows, top to bottom. A sheet to choose a wallet from offers no new ones. */
export function getWalletRows(active: string, wallets: WalletRecord[], isModal = false): WalletRow[] {
  const chain = chains.find(({ name }) => name === active);
  if (chain) {
    const ofChain = wallets.filter((wallet) => isOfChain(wallet, chain.chainType));
    return [{ type: 'chain', key: chain.name, name: chain.desc }, ...toRows(ofChain)];
  }
  const sorted = sortWallets(wallets);
  const isImported = ({ source }: WalletRecord) => !isIdentityWallet(source) && !isTorviWallet(source);
  const rows: WalletRow[] = [
    ...withTitle(
      'identity',
      'wallets_under_your_identity',
      sorted.filter(({ source }) => isIdentityWallet(source)),
    ),
    ...(getCreateAbleChainCoinNames(wallets) ? [{ type: 'addChains' as const, key: 'addChains' }] : []),
    ...getDeviceRows(sorted.filter(({ source }) => isTorviWallet(source))),
    ...withTitle('title', 'created_or_imported', sorted.filter(isImported)),
  ];
  return isModal ? rows.filter((row) => !isOffer(row)) : rows;
}
