import { chainTypes } from '@/base/chainTypes';
import { networks } from '@/store/networks/builtIn';
import { auth } from './auth';
import { bitcoinWallets, omniWallets } from './bitcoin';
import { bitcoinNode } from './bitcoinNode';
import { emptyChain, ethereum } from './chain';
import { cosmosNode, cosmosWallets } from './cosmos';
import { eosNode, eosWallets } from './eos';
import { exchangeDesk, exchangeOffice, exchangePublisher, otc, referralPool, txPower } from './exchange';
import { exchangePrices } from './exchangePrices';
import { filecoinNode, filecoinWallets } from './filecoin';
import { fragments } from './fragments';
import { helpDesk } from './helpDesk';
import { ipfs } from './ipfs';
import { exchangeMarket, market } from './market';
import { nervosNode, nervosWallets } from './nervos';
import { portfolio } from './portfolio';
import { rails } from './rails';
import { remoteConfig } from './remoteConfig';
import { security } from './security';
import type { MakeService } from './service';
import { dapps, sites, website } from './sites';
import { staking } from './staking';
import { substrateAssembly, substrateNode, substrateWallets } from './substrate';
import { support } from './support';
import { tezosNode, tezosWallets } from './tezos';
import { translations } from './translations';
import { tronNode, tronWallets } from './tron';
import { wallet } from './wallet';
import { zksync } from './zksync';

/** The push provider's record of a device: the browser subscribes to no topic. */
const pushTopics: MakeService = () => ({ get: () => ({ rel: { topics: {} } }) });

/** By their place below "/hosts/". Add a method to its service's file, a new service here. */
const services: Record<string, MakeService> = {
  ...Object.fromEntries(Object.keys(chainTypes).map((chainType) => [chainType, emptyChain])),
  BITCOIN: bitcoinWallets('BITCOIN'),
  BITCOINCASH: bitcoinWallets('BITCOINCASH'),
  COSMOS: cosmosWallets,
  EOS: eosWallets,
  ETHEREUM: ethereum,
  ETHEREUM2: staking,
  FILECOIN: filecoinWallets,
  KUSAMA: substrateWallets('KUSAMA'),
  LITECOIN: bitcoinWallets('LITECOIN'),
  NERVOS: nervosWallets,
  OMNI: omniWallets,
  POLKADOT: substrateWallets('POLKADOT'),
  TEZOS: tezosWallets,
  TRON: tronWallets,
  auth,
  beaconExplorer: website('Beacon explorer'),
  dapps,
  feeDapp: website('EOS resources'),
  fragments,
  helpDesk,
  iidInfo: pushTopics,
  infStones: website('InfStones'),
  ipfs,
  kelmar: website('Add a network'),
  market,
  onboard: website('Onboarding'),
  portfolio,
  'quandrel/exchange': exchangeOffice,
  'quandrel/market': exchangePrices,
  'quandrel/marketV2': exchangeMarket,
  'quandrel/otc': otc,
  'quandrel/publisher': exchangePublisher,
  'quandrel/referralPool': referralPool,
  'quandrel/restful': exchangeDesk,
  'quandrel/txPower': txPower,
  rails,
  remoteConfig,
  security,
  sites,
  substrateAssembly,
  support,
  tokenProfile: website('Token profile'),
  torvi: website('Torvi'),
  translations,
  wallet,
  zksync: zksync('mainnet'),
  zksyncGoerli: zksync('goerli'),
};

const noService: MakeService = () => ({});

/** Where the app looks for the exchange's services until its configuration has come: a release, and a build for developers. */
const EXCHANGE_API = /^(quandrel\/restful|rails)\//;
const exchangeApi: Record<string, string> = {
  'v5/exchange': 'quandrel/restful',
  'v1/otc': 'quandrel/otc',
  'v1/market': 'quandrel/marketV2',
  'v1/referral/txpower': 'quandrel/txPower',
  'v1/referral/pool/shares': 'quandrel/referralPool',
};

/** Splits a path below "/hosts/" into the service and the rest. */
export function findService(asked: string): { name: string; makeService: MakeService; rest: string } {
  const place = asked.replace(EXCHANGE_API, '');
  const early =
    place === asked ? undefined : Object.keys(exchangeApi).find((start) => place.startsWith(start));
  const path = early ? `${exchangeApi[early]}${place.slice(early.length)}` : asked;
  const [, name = ''] = /^((?:quandrel\/)?[^/]*)/.exec(path) ?? [];
  const makeService = Object.hasOwn(services, name) ? services[name] : undefined;
  return { name, makeService: makeService ?? noService, rest: path.slice(name.length) };
}

/** Nodes of the chains that have no real one here, by chain type. */
const nodes: Record<string, MakeService> = {
  BITCOIN: bitcoinNode('BITCOIN'),
  BITCOINCASH: bitcoinNode('BITCOINCASH'),
  COSMOS: cosmosNode,
  EOS: eosNode,
  FILECOIN: filecoinNode,
  KUSAMA: substrateNode('KUSAMA'),
  LITECOIN: bitcoinNode('LITECOIN'),
  NERVOS: nervosNode,
  POLKADOT: substrateNode('POLKADOT'),
  TEZOS: tezosNode,
  TRON: tronNode,
};

/** The node at a path below "/nodes/". */
export function findNode(path: string): MakeService | undefined {
  const network = networks.find(({ caip2 }) => caip2 === path.replace('-', ':'));
  return path === 'omni' ? nodes.BITCOIN : nodes[network?.chainType ?? ''];
}
