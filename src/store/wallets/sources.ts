import { chains, type ExportKind, type ImportMode } from '@/base/chains';
import { type ChainType, chainTypes, findByChain, isEthereum2 } from '@/base/chainTypes';
import { setting } from '@/platform/settings';
import type { EosPublicKey, WalletRecord } from '@/store/models/types';
import type { SegWit } from '@/store/wallets/paths';

// The kind of key behind a wallet; some are import modes and export kinds as well.
export const NEW_IDENTITY = 'NEW_IDENTITY';
export const RECOVERED_IDENTITY = 'RECOVERED_IDENTITY';
export const MNEMONIC = 'MNEMONIC';
export const PRIVATE = 'PRIVATE';
export const WIF = 'WIF';
export const KEYSTORE = 'KEYSTORE';
export const WATCHING = 'WATCHING';
export const TORVI = 'TORVI';
/** An import mode only: no wallet is stored with it. */
export const PRIVATE_ETH = 'PRIVATE_ETH';

export const WalletSource = {
  NEW_IDENTITY,
  RECOVERED_IDENTITY,
  MNEMONIC,
  PRIVATE,
  WIF,
  KEYSTORE,
  WATCHING,
  TORVI,
  PRIVATE_ETH,
} as const;
export type WalletSource = keyof typeof WalletSource;

/** How an EOS key came out of its mnemonic. */
export const DerivedMode = {
  PATH_DIRECTLY: 'PATH_DIRECTLY',
  HD_SHA256: 'HD_SHA256',
  IMPORTED: 'IMPORTED',
} as const;
export type DerivedMode = keyof typeof DerivedMode;

export const SEGWIT_P2WPKH = 'P2WPKH';
export const SEGWIT_NONE = 'NONE';

/** EOS pages that get extra data: the first is the beginning of an address, the others are hosts. */
export const DAPPTYPE = {
  EOS_UNREGISTERED: setting('EOS_UNREGISTERED_PAGE', 'https://eos-register.velmora.invalid/'),
  CPU_EMERGENCY: setting('EOS_CPU_EMERGENCY_HOST', 'eos-cpu.velmora.invalid'),
  EOS_STAKEVOTE: setting('EOS_STAKEVOTE_HOST', 'eos-stakevote.velmora.invalid'),
  EOS_STAKEVOTE_QUANDREL: setting('EOS_STAKEVOTE_STAGING_HOST', 'eos-stakevote.staging.velmora.invalid'),
};

type Source = string | null | undefined;

export const isWatchingWallet = (source: Source): boolean => source === WATCHING;
export const isTorviWallet = (source: Source): boolean => /torvi/i.test(source ?? '');
export const isIdentityWallet = (source: Source): boolean =>
  source === NEW_IDENTITY || source === RECOVERED_IDENTITY;

/** Whether the phone keeps the wallet's keys behind a password of its own. */
export const hasOwnPassword = ({ source, chainType }: Pick<WalletRecord, 'source' | 'chainType'>): boolean =>
  !isWatchingWallet(source) && !isTorviWallet(source) && !isEthereum2(chainType);

/** Marks the wallets whose keys the newer key store holds. */
export const KPX_API_VERSION = 2.5;

export const isKpxWallet = (wallet: Partial<WalletRecord>): boolean =>
  Number(wallet.apiVersion) === KPX_API_VERSION;

const getDerivedMode = (key: EosPublicKey): DerivedMode =>
  typeof key === 'string' ? DerivedMode.HD_SHA256 : (key.derivedMode as DerivedMode);

const getPublicKeys = ({ publicKeys }: Pick<WalletRecord, 'publicKeys'>) => publicKeys ?? [];

export const isNewPublicKeysExported = (wallet: Pick<WalletRecord, 'source' | 'publicKeys'>): boolean =>
  !isIdentityWallet(wallet.source) ||
  getPublicKeys(wallet).some((key) => getDerivedMode(key) === DerivedMode.PATH_DIRECTLY);

export const getImportMode = (chainType: ChainType): ImportMode[] =>
  findByChain(chains, chainType)?.importModes ?? [MNEMONIC];

/** The kinds by the source that the key came from; identity wallets come from a mnemonic. */
const exportModeOf =
  (chainType: ChainType) =>
  (source: Source): ExportKind[] => {
    const kinds = findByChain(chains, chainType)?.exportKinds ?? {};
    const origin = isIdentityWallet(source) ? MNEMONIC : source;
    return (Object.hasOwn(kinds, origin ?? '') && kinds[origin as ExportKind]) || [];
  };

export const getEthereumExportMode = exportModeOf('ETHEREUM');
export const getBitcoinExportMode = exportModeOf('BITCOIN');
export const getLitecoinExportMode = exportModeOf('LITECOIN');
export const getBitcoinCashExportMode = exportModeOf('BITCOINCASH');
export const getEosExportMode = exportModeOf('EOS');
export const getCosmosExportMode = exportModeOf('COSMOS');
export const getTronExportMode = exportModeOf('TRON');
export const getNervosExportMode = exportModeOf('NERVOS');
export const getSubstrateExportMode = exportModeOf('POLKADOT');
export const getFileCoinExportMode = exportModeOf('FILECOIN');
export const getTezosExportMode = exportModeOf('TEZOS');

/** What may leave a wallet, as its record keeps it: the kinds joined by "|". */
export const getExportMode = (chainType: ChainType, source: Source): string =>
  exportModeOf(chainType)(source).join('|');

export const getDefaultSegWit = (chainType: ChainType): SegWit | '' =>
  findByChain(chains, chainType)?.segWit ?? '';

export function getCurve(chainType: ChainType, isSecp = true): string | undefined {
  switch (chainType) {
    case chainTypes.TEZOS:
      return 'ED25519';
    case chainTypes.FILECOIN:
      return isSecp ? 'SECP256k1' : 'BLS';
    case chainTypes.ETHEREUM2:
      return 'BLS';
    default:
      return undefined;
  }
}

export const getWalletDefaultName = (chainType: ChainType): string =>
  findByChain(chains, chainType)?.coin.symbol ?? 'VELMORA';

/** The wallet's key for an EOS permission: lists of several keys hold the owner's first. */
export function getEosPublicKey(
  wallet: Pick<WalletRecord, 'publicKeys'>,
  permission: string,
  derivedMode: DerivedMode = DerivedMode.HD_SHA256,
): string | undefined {
  const keys = getPublicKeys(wallet);
  const candidates = keys.length === 1 ? keys : keys.filter((key) => getDerivedMode(key) === derivedMode);
  const key = candidates[candidates.length > 1 && permission !== 'owner' ? 1 : 0];
  return typeof key === 'string' ? key : key?.publicKey;
}
