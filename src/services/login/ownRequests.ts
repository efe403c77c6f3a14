/**
 * What the app asks the backend for by itself, by JSON-RPC method or by the end of the path. Nothing that a payment
 * needs is among it: its fees and coins have another source, or ask for the login.
 */
const OWN_REQUESTS = [
  // Lists
  'wallet.getAccountTokenList',
  'wallet.getTokenListByAddress',
  'wallet.getTokenProfile',
  'wallet.getTokens',
  'wallet.getNftContractList',
  'wallet.getBalance',
  'wallet.getPulledBlockNumber',
  '/config/networks',
  '/defi/protocols',
  '/defi/tokens',
  '/wallet/feature_toggles',
  'configuration.getGlobal',
  'dapp.getBannerList',
  'dapp.getConfig',
  'dapp.getFeedItemList',
  'dapp.getHottestDappSearch',
  'dapp.getList',
  'dapp.getNewsByTopics',
  'dapp.reportFeedItem',
  'domain.getList',
  // Prices
  'assets.getAssetsList',
  'market.getList',
  'market.getPairList',
  'market.getPriceByTimeRange',
  'market.getPrices',
  'market.getTickerList',
  'wallet.getDailyStatsByToken',
  'wallet.getFeeGears',
  // Histories
  'wallet.getAccountTx',
  'wallet.getDelegateTxByHash',
  'wallet.getDelegateTxsListByAddress',
  'wallet.getFilterConfig',
  'wallet.getMsgByHash',
  'wallet.getMsgListByAddress',
  'wallet.getTxByHash',
  'wallet.getTxListByAccount',
  'wallet.getTxListByAddress',
  'wallet.getTxListByToken',
  // Notices, and warnings of addresses
  'device.sync',
  'notification.getList',
  'version.getLatest',
  'wallet.getInfo',
  'whitelist.checkAddress',
  // Reports of sent payments
  'wallet.createTx',
  'wallet.submitTx',
];

export const isOwnRequest = (method: string): boolean => OWN_REQUESTS.some((name) => method.endsWith(name));
