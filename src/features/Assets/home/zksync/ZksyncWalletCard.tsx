/*
 * Fills the shared AccountCard with the looks and title of a wallet's zkSync account. The network
 * comes from the wallet, and theme and badge are then selected from the store for that network.
 * WalletTags is called as a plain function, so it runs as part of this card's render, and the
 * offline subscription makes the memoized card render again when that value changes.
 */
import { memo } from 'react';
import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { AccountCard, cardTitleStyle } from '@/features/Assets/home/header/AccountCard';
import { WalletTags } from '@/features/Assets/home/header/WalletTags';
import { selectBadgeByChainType, selectThemeByNetwork } from '@/features/Common/networkLooks';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';

/**
 * All but the wallet goes on to AccountCard untouched.
 */
interface Props {
  wallet: WalletRecord;
  /** The value of all tokens as shown. */
  total: string;
  currencySymbol: string;
  privacyMode: boolean;
}

/** The card of a wallet's account on zkSync. */
export const ZksyncWalletCard = memo(function ZksyncWalletCard({ wallet, ...account }: Props) {
  // The tags tell of it.
  useSelector(selectIsOffline);
  const network = selectNetworkByWallet(wallet);
  const theme = useSelector((state: RootState) => selectThemeByNetwork(state, network, true));
  // The chain type is fixed, while the chain id is that of the wallet's own network.
  const badge = useSelector((state: RootState) => selectBadgeByChainType(state, 'ZKSYNC', network.chainId));
  return (
    <AccountCard
      {...account}
      wallet={wallet}
      theme={theme}
      badge={badge}
      title={
        <>
          <Text style={cardTitleStyle}>zkSync</Text>
          {WalletTags({ wallet, isZkSync: true })}
        </>
      }
      copyId="copyZksyncAddress"
      totalId="zksyncTotal"
    />
  );
});
