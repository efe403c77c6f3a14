import { type ChainType, chainTypes, isEthereum2 } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { callKeyStore } from '@/native/bridges/kpx';
import { track } from '@/services/analytics/analytics';
import type { WalletRecord } from '@/store/models/types';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { getDerivationsByChains, getNetwork } from '@/store/wallets/derivations';
import {
  getDefaultSegWit,
  getExportMode,
  getWalletDefaultName,
  isIdentityWallet,
  isTorviWallet,
  KPX_API_VERSION,
} from '@/store/wallets/sources';
import { createWallet, type NewWallet, type WalletOnNetwork } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectEosPendingAccounts,
  selectWalletsByChain,
} from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { pickRandomAvatar } from '@/ui/icon/avatars';

export const MAX_WALLET_NUM_FOR_IMPORT = 9;
export const MAX_WALLET_NUM_FOR_V1_MIGRARION = 10;

const V1_MIGRATION = 'v1Migration';
const MNEMONIC_TYPE = 0;

/** The default name of a new wallet. */
export const randomName = (chainType: ChainType): string => getWalletDefaultName(chainType);

/** Whether a wallet lives in this store of a key store; those of several chains can share one. */
export const isStoreInUse = (fileId: string, exceptWalletId?: string): boolean =>
  selectAllWallets().some((wallet) => wallet.fileId === fileId && wallet.id !== exceptWalletId) ||
  selectEosPendingAccounts().some((pending) => pending.fileId === fileId);

export interface MnemonicDerivation {
  mnemonic: string;
  password: string;
  source: string;
  passwordHint?: string;
  kpxChains: ChainType[];
}

/** The id of the store that holds the phrase under this password. */
async function findOrImportStore({
  mnemonic,
  password,
  source,
  passwordHint = '',
}: MnemonicDerivation): Promise<string> {
  const held = await callKeyStore('keystore_common_exists', { type: MNEMONIC_TYPE, value: mnemonic });
  if (held.isExists && isStoreInUse(held.id)) return held.id;
  // A store that outlived its wallets is still under their password.
  const overwrite = held.isExists;
  const labels = { name: '', source, passwordHint };
  return (await callKeyStore('hd_store_import', { mnemonic, password, ...labels, overwrite })).id;
}

/** A new wallet begins on the default network of its chain. */
export function placeOnNetwork(wallet: NewWallet): WalletOnNetwork {
  const chainType = isEthereum2(wallet.chainType) ? chainTypes.ETHEREUM : wallet.chainType;
  const network = selectDefaultNetworkByEnv(chainType);
  if (!network) throw new Error(`There is no network for ${chainType}`);
  return { wallet, network };
}

/**
 * Derives a wallet of each chain type from the phrase and stores it. `transform` may change the list before.
 * Done again, it finds the same accounts, and their records keep their other fields.
 */
export async function deriveWalletByMnemonicUseKPX(
  request: MnemonicDerivation,
  transform: (wallets: NewWallet[]) => NewWallet[] | Promise<NewWallet[]> = (wallets) => wallets,
): Promise<NewWallet[]> {
  const { password, passwordHint, source, kpxChains } = request;
  const fileId = await findOrImportStore(request);
  const derivations = getDerivationsByChains(kpxChains).map(({ chainId, ...derivation }) => ({
    ...derivation,
    chainId: String(chainId),
  }));
  const { accounts } = await callKeyStore('keystore_common_derive', { id: fileId, password, derivations });

  const derived = accounts.map(({ address, path, extendedXpubKey, ...account }): NewWallet => {
    const chainType = account.chainType as ChainType;
    return {
      chainType,
      address,
      path,
      encXPub: extendedXpubKey,
      fileId,
      apiVersion: KPX_API_VERSION,
      name: randomName(chainType),
      source,
      segWit: getDefaultSegWit(chainType),
      exportMode: getExportMode(chainType, source),
      avatar: pickRandomAvatar(),
      network: getNetwork(chainType),
      enableDK: false,
      ...(passwordHint && { passwordHint }),
    };
  });
  const wallets = await transform(derived);
  dispatch(createWallet(wallets.map(placeOnNetwork)));
  for (const { chainType } of wallets) {
    track('wallet_manage_add_identity_wallet_success', { to_chainType: chainType });
  }
  return wallets;
}

/** Tells the user when no further wallet of the chain type can be imported. */
export function overWalletLimit(chainType: ChainType): boolean {
  const imported = selectWalletsByChain(chainType).filter(
    ({ meta, source }) => meta !== V1_MIGRATION && !isIdentityWallet(source) && !isTorviWallet(source),
  );
  const isOver = imported.length >= MAX_WALLET_NUM_FOR_IMPORT;
  if (isOver) showAlert('', t('over_$chainType_wallet_limit', { chainType }));
  return isOver;
}

/** Whether so many more wallets of the previous major version would be too many. */
export function overWalletLimitForV1Migration(count?: number, withAlert = false): boolean {
  const max = MAX_WALLET_NUM_FOR_V1_MIGRARION;
  const migrated = selectWalletsByChain(chainTypes.ETHEREUM).filter(
    ({ meta }) => meta === V1_MIGRATION,
  ).length;
  const isOver = migrated + (count ? count - 1 : 0) >= max;
  if (isOver && withAlert) {
    const text =
      migrated >= max ? 'v1_migration_$max_to_migrate' : 'v1_migration_$max_to_migrate_and_can_import_$num';
    showAlert('', t(text, { max, num: max - migrated }));
  }
  return isOver;
}

/** Asks before an import replaces a wallet, and tells what that does. Wallets of the identity are never replaced. */
export function resetWalletHelper(
  existing: Pick<WalletRecord, 'source'> | null | undefined,
  onReset: () => void,
  onCancel: () => void,
  effect?: string,
  fact = t('wallet_exists'),
): void {
  if (!existing) {
    onReset();
  } else if (isIdentityWallet(existing.source)) {
    onCancel();
    showAlert('', t('wallet_exists'));
  } else {
    showAlert(null, [fact, effect].filter(Boolean).join('\n\n'), [
      { text: t('cancel'), style: 'cancel', onPress: onCancel },
      { text: t('confirm'), style: 'destructive', onPress: onReset },
    ]);
  }
}
