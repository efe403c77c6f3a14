import type { ChainType } from '@/base/chainTypes';
import {
  chainBadgeState,
  chainThemeState,
  networkBadgeState,
  networkThemeState,
} from '@/store/localData/configStates';
import type { NetworkRecord } from '@/store/models/types';
import {
  CUSTOM_THEME_COLOR,
  constructBadgeKey,
  constructColorKey,
  UNKNOWN_CHAIN_THEME_COLOR,
} from '@/store/remoteConfig/looks';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { color } from '@/ui/style';

type ChainName = ChainType | 'ZKSYNC';

/** The colour of a network's cards. */
export const selectThemeByNetwork = newSelector(
  (state: RootState) => chainThemeState.get(state),
  (state: RootState) => networkThemeState.get(state),
  (_state: RootState, network: Partial<NetworkRecord>) => network,
  (_state: RootState, _network: Partial<NetworkRecord>, isZkSync = false) => isZkSync,
  (chainThemes, networkThemes, { chainType, chainId, isSystem }, isZkSync): string => {
    const defaultColor = chainType ? CUSTOM_THEME_COLOR : UNKNOWN_CHAIN_THEME_COLOR;
    const chainName: ChainName | undefined = isZkSync ? 'ZKSYNC' : chainType;
    if (!chainName) return defaultColor;
    const chainColor = isSystem ? chainThemes[chainName] : defaultColor;
    const builtIn = (color.theme as Partial<Record<ChainName, string>>)[chainName];
    return (
      networkThemes[constructColorKey(chainName, chainId ?? -1)] || chainColor || builtIn || defaultColor
    );
  },
);

/** The address of the badge of a network, or else of its chain. */
export const selectBadgeByChainType = newSelector(
  (state: RootState) => chainBadgeState.get(state),
  (state: RootState) => networkBadgeState.get(state),
  (_state: RootState, chainType: ChainName) => chainType,
  (_state: RootState, _chainType: ChainName, chainId?: number | string) => chainId,
  (chainBadges, networkBadges, chainType, chainId): string | undefined =>
    networkBadges[constructBadgeKey(chainType, chainId ?? '')] || chainBadges[chainType],
);
