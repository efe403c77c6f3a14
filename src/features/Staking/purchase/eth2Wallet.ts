import { chainTypes } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import {
  selectIdentity,
  selectIdentityWalletByChainType,
  selectWalletByRelatedAddress,
  selectWalletsByAddress,
} from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { deriveWalletByMnemonicUseKPX, type MnemonicDerivation } from '@/wallet/accounts/identityWallets';
import { hasPublicKey } from './withdrawalCredential';

/** Makes the wallet whose key withdraws the validators' ether, and answers with its public key. */
export async function derivateETH2Wallet(
  relatedAddress: string,
  derivation: MnemonicDerivation,
): Promise<string> {
  let publicKey = '';
  await deriveWalletByMnemonicUseKPX(derivation, async ([wallet]) => {
    if (!wallet) throw new Error(t('public_key_not_found'));
    const { fileId = '', address } = wallet;
    const answer = await callKeyStore('get_public_key', {
      id: fileId,
      address,
      chainType: chainTypes.ETHEREUM2,
    });
    publicKey = answer.publicKey || '';
    return [{ ...wallet, publicKey, relatedAddress }];
  });
  return publicKey;
}

/**
 * The public key that withdraws what this address stakes; its wallet is made at first use. One that was stored
 * without a key is made again: ether staked for no key could never be withdrawn.
 */
export async function getPubkey(address: string, password: string): Promise<string> {
  const stored = selectWalletByRelatedAddress(address)?.publicKey;
  if (hasPublicKey(stored)) return stored;

  const [wallet] = selectWalletsByAddress(address);
  if (!wallet) throw new Error(`Cannot find the wallet which address is ${address}`);
  const { fileId = '', passwordHint, source = '' } = wallet;
  const { mnemonic } = await legacyKeyStore.exportMnemonic({ id: fileId, password });
  const kpxChains = [chainTypes.ETHEREUM2];
  const publicKey = await derivateETH2Wallet(address, {
    mnemonic,
    password,
    passwordHint,
    source,
    kpxChains,
  });
  if (!hasPublicKey(publicKey)) throw new Error(t('invalid_public_key'));
  return publicKey;
}

/** Throws while the phrase that could restore the staked ether is not backed up. */
export function verifyIdentityWallet({ id }: Pick<WalletRecord, 'id'>): void {
  const isOfIdentity = selectIdentityWalletByChainType(chainTypes.ETHEREUM)?.id === id;
  if (isOfIdentity && !selectIdentity().isBackup) throw new Error(t('not_backup_identity_desc'));
}

export function getAssetToken(walletId: string): AssetTokenRecord {
  const token = selectMainAssetTokenByWallet(walletId);
  if (!token) throw new Error(t('cannot_find_asset_token'));
  return token;
}

/** Tells the user when the address is none of theirs. */
export function getAssetTokenByAddress(address: string): AssetTokenRecord | undefined {
  const [wallet] = selectWalletsByAddress(address);
  if (wallet) return getAssetToken(wallet.id);
  showAlert(t('ensure_wallet_imported'));
  return undefined;
}
