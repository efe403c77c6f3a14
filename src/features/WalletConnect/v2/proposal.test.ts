import { expect, it, test, vi } from 'vitest';
import { startNetworkStore } from '@/chains/networks/testStore';
import type { NetworkRecord } from '@/store/models/types';
import {
  approveNamespaces,
  getProposedNamespaces,
  listNetworks,
  type NetworkRow,
  type ProposalEvent,
} from './proposal';

vi.mock('./requests', () => ({ SERVED_METHODS: ['personal_sign', 'eth_sendTransaction'] }));

const networks = [
  { caip2: 'eip155:1', chainName: 'Ethereum' },
  { caip2: 'eip155:56', chainName: 'BNB' },
];
startNetworkStore({ networks: networks as NetworkRecord[] });

type Namespaces = ProposalEvent['params']['requiredNamespaces'];

const needs = (...chains: string[]) => ({ chains, methods: ['eth_sign'], events: ['chainChanged'] });
const propose = (requiredNamespaces: Namespaces, optionalNamespaces: Namespaces = {}) =>
  getProposedNamespaces({
    id: 1,
    params: {
      pairingTopic: 'link',
      proposer: { metadata: { name: '', url: '', icons: [] } },
      ...{ requiredNamespaces, optionalNamespaces, relays: [] },
    },
  });

test.each<[string, Namespaces, Namespaces, NetworkRow[]]>([
  [
    'what is required counts, whatever the app lacks',
    { eip155: needs('eip155:1', 'eip155:99'), cosmos: needs('cosmos:cosmoshub-4') },
    { eip155: needs('eip155:56') },
    [
      { name: 'Ethereum', valid: 'valid' },
      { name: 'eip155:99', valid: 'notAdd' },
      { name: 'cosmos:cosmoshub-4', valid: 'notSupport' },
    ],
  ],
  [
    'of what is optional the app offers its own networks',
    {},
    { eip155: needs('eip155:99', 'eip155:56'), cosmos: needs('cosmos:cosmoshub-4') },
    [{ name: 'BNB', valid: 'valid' }],
  ],
  [
    'without one of them the user has to add it',
    {},
    { eip155: needs('eip155:99') },
    [{ name: 'eip155:99', valid: 'notAdd' }],
  ],
  [
    'a chain can be a namespace',
    { 'eip155:1': { methods: [], events: [] } },
    {},
    [{ name: 'Ethereum', valid: 'valid' }],
  ],
])('%s', (_, required, optional, rows) => {
  expect(listNetworks(propose(required, optional))).toEqual(rows);
});

it('adds what older clients call optional to the little that they require', () => {
  const required = { ...needs('eip155:1'), methods: ['personal_sign'] };
  const methods = ['eth_sendTransaction', 'wallet_scanQRCode'];
  const optional = { ...needs('eip155:99', 'eip155:1', 'eip155:56'), methods, events: ['message'] };
  expect(propose({ eip155: required }, { eip155: optional, cosmos: needs('cosmos:cosmoshub-4') })).toEqual({
    eip155: {
      chains: ['eip155:1', 'eip155:56'],
      methods: ['personal_sign', 'eth_sendTransaction'],
      events: ['chainChanged'],
    },
  });
});

it('approves the address on each chain, and only methods that the app answers', () => {
  const methods = ['eth_sendTransaction', 'wallet_scanQRCode', 'personal_sign'];
  const namespaces = propose({}, { eip155: { ...needs('eip155:1', 'eip155:56'), methods } });
  expect(approveNamespaces(namespaces, '0xA')).toEqual({
    eip155: {
      accounts: ['eip155:1:0xA', 'eip155:56:0xA'],
      methods: ['personal_sign', 'eth_sendTransaction'],
      events: ['chainChanged'],
    },
  });
});
