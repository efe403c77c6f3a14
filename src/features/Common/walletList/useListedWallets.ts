import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import type { WalletRecord } from '@/store/models/types';
import { selectAllWallets, selectEosPendingAccounts } from '@/store/wallets/walletSelectors';

/** All wallets, and after them the EOS keys that still lack an account. */
export function useListedWallets(): WalletRecord[] {
  const wallets = useSelector(selectAllWallets);
  const pendingAccounts = useSelector(selectEosPendingAccounts);
  return useMemo(() => [...wallets, ...(pendingAccounts as WalletRecord[])], [wallets, pendingAccounts]);
}
