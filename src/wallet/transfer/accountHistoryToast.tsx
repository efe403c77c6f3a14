/*
 * Shows a toast at the top of the screen after a send, with an icon button that opens the account
 * history. The view and the tap are tracked under separate event names but share the same base
 * fields, so both carry the network.
 */
import { Pressable } from 'react-native';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { Image } from '@/ui/icon/Image';
import { icon } from '@/ui/icon/icon';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';

const DURATION = 5000;

/** Tells after a send where the transaction can be followed, and leads there. */
export function navigate2EthAccountHistory({ chainType, caip2 }: NetworkRecord): void {
  const event = { type: 'info', chainType, caip2 };
  const open = () => {
    track('transfer_send_popupall_record', { ...event, actionType: 'click' });
    NavigationService.navigate({ screen: 'AccountHistory' });
    // The hide is not awaited: navigation has already been asked for, and nothing after it depends
    // on the toast being gone.
    void Toast.hide();
  };

  track('transfer_send_popupall', { ...event, actionType: 'view' });
  Toast.show({
    type: 'info',
    message: t('tip_after_tx_submit'),
    align: 'top',
    duration: DURATION,
    elements: (
      <Pressable role="button" accessibilityLabel={t('account_history_title')} hitSlop={12} onPress={open}>
        <Image source={icon.jumpCircle} style={{ width: 20, height: 20 }} />
      </Pressable>
    ),
  });
}
