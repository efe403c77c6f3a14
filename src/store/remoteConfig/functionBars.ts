import type { FunctionBarItem, NetworkConfig } from '@/store/remoteConfig/types';

const send: FunctionBarItem = {
  text: 'function_bar_transfer',
  icon: 'icon.functionSend',
  modal: 'TokenSelectorWithoutContext',
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the wallet home fills it in
  isOffline: '${isOffline}',
};
const receive: FunctionBarItem = {
  text: 'function_bar_receive',
  icon: 'icon.receive',
  url: 'velmorav2://navigate/WalletReceiveWrapper',
};
const history: FunctionBarItem = {
  text: 'function_bar_history',
  icon: 'icon.order',
  url: 'velmorav2://navigate/AccountHistory',
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the wallet home fills it in
  badge: '${pendingTxCount}',
};
const exchange: FunctionBarItem = {
  text: 'function_bar_exchange',
  icon: 'icon.functionExchange',
  url: 'velmorav2://navigate/Market',
};
const staking: FunctionBarItem = {
  text: 'function_bar_staking',
  icon: 'icon.stageETH2Logo',
  url: 'velmorav2://navigate/Ethereum2StakingOverview',
};

/** The shortcuts of the wallet home by network. */
export const functionBars: NetworkConfig<FunctionBarItem[]> = {
  'eip155:1': [send, receive, history, exchange, staking],
  'eip155:5': [send, receive, history, staking],
  '*': [send, receive],
};
