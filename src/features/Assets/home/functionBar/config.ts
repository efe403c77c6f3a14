import type { TextKey } from '@/i18n/translate';
import { CAIP2Rule, ConfigMatcher, FallbackRule, NamespaceRule } from '@/services/remoteConfig/configMatcher';
import { functionBarState } from '@/store/localData/configStates';
import type { NetworkRecord } from '@/store/models/types';
import type { FunctionBarItem } from '@/store/remoteConfig/types';
import { iconUrl } from '@/store/remoteConfig/website';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';

type Lists = Record<string, FunctionBarItem[]>;

export const FUNCTION_BAR_WILDCARD_KEY = '*';

/** The shortcuts while the version is in a store's review. */
export const INREVIEW_DEFAULT_FUNCTION_BARS: (FunctionBarItem & { text: TextKey })[] = [
  {
    text: 'function_bar_receive_default',
    desc: '',
    url: 'velmorav2://navigate/WalletReceiveWrapper',
    get icon() {
      return iconUrl('receive-function-bar-two-point-tex-version.png');
    },
  },
];

/** The shortcuts configured for a network; nothing when there are none. */
export const selectFunctionBarConfigByNetwork = newSelector(
  (state: RootState) => functionBarState.get(state),
  (_state: RootState, network: Pick<NetworkRecord, 'caip2'>) => network,
  (config, network) =>
    new ConfigMatcher({ isMatchUnique: true }, [CAIP2Rule, NamespaceRule, FallbackRule], { network }).parse(
      config,
    ),
);

/** The list for all chains, followed by that of the given one. */
export function matchFunctionBarKey(chainKey: string, config: Lists): FunctionBarItem[] | undefined {
  const lists = [config[FUNCTION_BAR_WILDCARD_KEY], config[chainKey]].filter((list) => list !== undefined);
  return lists.length > 0 ? lists.flat() : undefined;
}

export const matchFunctionBarKeyBySpecifyChainInfo = (
  chainKey: string,
  config: Lists,
): FunctionBarItem[] | undefined => config[chainKey];
