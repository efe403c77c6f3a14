import type { ChainId } from '@/base/caip2';
import { chains } from '@/base/chains';
import { type ChainType, chainTypes } from '@/base/chainTypes';

export const ETHEREUM_DEFAULT_PATH = "m/44'/60'/0'/0/0";
export const ETHEREUM_LEDGER_PATH = "m/44'/60'/0'/0";
export const ETHEREUM_CUSTOM_PATH = "m/44'/60'/1'/0/0";

// Bitcoin wallets derive their addresses themselves, so these paths end at the account.
export const BITCOIN_MAINNET_PATH = "m/44'/0'/0'";
export const BITCOIN_TESTNET_PATH = "m/44'/1'/0'";
export const BITCOIN_SEGWIT_MAINNET_PATH = "m/49'/0'/0'";
export const BITCOIN_SEGWIT_TESTNET_PATH = "m/49'/1'/0'";

export const LITECOIN_MAINNET_PATH = "m/44'/2'/0'/0/0";
export const LITECOIN_TESTNET_PATH = "m/44'/1'/0'/0/0";
export const LITECOIN_SEGWIT_MAINNET_PATH = "m/49'/2'/0'/0/0";
export const LITECOIN_SEGWIT_TESTNET_PATH = "m/49'/1'/0'/0/0";

export const BITCOINCASH_MAINNET_PATH = "m/44'/145'/0'/0/0";
export const BITCOINCASH_TESTNET_PATH = "m/44'/1'/0'/0/0";

export const TRON_DEFAULT_PATH = "m/44'/195'/0'/0/0";
export const HW_EOS_DEFAULT_PATH = "m/44'/194'/0'/0/0";
export const NERVOS_DEFAULT_PATH = "m/44'/309'/0'/0/0";
export const COSMOS_DEFAULT_PATH = "m/44'/118'/0'/0/0";
export const FILECOIN_DEFAULT_PATH = "m/44'/461'/0'/0/0";
export const TEZOS_DEFAULT_PATH = "m/44'/1729'/0'/0'";
export const ETHEREUM2_DEFAULT_PATH = 'm/12381/3600/0/0';

/** SR25519 keys come from the mnemonic itself. */
export const KUSAMA_DEFAULT_PATH = '';
export const POLKADOT_DEFAULT_PATH = '';
export const KUSAMA_ED25519_PATH = "m/44'/434'/0'/0'/0'";
export const POLKADOT_ED25519_PATH = "m/44'/354'/0'/0'/0'";

export type SegWit = 'P2WPKH' | 'NONE';
type PathsByChainId = Record<ChainId, string>;

/** Derivation paths; those of the Bitcoin family by chain id. */
export const PATH = {
  BITCOIN: {
    NONE: { 0: BITCOIN_MAINNET_PATH, 1: BITCOIN_TESTNET_PATH } as PathsByChainId,
    P2WPKH: { 0: BITCOIN_SEGWIT_MAINNET_PATH, 1: BITCOIN_SEGWIT_TESTNET_PATH } as PathsByChainId,
  },
  LITECOIN: {
    NONE: { 2: LITECOIN_MAINNET_PATH, 1: LITECOIN_TESTNET_PATH } as PathsByChainId,
    P2WPKH: { 2: LITECOIN_SEGWIT_MAINNET_PATH, 1: LITECOIN_SEGWIT_TESTNET_PATH } as PathsByChainId,
  },
  BITCOINCASH: { 145: BITCOINCASH_MAINNET_PATH, 1: BITCOINCASH_TESTNET_PATH } as PathsByChainId,
  ETHEREUM: ETHEREUM_DEFAULT_PATH,
  EOS: HW_EOS_DEFAULT_PATH,
  COSMOS: COSMOS_DEFAULT_PATH,
  TRON: TRON_DEFAULT_PATH,
  NERVOS: NERVOS_DEFAULT_PATH,
  KUSAMA: { SR25519: KUSAMA_DEFAULT_PATH, ED25519: KUSAMA_ED25519_PATH },
  POLKADOT: { SR25519: POLKADOT_DEFAULT_PATH, ED25519: POLKADOT_ED25519_PATH },
  FILECOIN: FILECOIN_DEFAULT_PATH,
  TEZOS: TEZOS_DEFAULT_PATH,
  ETHEREUM2: ETHEREUM2_DEFAULT_PATH,
} as const;

/** The path of a chain's keys in the key store; nothing for a chain id without one. */
export function getChainPath(
  chainId: ChainId,
  chainType: ChainType,
  segWit: SegWit = 'P2WPKH',
): string | undefined {
  switch (chainType) {
    case chainTypes.BITCOIN:
      return PATH.BITCOIN[segWit]?.[chainId];
    case chainTypes.LITECOIN:
      return PATH.LITECOIN.NONE[chainId];
    case chainTypes.BITCOINCASH:
      return PATH.BITCOINCASH[chainId];
    case chainTypes.KUSAMA:
    case chainTypes.POLKADOT:
      return PATH[chainType].SR25519;
    default:
      return PATH[chainType];
  }
}

const ACCOUNT_LEVELS = 4;

/** The path up to its account level. */
export const getAccountPath = (path: string): string => path.split('/').slice(0, ACCOUNT_LEVELS).join('/');

export interface WalletType {
  /** Also the default name of a new wallet. */
  name: string;
  desc: string;
  chainType: ChainType | '';
  /** Icon names of the menu entry. */
  default: string;
  active: string;
  type: 'identity' | 'hardware' | 'chain';
  /** May be an entry of the wallet list's menu. */
  tab: boolean;
}

/** The kinds of wallet entries in the order of menus and lists. */
export const WALLET_TYPES: readonly WalletType[] = [
  {
    name: 'identity',
    desc: '',
    chainType: '',
    default: 'walletIdentity',
    active: 'walletIdentityNormal',
    type: 'identity',
    tab: true,
  },
  {
    name: 'Torvi',
    desc: '',
    chainType: '',
    default: 'walletTorviNormal',
    active: 'walletTorviNormal',
    type: 'hardware',
    tab: false,
  },
  ...Object.values(chains).map(
    ({ name, coin, icon }): WalletType => ({
      name: coin.symbol,
      desc: name,
      chainType: coin.chainType,
      default: icon,
      active: `${icon}Normal`,
      type: 'chain',
      tab: true,
    }),
  ),
];
