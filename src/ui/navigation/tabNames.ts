/** The roots of the app: going back from them asks before leaving. */
export const TAB_NAMES = {
  MarketTab: 'MarketTab',
  AssetsTab: 'AssetsTab',
  DiscoveryTab: 'DiscoveryTab',
  ProfileTab: 'ProfileTab',
  IdentityLanding: 'IdentityLanding',
} as const;
