import { shallowEqual, useSelector } from 'react-redux';
import { isNetworkSupported } from '@/features/Exchange/rules/marketRules';
import { selectEnv } from '@/store/localData/globalSelectors';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { updateSourceDataTokenBalance } from '@/wallet/tokens/refresh';

/** The wallet that trades, and the network that it is on. */
export function getTrader() {
  const currentWallet = selectCurrentWallet();
  const currentNetwork = selectNetworkByWallet(currentWallet);
  const { chainId } = currentNetwork;
  const isSupportedNetwork = isNetworkSupported(selectEnv(), chainId, currentWallet.chainType);
  return { currentWallet, currentNetwork, chainId, isSupportedNetwork };
}

export const refreshBalances = (): void => void updateSourceDataTokenBalance(selectCurrentWallet());

export const useTrader = () => useSelector(getTrader, shallowEqual);
