import { type ChainType, isEthereum } from '@/base/chainTypes';
import { printInfo } from '@/base/text';

export type ChainId = number | string;
export type NetworkKind = 'mainnet' | 'testnet';

export const ETHEREUM_MAINNET = 'eip155:1';
export const ETHEREUM_GOERLI = 'eip155:5';
export const MAINNET_CHAIN_ID = 1;
export const GOERLI_CHAIN_ID = 5;

/** The longest network name that the app keeps. */
export const MAX_LENGTH_CHAIN_NAME = 40;

/** The keys of an EIP-3085 request. */
export const ETHEREUM_CHAIN_KEYS = [
  'chainId',
  'chainName',
  'nativeCurrency',
  'rpcUrls',
  'blockExplorerUrls',
  'iconUrls',
];

/** Networks outside of EIP-155; of two with the same chain, the first gives the chain's id. */
const caip2Table: [caip2: string, chainId: ChainId, chainType: ChainType][] = [
  ['tezos:NetXdQprcVkpaWU', 'Tezos', 'TEZOS'],
  ['fil:f', 'Filecoin', 'FILECOIN'],
  ['fil:t', 'Filecoin', 'FILECOIN'],
  ['polkadot:91b171bb158e2d3848fa23a9f1c25182', 'Polkadot', 'POLKADOT'],
  ['polkadot:b0a8d493285c2df73290dfb7e61f870f', 'Kusama', 'KUSAMA'],
  ['bip122:12a765e31ffd4059bada1e25190f6e98', 2, 'LITECOIN'],
  ['bip122:4966625a4b2851d9fdee139e56211a0d', 1, 'LITECOIN'],
  ['bip122:000000000019d6689c085ae165831e93', 0, 'BITCOIN'],
  ['bip122:000000000933ea01ad0ee984209779ba', 1, 'BITCOIN'],
  [
    'eosio:aca376f206b8fc25a6ed44dbdc66547c',
    'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906',
    'EOS',
  ],
  ['cosmos:cosmoshub-4', 'cosmoshub-4', 'COSMOS'],
  ['cosmos:theta-testnet-001', 'theta-testnet-001', 'COSMOS'],
  ['ckb:92b197aa1fba0f63633922c61c92375c', 'ckb', 'NERVOS'],
  ['bch:000000000019d6689c085ae165831e93', 145, 'BITCOINCASH'],
  ['bch:000000000933ea01ad0ee984209779ba', 1, 'BITCOINCASH'],
  ['tip174:00000000000000001ebf88508a03865c', 195, 'TRON'],
  ['tip174:0000000000000000de1aa88295e1fcf9', 1, 'TRON'],
];

/** The namespace and the reference of a CAIP-2 id. */
export function parseCAIP2(caip2: string): [namespace: string, reference: string] {
  const [namespace = '', reference = ''] = caip2.split(':');
  return [namespace, reference];
}

/** Null without an id; an id that the app doesn't know has no chain type, and its reference as chain id. */
export function decodeFromCAIP2(
  caip2: string | null | undefined,
): { chainType?: ChainType; chainId: ChainId } | null {
  if (!caip2) return null;
  const [namespace, reference] = parseCAIP2(caip2);
  if (namespace === 'eip155') return { chainType: 'ETHEREUM', chainId: parseChainIdToNum(reference) };
  const row = caip2Table.find(([known]) => known === caip2);
  if (row) return { chainType: row[2], chainId: row[1] };
  printInfo('unknown caip2', caip2);
  return { chainId: reference };
}

export const genEthereumCaip2FromChainId = (chainId: ChainId) => `eip155:${chainId}`;

export function parseCaip2FromVelmora({
  chainId,
  chainType,
}: {
  chainId?: ChainId | null;
  chainType: ChainType | (string & {});
}): string | null {
  if (isEthereum(chainType)) return genEthereumCaip2FromChainId(chainId ?? '');
  const row = caip2Table.find(([, id, type]) => type === chainType && String(id) === String(chainId));
  return row?.[0] ?? null;
}

/** The CAIP-10 id of an address on one network. */
export const genAccountId = (caip2: string, address: string) => `${caip2}:${address}`;

export const getDefaultEip155 = (kind: NetworkKind | (string & {})) =>
  kind === 'mainnet' ? ETHEREUM_MAINNET : ETHEREUM_GOERLI;

export const getNetworkTypeByEnv = (env?: string | null): NetworkKind =>
  env === 'DEVELOPMENT' ? 'testnet' : 'mainnet';

/** The network kind as the key store names it. */
export const getNetworkTypeForWallet = (env?: string | null) =>
  getNetworkTypeByEnv(env).toUpperCase() as Uppercase<NetworkKind>;

/** The number behind a chain id in decimal or "0x" form; not a number for any other text. */
export const parseChainIdToNum = (chainId: ChainId | null | undefined): number =>
  /^(\d+|0x[0-9a-f]+)$/i.test(String(chainId)) ? Number(chainId) : Number.NaN;

export const parseChainIdToHex = (chainId: ChainId) => `0x${parseChainIdToNum(chainId).toString(16)}`;

export const isEqualChainId = (one: ChainId | null | undefined, other: ChainId | null | undefined) =>
  parseChainIdToNum(one) === parseChainIdToNum(other);

export const isSafeChainId = (chainId: number) => Number.isSafeInteger(chainId) && chainId > 0;

export const isPrefixedFormattedHexString = (value: unknown): value is string =>
  typeof value === 'string' && /^0x[1-9a-f][0-9a-f]*$/i.test(value);

const isOneOf =
  <Item>(...items: Item[]) =>
  (item: Item | null | undefined) =>
    items.includes(item as Item);

type Caip2Predicate = (caip2: string | null | undefined) => boolean;

export const isEthereumMainnet: Caip2Predicate = isOneOf(ETHEREUM_MAINNET);
export const isEthereumMainnetOrEthereumGoerli: Caip2Predicate = isOneOf(ETHEREUM_MAINNET, ETHEREUM_GOERLI);
export const isArbitrumMainnet: Caip2Predicate = isOneOf('eip155:42161');
export const isArbitrum: Caip2Predicate = isOneOf('eip155:42161', 'eip155:42170', 'eip155:421613');
export const isOptimism: Caip2Predicate = isOneOf('eip155:10', 'eip155:420');

/** The wallet server keeps the history and the pending transactions of these networks' accounts. */
export const isEthereumTransactionNeedUpgrade = isEthereumMainnetOrEthereumGoerli;

const GODWOKEN_CHAIN_IDS = [71394, 71401, 71402];
export const isGodwokenChainId = (chainId: ChainId | null | undefined) =>
  GODWOKEN_CHAIN_IDS.includes(parseChainIdToNum(chainId));
