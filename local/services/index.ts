import { chainTypes } from '@/app/base/chainTypes';
import { decodeFromCAIP2 } from '@/chains/networks/caip2';
import { auth } from './auth';
import { bitcoinNode, bitcoinWallets, omniWallets } from './bitcoin';
import { emptyChain, ethereum, filecoin } from './chain';
import { exchangeMarket, market } from './market';
import { portfolio } from './portfolio';
import { rails } from './rails';
import { remoteConfig } from './remoteConfig';
import { security } from './security';
import type { MakeService } from './service';
import { dapps, sites, website } from './sites';
import { translations } from './translations';
import { wallet } from './wallet';

/** The push provider's record of a device: the browser subscribes to no topic. */
const pushTopics: MakeService = () => ({ get: () => ({ rel: { topics: {} } }) });

/** By their place below "/hosts/". Add a method to its service's file, a new service here. */
const services: Record<string, MakeService> = {
  ...Object.fromEntries(Object.keys(chainTypes).map((chainType) => [chainType, emptyChain])),
  BITCOIN: bitcoinWallets('BITCOIN'),
  BITCOINCASH: bitcoinWallets('BITCOINCASH'),
  ETHEREUM: ethereum,
  FILECOIN: filecoin,
  LITECOIN: bitcoinWallets('LITECOIN'),
  OMNI: omniWallets,
  auth,
  dapps,
  feeDapp: website('EOS resources'),
  fragments: website('Fragments'),
  iidInfo: pushTopics,
  kelmar: website('Add a network'),
  market,
  onboard: website('Onboarding'),
  portfolio,
  'quandrel/marketV2': exchangeMarket,
  rails,
  remoteConfig,
  security,
  sites,
  support: website('Help centre'),
  tokenProfile: website('Token profile'),
  torvi: website('Torvi'),
  translations,
  wallet,
};

const noService: MakeService = () => ({});

/** Splits a path below "/hosts/" into the service and the rest. */
export function findService(path: string): { name: string; makeService: MakeService; rest: string } {
  const [, name = ''] = /^((?:quandrel\/)?[^/]*)/.exec(path) ?? [];
  const makeService = Object.hasOwn(services, name) ? services[name] : undefined;
  return { name, makeService: makeService ?? noService, rest: path.slice(name.length) };
}

/** Nodes of the chains that have no real one here, by chain type. */
const nodes: Record<string, MakeService> = {
  BITCOIN: bitcoinNode,
  BITCOINCASH: bitcoinNode,
  LITECOIN: bitcoinNode,
};

/** The node at a path below "/nodes/". */
export const findNode = (path: string): MakeService | undefined =>
  path === 'omni' ? bitcoinNode : nodes[decodeFromCAIP2(path.replace('-', ':'))?.chainType ?? ''];
