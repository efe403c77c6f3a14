import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toFields, toOptionalText } from './payload';
import { DAPP_ERROR_CODES, type DAppHandler } from './types';

/** The list of contacts needs this long to leave. */
const CLOSING_TIME = 300;

const makeRefusal = () => ({ message: t('user_canceled'), code: DAPP_ERROR_CODES.USER_CANCELED });

const showAccountSwitch: DAppHandler = (bridge, messageId, payload) => {
  const choose = (onShown: () => void) =>
    new Promise<string>((resolve, reject) => {
      bridge.dappView.showWalletSelector({
        chainType: toOptionalText(toFields(payload).chainType),
        onSelect: ({ address }) => resolve(address),
        onCancel: () => reject(makeRefusal()),
      });
      onShown();
    });
  bridge.ask(choose).then(
    (result) => bridge.invokeAPICallback({ messageId, err: null, result }),
    () => bridge.invokeAPICallback({ messageId, err: makeRefusal(), result: '' }),
  );
};

const selectContact: DAppHandler = (bridge, messageId, payload) => {
  const handleContactSelect = (contact: unknown) => {
    NavigationService.pop();
    setTimeout(() => bridge.invokeAPICallback({ messageId, err: null, result: contact }), CLOSING_TIME);
  };
  // Of a chain that the app doesn't know there are no contacts.
  const chainType = toOptionalText(toFields(payload).chainType) as ChainType | undefined;
  bridge.permissionControl(
    t('dapp_access_wallet_contacts'),
    () =>
      NavigationService.navigate({ screen: 'ContactList', passProps: { chainType, handleContactSelect } }),
    () => bridge.invokeAPICallback({ messageId, err: makeRefusal(), result: null }),
  );
};

/** What a page may ask the user for. */
export const user: Record<string, DAppHandler> = { showAccountSwitch, selectContact };
