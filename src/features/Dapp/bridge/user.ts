/*
 * Serves two requests of a page that need a choice by the user: an address out of the wallets, and
 * a contact. Both take an optional chain type from the payload, and answer through the bridge
 * under the id the page sent. Turning a request down is answered too, with an error of code 4001,
 * so that the page's call doesn't wait on.
 */
import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toFields, toOptionalText } from './payload';
import { DAPP_ERROR_CODES, type DAppHandler } from './types';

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
  // The reason of a rejection isn't looked at: whatever ends the question without an address
  // reaches the page as a refusal.
  bridge.ask(choose).then(
    (result) => bridge.invokeAPICallback({ messageId, err: null, result }),
    () => bridge.invokeAPICallback({ messageId, err: makeRefusal(), result: '' }),
  );
};

const selectContact: DAppHandler = (bridge, messageId, payload) => {
  // Of a chain that the app doesn't know there are no contacts.
  const chainType = toOptionalText(toFields(payload).chainType) as ChainType | undefined;
  const refuse = () => bridge.invokeAPICallback({ messageId, err: makeRefusal(), result: null });
  let chosen: unknown;
  const openList = () =>
    NavigationService.navigate({
      screen: 'ContactList',
      passProps: {
        chainType,
        handleContactSelect: (contact) => {
          chosen = contact;
          NavigationService.pop();
        },
        // The answer waits until the list has closed, so that leaving it without a choice counts
        // as a refusal. A choice is kept in `chosen` before the pop.
        onClosed: () =>
          chosen ? bridge.invokeAPICallback({ messageId, err: null, result: chosen }) : refuse(),
      },
    });
  bridge.permissionControl(t('dapp_access_wallet_contacts'), openList, refuse);
};

/** What a page may ask the user for. */
export const user: Record<string, DAppHandler> = { showAccountSwitch, selectContact };
