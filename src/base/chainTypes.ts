/**
 * Defines the names of the chain types and the means to branch on them: a typed table lookup and a
 * set of predicates. The chainTypes object yields the ChainType union, from which WalletChainType
 * and the lookup's table keys follow. Lookup and predicates accept unknown values, so callers
 * needn't check or cast a chain type first.
 */
export const ETHEREUM_CHAINTYPE = 'ETHEREUM';
export const BITCOIN_CHAINTYPE = 'BITCOIN';
export const EOS_CHAINTYPE = 'EOS';
export const COSMOS_CHAINTYPE = 'COSMOS';
export const LITECOIN_CHAINTYPE = 'LITECOIN';
export const TRON_CHAINTYPE = 'TRON';
export const BITCOINCASH_CHAINTYPE = 'BITCOINCASH';
export const NERVOS_CHAINTYPE = 'NERVOS';
export const KUSAMA_CHAINTYPE = 'KUSAMA';
export const POLKADOT_CHAINTYPE = 'POLKADOT';
export const FILECOIN_CHAINTYPE = 'FILECOIN';
export const TEZOS_CHAINTYPE = 'TEZOS';
export const ETHEREUM2_CHAINTYPE = 'ETHEREUM2';

/** Address recognition tries the chain types in this order. */
export const chainTypes = {
  ETHEREUM: ETHEREUM_CHAINTYPE,
  BITCOIN: BITCOIN_CHAINTYPE,
  EOS: EOS_CHAINTYPE,
  COSMOS: COSMOS_CHAINTYPE,
  LITECOIN: LITECOIN_CHAINTYPE,
  TRON: TRON_CHAINTYPE,
  BITCOINCASH: BITCOINCASH_CHAINTYPE,
  NERVOS: NERVOS_CHAINTYPE,
  KUSAMA: KUSAMA_CHAINTYPE,
  POLKADOT: POLKADOT_CHAINTYPE,
  FILECOIN: FILECOIN_CHAINTYPE,
  TEZOS: TEZOS_CHAINTYPE,
  ETHEREUM2: ETHEREUM2_CHAINTYPE,
} as const;

/**
 * Taken from the keys but also used for the values, so each key must equal its constant's text.
 */
export type ChainType = keyof typeof chainTypes;

/** The chain types of wallets: Ethereum 2 has staking keys alone. Tables of code for every chain have these keys. */
export type WalletChainType = Exclude<ChainType, 'ETHEREUM2'>;

/**
 * Makes a table without an entry for some wallet chain a type error, while Table keeps the
 * entries' own types.
 */
type ByChain = Record<WalletChainType, unknown>;

/** The entry of a chain type; nothing for one that no wallet has. */
export function findByChain<Table extends ByChain, Chain extends WalletChainType>(
  table: Table,
  chainType: Chain,
): Table[Chain] | undefined;
/**
 * For a chain type not known until run time; the result may be any entry of the table.
 */
export function findByChain<Table extends ByChain>(
  table: Table,
  chainType: unknown,
): Table[WalletChainType] | undefined;
export function findByChain<Table extends ByChain>(table: Table, chainType: unknown) {
  // Checking own keys keeps inherited names such as "toString" from returning something that is no
  // entry.
  return typeof chainType === 'string' && Object.hasOwn(table, chainType)
    ? table[chainType as WalletChainType]
    : undefined;
}

export const ETHEREUM_MAINNET_CHAINID = 1;
export const ETHEREUM_GOERLI_CHAINID = 5;

/**
 * The comparison is exact, so "ethereum" in small letters doesn't match.
 */
const isType = (expected: ChainType) => (chainType: unknown) => chainType === expected;

export const isEthereum = isType('ETHEREUM');
export const isBitcoin = isType('BITCOIN');
export const isEos = isType('EOS');
export const isCosmos = isType('COSMOS');
export const isLitecoin = isType('LITECOIN');
export const isTron = isType('TRON');
export const isBitcoinCash = isType('BITCOINCASH');
export const isNervos = isType('NERVOS');
export const isKusama = isType('KUSAMA');
export const isPolkadot = isType('POLKADOT');
export const isFilecoin = isType('FILECOIN');
export const isTezos = isType('TEZOS');
export const isEthereum2 = isType('ETHEREUM2');

export const isBitcoinLike = (chainType: unknown) =>
  isBitcoin(chainType) || isLitecoin(chainType) || isBitcoinCash(chainType);
export const isSubstrate = (chainType: unknown) => isKusama(chainType) || isPolkadot(chainType);

/** Chain types whose keys belong to the older key-store bridge. */
export const isOldTcChain = (chainType: unknown) =>
  isBitcoin(chainType) || isEthereum(chainType) || isEos(chainType) || isCosmos(chainType);

/**
 * The same function as isEthereum, so ETHEREUM2 gives false.
 */
export const isOfflineSignSupported = isEthereum;

/**
 * LITECOIN and BITCOINCASH get 4 like the remaining types, so isBitcoinLike can't replace this
 * test without changing their result.
 */
export const getMinPlace = (chainType: unknown) => (isBitcoin(chainType) || isNervos(chainType) ? 8 : 4);
