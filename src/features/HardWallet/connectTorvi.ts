import { messageOf } from '@/base/text';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { selectTorvi } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui/toast/Toast';
import { alertError, connectWithCheck } from './gate';

/** Whether the wallet's device is ready to sign; else the user has been told why not. */
export async function connectTorvi({ fileId = '', chainType }: WalletRecord): Promise<boolean> {
  const notice = Toast.loading(t('connecting'));
  try {
    const isReady = await connectWithCheck(selectTorvi(fileId), chainType);
    await notice.hide();
    return isReady;
  } catch (error) {
    await notice.hide();
    if (messageOf(error) === 'torvi_user_not_confirmed') Toast.info(t('torvi_user_not_confirmed'));
    else alertError(error);
    return false;
  }
}
