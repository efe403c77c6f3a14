/*
 * Groups, sorts and compares networks for display and editing, and shortens provider URLs that end
 * in a key. The functions are pure: they return new lists, strings or booleans and leave the
 * networks they are given unchanged. The comparison of whole networks is built from the smaller
 * ones for currency, nodes and explorers.
 */
import { type ChainType, isEthereum } from '@/base/chainTypes';
import type { TextKey } from '@/i18n/translate';
import type { NetworkBlockExplorer, NetworkRecord, NetworkRpcUrlObject } from '@/store/models/types';
import { getRpcUrls } from '@/store/networks/rpcUrls';

type Category = NetworkRecord['category'];

export interface NetworkSection {
  category: Category;
  /** Absent where the chain's networks need no heading. */
  title?: TextKey;
  data: NetworkRecord[];
}

/** The sections of Ethereum's networks in their order. */
export const ETHEREUM_CATEGORIES: { category: Category; title: TextKey }[] = [
  { category: 'Layer1', title: 'layer1_network' },
  { category: 'Layer2', title: 'layer2_network' },
  { category: 'EVM', title: 'evm_network' },
];

export function getNetworkSections({
  networks,
  chainType,
}: {
  networks: NetworkRecord[];
  chainType: ChainType;
}): NetworkSection[] {
  // Ethereum has a fixed order of sections. Elsewhere the categories appear in the order in which
  // the networks first name them, once each, and only 'Layer1' gets a heading.
  const categories: Omit<NetworkSection, 'data'>[] = isEthereum(chainType)
    ? ETHEREUM_CATEGORIES
    : [...new Set(networks.map(({ category }) => category))].map((category) => ({
        category,
        title: category === 'Layer1' ? 'mainnet_network' : undefined,
      }));
  // Sections without networks are dropped. A network whose category is in no section doesn't
  // appear at all, which for Ethereum means any category outside the fixed list.
  return categories
    .map((section) => ({
      ...section,
      data: networks.filter(({ category }) => category === section.category),
    }))
    .filter(({ data }) => data.length > 0);
}

/** The users' own networks come after those of the system. */
export const getSortNetworks = (networks: NetworkRecord[]): NetworkRecord[] => [
  ...networks.filter(({ isSystem }) => isSystem).sort((a, b) => (a.order ?? 0) - (b.order ?? 0)),
  ...networks.filter(({ isSystem }) => !isSystem),
];

/** Hides the key at the end of a provider's URL. */
export const maskInfuraKey = (url: string): string =>
  /^https:\/\/[a-z-]+\.infura\.io\/v3/.exec(url)?.[0] ?? url;

type Nullable<Value> = Value | null | undefined;

/**
 * Two missing currencies are equal, even null and undefined; a missing one never equals a present
 * one.
 */
export const compareNetworkCurrency = (
  one: NetworkRecord['nativeCurrency'],
  other: NetworkRecord['nativeCurrency'],
): boolean =>
  one && other ? one.symbol === other.symbol && one.decimals === other.decimals : !one && !other;

/** In any order. */
const haveSameUrls = (one: string[], other: string[]) =>
  one.length === other.length && one.every((url) => other.includes(url));

/**
 * Stricter about absence than the currency: unless both lists exist they must be identical, so
 * null differs from undefined and from an empty list.
 */
export const compareRPCUrlObjects = (
  one: Nullable<NetworkRpcUrlObject[]>,
  other: Nullable<NetworkRpcUrlObject[]>,
): boolean => (one && other ? haveSameUrls(getRpcUrls(one), getRpcUrls(other)) : one === other);

export const compareBlockExplorers = (
  one: Nullable<NetworkBlockExplorer[]>,
  other: Nullable<NetworkBlockExplorer[]>,
): boolean => {
  // Only the URLs count, so explorers that differ just in name are equal.
  const urlsOf = (explorers: NetworkBlockExplorer[]) => explorers.map(({ url }) => url);
  return one && other ? haveSameUrls(urlsOf(one), urlsOf(other)) : one === other;
};

/** Equal in all that a user can change. */
export const compareNetwork = (one: Partial<NetworkRecord>, other: Partial<NetworkRecord>): boolean =>
  one.chainId === other.chainId &&
  one.chainName === other.chainName &&
  one.selectedRpc === other.selectedRpc &&
  compareNetworkCurrency(one.nativeCurrency, other.nativeCurrency) &&
  compareRPCUrlObjects(one.customRpcUrlObjs, other.customRpcUrlObjs) &&
  compareBlockExplorers(one.blockExplorers, other.blockExplorers);
