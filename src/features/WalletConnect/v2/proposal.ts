import { toPeerMeta } from '@/features/WalletConnect/peer';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { SERVED_METHODS } from './requests';

export const NetworkValidity = {
  VALID: 'valid',
  /** The user would have to add it. */
  NOT_ADD: 'notAdd',
  NOT_support: 'notSupport',
} as const;
export type NetworkValidityName = (typeof NetworkValidity)[keyof typeof NetworkValidity];

interface Namespace {
  chains?: string[];
  methods: string[];
  events: string[];
}
type Namespaces = Record<string, Namespace>;

/** What a DApp proposes, as the client hands it on. */
export interface ProposalEvent {
  id: number;
  params: {
    /** Of the link over which it comes. */
    pairingTopic: string;
    proposer: { metadata: { name: string; url: string; icons: string[] } };
    requiredNamespaces?: Namespaces;
    optionalNamespaces?: Namespaces;
    relays: { protocol: string }[];
  };
}

export interface NetworkRow {
  name: string;
  valid: NetworkValidityName;
}

const EVM = 'eip155';

/** A namespace can be that of a single chain, which then stands in its name. */
const listChains = ([name, { chains }]: [string, Namespace]) => chains ?? (name.includes(':') ? [name] : []);

const findChainName = (caip2: string) => selectNetworksByCaip2(caip2)?.chainName;

export function describeNetwork(caip2: string): NetworkRow {
  const chainName = findChainName(caip2);
  if (caip2.split(':')[0] !== EVM) return { name: chainName ?? caip2, valid: NetworkValidity.NOT_support };
  return chainName
    ? { name: chainName, valid: NetworkValidity.VALID }
    : { name: caip2, valid: NetworkValidity.NOT_ADD };
}

const merge = <Item>(...lists: Item[][]): Item[] => [...new Set(lists.flat())];

/** What older clients require decides alone whether they can be connected, and then gets the rest of the offer. */
function addToRequired(required: Namespaces, offer: Required<Namespace>): Namespaces {
  const rows = listNetworks(required);
  const isServed = rows.length > 0 && rows.every(({ valid }) => valid === NetworkValidity.VALID);
  const { chains = [], methods, events } = required[EVM] ?? { methods: [], events: [] };
  const present = Object.entries(required).flatMap(listChains);
  const all = [...chains, ...offer.chains.filter((chain) => !present.includes(chain))];
  if (!isServed || all.length === 0) return required;
  return { ...required, [EVM]: { chains: all, methods: merge(methods, offer.methods), events } };
}

/** What the DApp needs. Today's clients call all of it optional: then what the app can offer of it counts. */
export function getProposedNamespaces({ params }: ProposalEvent): Namespaces {
  const { requiredNamespaces = {}, optionalNamespaces = {} } = params;
  const wished = Object.entries(optionalNamespaces).filter(([name]) => name.split(':')[0] === EVM);
  const chains = merge(...wished.map(listChains));
  const methods = wished.flatMap(([, namespace]) => namespace.methods);
  const offer = {
    chains: chains.filter(findChainName),
    methods: SERVED_METHODS.filter((method) => methods.includes(method)),
    events: merge(...wished.map(([, namespace]) => namespace.events)),
  };
  if (Object.keys(requiredNamespaces).length > 0) return addToRequired(requiredNamespaces, offer);
  if (wished.length === 0) return optionalNamespaces;
  return { [EVM]: { ...offer, chains: offer.chains.length > 0 ? offer.chains : chains } };
}

export const listNetworks = (namespaces: Namespaces): NetworkRow[] =>
  Object.entries(namespaces).flatMap(listChains).map(describeNetwork);

/** What the DApp gets: the address on each chain. */
export const approveNamespaces = (namespaces: Namespaces, address: string) =>
  Object.fromEntries(
    Object.entries(namespaces).map(([name, namespace]) => [
      name,
      {
        accounts: listChains([name, namespace]).map((chain) => `${chain}:${address}`),
        methods: namespace.methods,
        events: namespace.events,
      },
    ]),
  );

export const getPeer = ({ params }: ProposalEvent) => toPeerMeta(params.proposer.metadata);

/** Under this name the DApp of a link puts its proposals. */
export const getProposer = (pairingTopic: string) => `wc:${pairingTopic}`;
