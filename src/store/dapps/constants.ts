/** The Ethereum provider's methods that need more than the node. */
export const MESSAGE_TYPE = {
  ADD_ETHEREUM_CHAIN: 'wallet_addEthereumChain',
  SWITCH_ETHEREUM_CHAIN: 'wallet_switchEthereumChain',
  ETH_DECRYPT: 'eth_decrypt',
  ETH_GET_ENCRYPTION_PUBLIC_KEY: 'eth_getEncryptionPublicKey',
  ETH_SIGN: 'eth_sign',
  ETH_SIGN_TYPED_DATA: 'eth_signTypedData',
  PERSONAL_SIGN: 'personal_sign',
  WATCH_ASSET: 'wallet_watchAsset',
} as const;

/** Where a WalletConnect connection came from: an app link, a scanned code, or the app's own browser. */
export enum DEEPLINKS {
  ORIGIN_DEEPLINK,
  ORIGIN_QR_CODE,
  ORIGIN_VELMORA_DAPP_BROWSER,
}

/** The address schemes that the ways to a DApp know. */
export const PROTOCOLS = {
  HTTP: 'http',
  HTTPS: 'https',
  WC: 'wc',
  ETHEREUM: 'ethereum',
  DAPP: 'dapp',
} as const;
