import type { ChainType } from '@/base/chainTypes';
import { is } from '@/base/is';
import { messageOf } from '@/base/text';
import { toFields } from '@/features/Dapp/bridge/payload';
import {
  DAPP_ERROR_CODES,
  type DAppBridge,
  type DAppError,
  type DAppHandler,
} from '@/features/Dapp/bridge/types';
import { t, tt } from '@/i18n/translate';
import { isSelfSite } from '@/store/localData/ownSites';
import { DAppFlowRegistry } from './DAppFlowRegistry';
import type { DAppFlowInput } from './WebviewDAppFlow';

/** The namespaces whose methods go to a wallet. */
export const scopes = [
  'ethereum',
  'eos',
  'bitcoin',
  'cosmos',
  'tron',
  'polkadot',
  'kusama',
  'tezos',
  'nervos',
] as const;

/** What a DApp is told of a failure: its text in the user's language, and its code. */
export function toDAppError(failure: unknown): DAppError {
  const { message, code } = toFields(
    failure instanceof Error ? { ...failure, message: failure.message } : failure,
  );
  const text = tt(messageOf(failure));
  if (message === 'user_canceled' || message === t('user_canceled')) {
    return { message: text, code: DAPP_ERROR_CODES.USER_CANCELED };
  }
  return { message: text, ...(is.number(code) && { code }) };
}

/** An error is a failure however it comes. */
async function settle(outcome: unknown): Promise<unknown> {
  const result = await outcome;
  if (result instanceof Error) throw result;
  return result;
}

/** The page that asks now. */
export function describePage({ dappView, webView }: DAppBridge) {
  const host = dappView.getOriginHost();
  return {
    dappUrl: host,
    dappName: dappView.getOriginTitle(),
    isOwnSite: () => isSelfSite(dappView.getPageUrl()),
    isGone: () => Boolean(webView.unmounted) || dappView.getOriginHost() !== host,
    isCovered: dappView.isCovered,
  };
}

const makeHandler =
  (scope: (typeof scopes)[number]): DAppHandler =>
  (bridge, messageId, request, currentWallet, currentNetwork) => {
    const { actionName, payload } = toFields(request);
    const input: DAppFlowInput = {
      ...describePage(bridge),
      chainType: scope.toUpperCase() as ChainType,
      currentWallet,
      currentNetwork,
      actionName: String(actionName),
      payload,
      callback: (outcome) =>
        void settle(outcome).then(
          (result) => bridge.invokeAPICallback({ messageId, err: null, result }),
          (failure) => bridge.invokeAPICallback({ messageId, err: toDAppError(failure), result: null }),
        ),
    };
    DAppFlowRegistry.enterFlow(input);
  };

/** What the bridge calls for a page's request to a chain, with {actionName, payload}. */
export const dappAction: Record<string, DAppHandler> = Object.fromEntries(
  scopes.map((scope) => [scope, makeHandler(scope)]),
);
