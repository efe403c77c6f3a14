/**
 * What the app asks the backend for by itself: JSON-RPC methods, or ends of paths. Nothing that a payment can't do
 * without is among it.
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
  // The exchange's, without the tokens and contracts that a trade needs
  '/events',
  'quandrel.getOrderState',
  'quandrel.getRecommendTokenList',
  // Prices
  'getRateAndPrice',
  'api.getMarketsQuote',
  'assets.getAssetsList',
  'market.getList',
  'market.getPairList',
  'market.getPriceByTimeRange',
  'market.getPrices',
  'market.getTickerList',
  'wallet.getDailyStatsByToken',
  // Ethereum's alone: its node tells them, too.
  '/jsonrpc wallet.getFeeGears',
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

export const isOwnRequest = (request: string): boolean => OWN_REQUESTS.some((name) => request.endsWith(name));
