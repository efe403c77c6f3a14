/*
 * Derives the lookup tables for the colours and badges of chains and networks. Two hand-kept
 * sources feed them: chainColors by chain type, and evmLooks by groups of chain ids that share a
 * look. The groups are flattened into one entry per chain id, which then yields the tables under
 * names like "ETHEREUM_56" and the one under CAIP-2 ids. The tables are computed once, when the
 * module loads.
 */
import type { ByChain, ByNetwork } from '@/store/remoteConfig/types';
import { iconUrl } from '@/store/remoteConfig/website';

/** The colours of networks that the user added, with and without a known chain type. */
export const CUSTOM_THEME_COLOR = '#4A6A8A';
export const UNKNOWN_CHAIN_THEME_COLOR = '#6B7785';

const constructNetworkKey = (chainName: string, chainId: number | string) => `${chainName}_${chainId}`;
/** The names under which colours and badges of single networks stand, as in "ETHEREUM_56". */
export const constructColorKey = constructNetworkKey;
export const constructBadgeKey = constructNetworkKey;

/**
 * With satisfies the names are checked as chain types while the object keeps its exact keys, so
 * reading a missing one fails to compile.
 */
export const chainColors = {
  ETHEREUM: '#0790C4',
  BITCOIN: '#FF9E00',
  LITECOIN: '#345D9D',
  BITCOINCASH: '#29B550',
  EOS: '#3A3457',
  COSMOS: '#191B31',
  TRON: '#DD2E3B',
  KUSAMA: '#1E1E1E',
  POLKADOT: '#E2318F',
  NERVOS: '#1C1C1C',
  FILECOIN: '#0090FF',
  TEZOS: '#2C7DF7',
  ZKSYNC: '#4F5395',
} satisfies ByChain;

/**
 * The NERVOS entry must follow the spread, or the derived nervos-badge.png would replace it.
 */
export const chainBadges: ByChain = {
  ...Object.fromEntries(
    Object.keys(chainColors).map((name) => [name, iconUrl(`${name.toLowerCase()}-badge.png`)]),
  ),
  NERVOS: iconUrl('nervos-badge-new.png'),
};

interface Look {
  chainIds: number[];
  color: string;
  /** Without one the badge of the chain serves. */
  badge?: string;
}

/**
 * A chain id belongs in one group only: of two entries with the same key, Object.fromEntries keeps
 * the later.
 */
const evmLooks: Look[] = [
  { chainIds: [1, 3, 4, 5, 42], color: '#0790C4' },
  { chainIds: [10, 69, 420], color: '#E55F64', badge: 'ethereum-10-badge.png' },
  { chainIds: [25, 338], color: '#1F3A5E', badge: 'ethereum-25-badge.png' },
  { chainIds: [56, 97], color: '#E8BA41', badge: 'ethereum-56-badge.png' },
  { chainIds: [65, 66], color: '#000000', badge: 'ethereum-66-okxchain-badge.png.png' },
  { chainIds: [100], color: '#62B5B2', badge: 'ethereum-100-badge.png' },
  { chainIds: [128, 256], color: '#51A95C', badge: 'ethereum-128-badge.png' },
  { chainIds: [137, 80001], color: '#9477D8', badge: 'ethereum-137-badge.png' },
  { chainIds: [250, 4002], color: '#3E4FB2', badge: 'ethereum-250-badge.png' },
  { chainIds: [8217], color: '#FF4C00', badge: 'ethereum-8217-klaytn-badge.png' },
  { chainIds: [10000], color: '#74DD54', badge: 'ethereum-10000-badge.png' },
  { chainIds: [42161, 421613], color: '#4C6377', badge: 'ethereum-421611-badge.png' },
  { chainIds: [42170], color: '#EF8220', badge: 'ethereum-42170-badge.png' },
  { chainIds: [42220, 44787], color: '#4BCF8A', badge: 'ethereum-42220-badge.png' },
  { chainIds: [43113, 43114], color: '#FB5758', badge: 'ethereum-43114-badge.png' },
  { chainIds: [1313161554, 1313161555], color: '#8ED360', badge: 'ethereum-1313161554-badge.png' },
  { chainIds: [1666600000, 1666700000], color: '#05B1E6', badge: 'ethereum-1666600000-badge.png' },
];

/**
 * The group [56, 97] becomes two entries with the same colour and badge.
 */
const evmNetworks = evmLooks.flatMap(({ chainIds, ...look }) =>
  chainIds.map((chainId) => ({ chainId, ...look })),
);

export const networkColors: ByNetwork = Object.fromEntries(
  evmNetworks.map(({ chainId, color }) => [constructNetworkKey('ETHEREUM', chainId), color]),
);

/**
 * Ids without a badge of their own, such as 1, get no key at all, rather than one that holds
 * undefined.
 */
export const networkBadges: ByNetwork = Object.fromEntries(
  evmNetworks.flatMap(({ chainId, badge }) =>
    badge ? [[constructNetworkKey('ETHEREUM', chainId), iconUrl(badge)]] : [],
  ),
);

export const caipColors = Object.fromEntries(
  evmNetworks.map(({ chainId, color }) => [`eip155:${chainId}`, color]),
);
