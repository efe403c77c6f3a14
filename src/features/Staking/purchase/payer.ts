import { isEqualChainId } from '@/base/caip2';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectWalletsByAddress } from '@/store/wallets/walletSelectors';
import { getAssetToken, getAssetTokenByAddress, verifyIdentityWallet } from './eth2Wallet';
import { isCovered, toWei } from './payment';

export interface Bill {
  /** Who pays. */
  address: string;
  /** In ether, as the fee. */
  amount: string;
  fee: string;
}

/** Why the address can't pay on this network, in the user's language. */
export function findPayerProblem(
  { address, amount, fee }: Bill,
  chainId: number | string,
): string | undefined {
  if (!address) return t('address_required');
  const [wallet] = selectWalletsByAddress(address);
  // The ether of another network would be taken for that of this one.
  if (wallet && !isEqualChainId(selectNetworkByWallet(wallet).chainId, chainId))
    return t('network_not_match');
  try {
    const token = getAssetTokenByAddress(address);
    if (isCovered(token?.balance, toWei(amount), toWei(fee))) return undefined;
  } catch {
    // No ether is known of the wallet.
  }
  return t('buy_insufficient_balance');
}

/** Throws, in the user's language, unless the wallet is backed up and can pay. */
export function findPayer({ address, amount, fee }: Bill): WalletRecord {
  const [wallet] = selectWalletsByAddress(address);
  if (!wallet) throw new Error(`Cannot find the wallet that address is ${address}`);
  verifyIdentityWallet(wallet);
  if (!isCovered(getAssetToken(wallet.id).balance, toWei(amount), toWei(fee))) {
    throw new Error(t('buy_insufficient_balance'));
  }
  return wallet;
}
