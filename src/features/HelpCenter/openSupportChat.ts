/*
 * Gives feedback the current wallet's address, or undefined when no wallet is current.
 */
import { toFeedback } from '@/services/support/pages';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

export const openSupportChat = () =>
  toFeedback({ isQuandrel: false, currentAddress: selectCurrentWallet()?.address });
