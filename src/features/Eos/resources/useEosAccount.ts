import { useEffect, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { isEos } from '@/base/chainTypes';
import { getKnownInfo, updateAccount } from '@/chains/eos/accounts';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import type { AssetTokenRecord, EosAccountInfo, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';

export interface EosHolder {
  wallet: WalletRecord;
  /** EOS itself. */
  token: AssetTokenRecord;
  network: NetworkRecord;
  /** As last read; empty for an account that hasn't been read yet. */
  info: Partial<EosAccountInfo>;
}

/** The account of an EOS wallet, by default the current one; nothing for a wallet of another chain. */
export function useEosAccount(walletId?: string): EosHolder | undefined {
  const wallet = useSelector((state: RootState) =>
    selectWalletById(state, walletId ?? state.wallet.currentWalletId),
  );
  const token = useSelector((state: RootState) => selectMainAssetTokenByWallet(state, wallet?.id ?? ''));
  const network = useSelector(() => selectNetworkByWallet(wallet));
  useEffect(() => {
    if (wallet && isEos(wallet.chainType)) setProviderForWallet(wallet);
  }, [wallet]);
  return useMemo(() => {
    if (!wallet || !token || !isEos(wallet.chainType)) return undefined;
    return { wallet, token, network, info: getKnownInfo(wallet) ?? {} };
  }, [wallet, token, network]);
}

export async function updateEosBalance({ id }: Pick<WalletRecord, 'id'>): Promise<void> {
  const token = selectMainAssetTokenByWallet(id);
  if (token) await dispatch(updateBatchAssetTokenBalanceChunk([token]));
}

/** Reads the account's resources anew, and its balance beside them. */
export async function updateAccountInfo(wallet: Pick<WalletRecord, 'id' | 'address'>): Promise<void> {
  updateEosBalance(wallet).catch(() => {});
  await updateAccount(wallet);
}
