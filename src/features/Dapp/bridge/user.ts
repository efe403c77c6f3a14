import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { showPageAlert } from './pageAlert';
import { toFields, toOptionalText } from './payload';
import { DAPP_ERROR_CODES, type DAppHandler } from './types';

/** The list of contacts needs this long to leave. */
const CLOSING_TIME = 300;

const makeRefusal = () => ({ message: t('user_canceled'), code: DAPP_ERROR_CODES.USER_CANCELED });

const showAccountSwitch: DAppHandler = (bridge, messageId, payload) => {
  try {
    bridge.dappView.showWalletSelector({
      chainType: toOptionalText(toFields(payload).chainType),
      onSelect: ({ address }) => bridge.invokeAPICallback({ messageId, err: null, result: address }),
      onCancel: () => bridge.invokeAPICallback({ messageId, err: makeRefusal(), result: '' }),
    });
  } catch (error) {
    showPageAlert('', tt(messageOf(error)));
  }
};

const selectContact: DAppHandler = (bridge, messageId, payload) => {
  const handleContactSelect = (contact: unknown) => {
    NavigationService.pop();
    setTimeout(() => bridge.invokeAPICallback({ messageId, err: null, result: contact }), CLOSING_TIME);
  };
  const chainType = toOptionalText(toFields(payload).chainType);
  bridge.permissionControl(
    t('dapp_access_wallet_contacts'),
    () =>
      NavigationService.navigate({ screen: 'ContactList', passProps: { chainType, handleContactSelect } }),
    () => bridge.invokeAPICallback({ messageId, err: makeRefusal(), result: null }),
  );
};

/** What a page may ask the user for. */
export const user: Record<string, DAppHandler> = { showAccountSwitch, selectContact };
