import {
  isBCHAddress,
  isBTCAddress,
  isCosmosAddress,
  isEosAccountName,
  isETHAddress,
  isFilecoinAddress,
  isKusamaAddress,
  isLTCAddress,
  isNervosAddress,
  isPolkadotAddress,
  isTezosAddress,
  isTronAddress,
} from '@/base/addresses/addresses';
import { isValidPrivatekey } from '@/base/addresses/bitcoinFormat';
import { type ChainType, chainTypes, findByChain, type WalletChainType } from '@/base/chainTypes';
import {
  ADDRESS_ATOM,
  ADDRESS_ATOM_TESTNET,
  ADDRESS_BCH,
  ADDRESS_BTC,
  ADDRESS_CKB,
  ADDRESS_EOS,
  ADDRESS_ETH,
  ADDRESS_FILECOIN,
  ADDRESS_KUSAMA,
  ADDRESS_LTC,
  ADDRESS_POLKADOT,
  ADDRESS_TEZOS,
  ADDRESS_TRON,
  ETHEREUM_DEFAULT_GAS_LIMIT,
} from '@/base/constants';
import { isBtcPrivateKey, isEthPrivateKey, isTezosPrivateKey, isValidFuzzyWIF } from '@/base/privateKeys';

export type NativeToken = {
  chainType: ChainType;
  address: string;
  symbol: string;
  decimal: number;
  name: string;
  unit: string;
  logo: string;
  mode: 'system';
  visible: 'OPEN';
  isMain?: true;
  defaultGas?: number;
};

export type ImportMode = 'MNEMONIC' | 'PRIVATE' | 'KEYSTORE' | 'WATCHING';
export type ExportKind = 'MNEMONIC' | 'PRIVATE' | 'WIF' | 'KEYSTORE';

/** What the app has to know of a chain type before any code of the chain's own runs. */
interface Chain {
  name: string;
  /** Its symbol is also the default name of a new wallet. */
  coin: NativeToken;
  /** The icon of its wallets. */
  icon: string;
  isAddress: (address: unknown) => boolean;
  /** Chains without this rule import no private keys as text. */
  isPrivateKey?: (text: unknown, chainId?: number | string | null) => boolean;
  /** After how many blocks on top of its own a transaction is final. */
  confirmations: number;
  /** How long, in milliseconds, a transaction may wait for a block, where that isn't the usual time. */
  timeLimit?: number;
  importModes: ImportMode[];
  /** What may leave a wallet, by the kind of secret that it came from. */
  exportKinds: { [Origin in ExportKind]?: ExportKind[] };
  /** The address type of a new wallet, where there are several. */
  segWit?: 'P2WPKH' | 'NONE';
}

const MINUTE = 60 * 1000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const coin = (
  chainType: ChainType,
  symbol: string,
  address: string,
  decimal: number,
  icon: string,
  more: Partial<NativeToken> = { isMain: true },
): NativeToken => ({
  chainType,
  name: symbol,
  symbol,
  address,
  unit: symbol.toLowerCase(),
  decimal,
  logo: `icon.${icon}`,
  mode: 'system',
  visible: 'OPEN',
  ...more,
});

const bitcoinForkKinds: Chain['exportKinds'] = {
  MNEMONIC: ['MNEMONIC', 'PRIVATE'],
  PRIVATE: ['PRIVATE'],
  WIF: ['WIF'],
};

const isForkPrivateKey: Chain['isPrivateKey'] = (text, chainId) =>
  isBtcPrivateKey(text, chainId) || isEthPrivateKey(text);

/** Every chain type that a wallet can have, in the order of menus and lists. */
export const chains: Record<WalletChainType, Chain> = {
  ETHEREUM: {
    name: 'Ethereum',
    coin: coin('ETHEREUM', 'ETH', ADDRESS_ETH, 18, 'ethLogo', {
      isMain: true,
      unit: 'ether',
      defaultGas: ETHEREUM_DEFAULT_GAS_LIMIT,
    }),
    icon: 'walletEthereum',
    isAddress: isETHAddress,
    isPrivateKey: isEthPrivateKey,
    confirmations: 12,
    importModes: ['MNEMONIC', 'PRIVATE', 'KEYSTORE', 'WATCHING'],
    exportKinds: {
      MNEMONIC: ['PRIVATE', 'MNEMONIC', 'KEYSTORE'],
      PRIVATE: ['PRIVATE', 'KEYSTORE'],
      KEYSTORE: ['PRIVATE', 'KEYSTORE'],
    },
  },
  BITCOIN: {
    name: 'Bitcoin',
    coin: coin('BITCOIN', 'BTC', ADDRESS_BTC, 8, 'btcLogo'),
    icon: 'walletBitcoin',
    isAddress: isBTCAddress,
    isPrivateKey: isBtcPrivateKey,
    confirmations: 6,
    timeLimit: 14 * DAY,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: { MNEMONIC: ['MNEMONIC'], WIF: ['WIF'] },
    segWit: 'P2WPKH',
  },
  COSMOS: {
    name: 'Cosmos',
    coin: coin('COSMOS', 'ATOM', ADDRESS_ATOM, 6, 'cosmosLogo'),
    icon: 'walletCosmos',
    isAddress: isCosmosAddress,
    isPrivateKey: isValidFuzzyWIF,
    confirmations: 1,
    timeLimit: 10 * MINUTE,
    importModes: ['MNEMONIC'],
    exportKinds: { MNEMONIC: ['MNEMONIC'] },
  },
  EOS: {
    name: 'Enterprise Operation System',
    coin: coin('EOS', 'EOS', ADDRESS_EOS, 0, 'eosLogo'),
    icon: 'walletEOS',
    isAddress: isEosAccountName,
    isPrivateKey: isValidPrivatekey,
    confirmations: 314,
    timeLimit: 2 * HOUR,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: { MNEMONIC: ['MNEMONIC', 'WIF'], WIF: ['WIF'] },
  },
  TRON: {
    name: 'TRON',
    coin: coin('TRON', 'TRX', ADDRESS_TRON, 6, 'tronLogo'),
    icon: 'walletTron',
    isAddress: isTronAddress,
    isPrivateKey: isEthPrivateKey,
    confirmations: 1,
    timeLimit: 10 * MINUTE,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: bitcoinForkKinds,
  },
  NERVOS: {
    name: 'Nervos',
    coin: coin('NERVOS', 'CKB', ADDRESS_CKB, 8, 'ckbLogo', {}),
    icon: 'walletNervos',
    isAddress: isNervosAddress,
    confirmations: 24,
    importModes: ['MNEMONIC'],
    exportKinds: { MNEMONIC: ['MNEMONIC'], PRIVATE: ['PRIVATE'] },
  },
  BITCOINCASH: {
    name: 'Bitcoin Cash',
    coin: coin('BITCOINCASH', 'BCH', ADDRESS_BCH, 8, 'bchLogo'),
    icon: 'walletBch',
    isAddress: isBCHAddress,
    isPrivateKey: isForkPrivateKey,
    confirmations: 6,
    timeLimit: 14 * DAY,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: bitcoinForkKinds,
    segWit: 'NONE',
  },
  LITECOIN: {
    name: 'Litecoin',
    coin: coin('LITECOIN', 'LTC', ADDRESS_LTC, 8, 'ltcLogo'),
    icon: 'walletLtc',
    isAddress: isLTCAddress,
    isPrivateKey: isForkPrivateKey,
    confirmations: 6,
    timeLimit: 14 * DAY,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: bitcoinForkKinds,
    segWit: 'NONE',
  },
  KUSAMA: {
    name: 'Kusama',
    coin: coin('KUSAMA', 'KSM', ADDRESS_KUSAMA, 12, 'kusamaLogo', {}),
    icon: 'walletKusama',
    isAddress: isKusamaAddress,
    confirmations: 50,
    importModes: ['MNEMONIC', 'KEYSTORE'],
    exportKinds: { MNEMONIC: ['MNEMONIC'], KEYSTORE: ['KEYSTORE'] },
  },
  POLKADOT: {
    name: 'Polkadot',
    coin: coin('POLKADOT', 'DOT', ADDRESS_POLKADOT, 10, 'polkadotLogo', {}),
    icon: 'walletPolkadot',
    isAddress: isPolkadotAddress,
    confirmations: 50,
    importModes: ['MNEMONIC', 'KEYSTORE'],
    exportKinds: { MNEMONIC: ['MNEMONIC'], KEYSTORE: ['KEYSTORE'] },
  },
  FILECOIN: {
    name: 'Filecoin',
    coin: coin('FILECOIN', 'FIL', ADDRESS_FILECOIN, 18, 'filecoinLogo', {}),
    icon: 'walletFilecoin',
    isAddress: isFilecoinAddress,
    isPrivateKey: isValidFuzzyWIF,
    confirmations: 20,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: { MNEMONIC: ['MNEMONIC', 'PRIVATE'], PRIVATE: ['PRIVATE'] },
  },
  TEZOS: {
    name: 'Tezos',
    coin: coin('TEZOS', 'XTZ', ADDRESS_TEZOS, 6, 'tezosLogo'),
    icon: 'walletTezos',
    isAddress: isTezosAddress,
    isPrivateKey: isTezosPrivateKey,
    confirmations: 1,
    importModes: ['MNEMONIC', 'PRIVATE'],
    exportKinds: { MNEMONIC: ['MNEMONIC', 'PRIVATE'], PRIVATE: ['PRIVATE'] },
  },
};

/** One field of every chain's description, by chain type. */
export const byChain = <Field extends keyof Chain>(field: Field) =>
  Object.fromEntries(Object.entries(chains).map(([chainType, chain]) => [chainType, chain[field]])) as Record<
    WalletChainType,
    Chain[Field]
  >;

/** The native token of each chain type. */
export const DEFAULT_TOKEN_LIST = byChain('coin');

/** The whole token list of a wallet on the Cosmos testnet. */
export const ATOM_TESTNET = coin('COSMOS', 'muon', ADDRESS_ATOM_TESTNET, 6, 'cosmosLogo', {});

export const getChainNameByChainType = (chainType: unknown): string =>
  findByChain(chains, chainType)?.coin.name ?? '';

/** Follows the rule of the chain type, or any rule where the chain type has none. */
export function isAddress(address: unknown, chainType?: unknown): boolean {
  const chain = findByChain(chains, chainType);
  return chain ? chain.isAddress(address) : Object.values(chains).some((any) => any.isAddress(address));
}

export const getChainTypeByAddress = (address: unknown): ChainType | undefined =>
  Object.values(chainTypes).find((chainType) => findByChain(chains, chainType)?.isAddress(address));

/** Whether the text is a private key as the chain type imports it. */
export const isPrivateKey = (text: unknown, chainType: ChainType, chainId?: number | string | null) =>
  findByChain(chains, chainType)?.isPrivateKey?.(text, chainId) ?? false;
