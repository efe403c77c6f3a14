import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { isNetworkSupported } from '@/features/Exchange/rules/marketRules';
import { t } from '@/i18n/translate';
import { selectEnv } from '@/store/localData/globalSelectors';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';

const WARNING_DELAY = 50;
const WARNING_DURATION = 3000;

function selectIsSupported(): boolean {
  const wallet = selectCurrentWallet();
  return (
    Boolean(wallet) &&
    isNetworkSupported(selectEnv(), selectNetworkByWallet(wallet).chainId, wallet.chainType)
  );
}

/**
 * Warns while the user trades on a network that the exchange doesn't serve: once when the tab is opened, and at
 * each change to such a network. The function is to be called when the tab gets the focus.
 */
export function useNetworkWarning(isTrading: boolean, isFocused: () => boolean): () => void {
  const isSupported = useSelector(selectIsSupported);
  const wasSupported = useRef(isSupported);
  const hasWarned = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const warn = useRef(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      Toast.show({
        type: 'info',
        message: t('quandrel_wrong_network'),
        align: 'top',
        duration: WARNING_DURATION,
      });
      hasWarned.current = true;
    }, WARNING_DELAY);
  }).current;

  useEffect(() => {
    const isLost = wasSupported.current && !isSupported;
    wasSupported.current = isSupported;
    if (isLost && isTrading && isFocused()) warn();
  });

  return () => {
    if (isSupported) hasWarned.current = false;
    else if (isTrading && !hasWarned.current) warn();
  };
}
