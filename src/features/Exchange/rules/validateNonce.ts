import { type ChainId, genEthereumCaip2FromChainId } from '@/base/caip2';
import { doNothing } from '@/base/errorReporter';
import { goToSpeedTx } from '@/features/SignFlow/flows/pendingTransactions';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { getPendingTxWithSameNonce } from '@/store/transactions/nonce';
import { showAlert } from '@/ui/dialog/showAlert';
import { Toast } from '@/ui/toast/Toast';
import { toastInfo } from './toastInfo';

/** Whether a transaction with this nonce competes with no other; leads the user to the one that is in its way. */
export function validateNonce(
  { address, chainType }: WalletRecord,
  nonce: unknown,
  chainId: ChainId,
  message = t('quandrel_found_pending_tx'),
): boolean {
  if (typeof nonce !== 'string' || !/^\d+$/.test(nonce)) {
    toastInfo(t('invalid_nonce'));
    return false;
  }
  const pendingTx = getPendingTxWithSameNonce({ chainId, chainType, walletAddress: address, nonce });
  if (!pendingTx) return true;

  const network = selectNetworksByCaip2(genEthereumCaip2FromChainId(chainId));
  const speedUp = () => void (network && goToSpeedTx(pendingTx, network, 'Exchange'));
  const buttons = [
    { text: t('accelerate_tx'), style: 'cancel' as const, onPress: speedUp },
    { text: t('cancel') },
  ];
  // To leave the question is no wish to speed anything up.
  Toast.hide(() => showAlert(null, message, buttons, { onDismiss: doNothing }));
  return false;
}
