/*
 * Puts two notices over the receive page: one for a watch-only wallet, judged by the wallet's
 * source, and a reminder to back up. Either answer to the reminder hides it and then navigates:
 * cancelling pops the screen, confirming replaces it with the wallet management screen.
 */
import { useState } from 'react';
import { SecurityReminderModal } from '@/features/Wallet/manage/SecurityReminderModal';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon } from '@/ui/style';
import { ReceiveNoticeModal } from './ReceiveNoticeModal';

interface Props {
  wallet: WalletRecord;
  isBackedUp: boolean;
}

/** Stands before an address whose keys the user may not have, or may lose. */
export function ReceiveNotices({ wallet, isBackedUp }: Props) {
  // Read at mount only: a later change of `isBackedUp` neither opens nor closes the reminder.
  const [backupModalVisible, setBackupModalVisible] = useState(!isBackedUp);
  // Returns a handler and runs nothing itself. The reminder is hidden before `leave` navigates, so
  // it is not left open over the next screen.
  const answer = (leave: () => void) => () => {
    setBackupModalVisible(false);
    leave();
  };
  return (
    <>
      <ReceiveNoticeModal
        visible={isWatchingWallet(wallet.source)}
        coverScreen
        icon={icon.watchWallet}
        title={t('watch_wallet')}
        description={t('notice_this_is_watch_wallet')}
      />
      <SecurityReminderModal
        visible={backupModalVisible}
        cancelText={t('cancel')}
        onCancel={answer(() => NavigationService.pop())}
        onConfirm={answer(() => NavigationService.replace({ screen: 'IdentityWalletManage' }))}
      />
    </>
  );
}
