import { keyValueStorage } from '@/platform/keyValueStorage';

/** Names of the entries that modules read and write directly. */
export const KEYS = {
  RECENT_SEARCH_KEY: 'RECENT_SEARCH_KEY',
  FIRST_BANNER_KEY: 'firstBanner',
  TEZOS_USER_COUNTER: 'TEZOS_USER_COUNTER',
  TRANSFER_WARNING_STORAGE_KEY: 'TransferWarningIgnoreKey',
  WEBVIEW_CACHE_CLEAR_NEXT: 'WEBVIEW_CACHE_CLEAR_NEXT',
  EIP1559_ONBOARD_STORAGE_KEY: 'EIP1559_ONBOARD_STORAGE_KEY',
  EIP1559_FEE_RANGE_STORAGE_KEY: 'EIP1559_FEE_RANGE_STORAGE_KEY',
  CKB_PAGE_RE_ENTRY_KEY: 'CKB_PAGE_RE_ENTRY_KEY',
  TOKEN_PROFILE_BUTTON_RE_ENTRY_KEY: 'TOKEN_PROFILE_BUTTON_RE_ENTRY_KEY',
  ONBOARD_ARBITRUM_KEY: 'ONBOARD_ARBITRUM_KEY',
  ONBOARD_OPTIMISM_KEY: 'ONBOARD_OPTIMISM_KEY',
  ONBOARD_ZKSYNC_KEY: 'ONBOARD_ZKSYNC_KEY',
  SEND_ORDER_MODES_TOOLTIP: 'SEND_ORDER_MODES_TOOLTIP',
  SEND_ORDER_MODES_BADGE: 'SEND_ORDER_MODES_BADGE',
  SEND_ORDER_MODE: 'SEND_ORDER_MODE',
  DEVICE_TOKEN: 'DEVICE_TOKEN',
  REFUSED_QUESTIONS: 'REFUSED_QUESTIONS',
  /** Remembers that the introduction of a network was shown. */
  generateOnbardKeyByNetwork: (networkName: string) => `ONBOARD_${networkName.toUpperCase()}_KEY`,
} as const;

export const generateOnbardKeyByNetwork = KEYS.generateOnbardKeyByNetwork;

export const storage = { ...keyValueStorage, KEYS };
