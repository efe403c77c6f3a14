import { eventBus } from '@/base/eventBus';
import { t } from '@/i18n/translate';
import { delay } from '@/services/tasks/tasks';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ApproveAndSwap, checkApproveAndSwap } from './approveAndSwap';
import { checkRequestNetwork } from './requestNetwork';
import type { MessageParams, ProofParams, SignParams, TransactionParams } from './signParams';
import {
  type PreviewParams,
  type SignFlowOptions,
  type SignMode,
  type SignResult,
  signModes,
} from './signRequest';
import { TransactionQueueService } from './TransactionQueueService';
import { normalizeEthereumSignParams } from './validation/ethereumParams';
import { validateSignRequest } from './validation/validate';

declare module '@/base/eventBus' {
  interface AppEvents {
    'SignFlow/hide': [];
  }
}

/** Resolves with nothing when the user cancels, unless `throwError` is set. */
export type SignEntry<Params> = (
  signParams: Params,
  previewParams: PreviewParams,
  options?: SignFlowOptions,
) => Promise<SignResult | undefined>;

type MessageEntry<Params> = (
  signParams: Params,
  previewParams?: PreviewParams,
  options?: SignFlowOptions,
) => Promise<SignResult | undefined>;

interface SignRequest<Mode, Params> {
  signMode: Mode;
  signParams: Params;
  previewParams: PreviewParams;
  options: SignFlowOptions;
}

interface Sheet<Mode, Params> {
  /** Under which names it is open. */
  screens: string[];
  /** Completes the request and throws when it can't be signed. */
  prepare: (request: SignRequest<Mode, Params>) => void;
  open: (request: SignRequest<Mode, Params> & { requestId: number }) => void;
}

const HIDE_MS = 800;

/** Closes whatever signing sheet is open. */
async function hide(): Promise<void> {
  await delay(0);
  eventBus.emit('SignFlow/hide');
  await delay(HIDE_MS);
}

let requestCount = 0;
/** Ends the request that the next sheet replaces: it can still be open once the queue has been cleared. */
let endReplacedRequest = (): void => {};

function openSheet<Mode, Params>(
  { screens, open }: Sheet<Mode, Params>,
  request: SignRequest<Mode, Params>,
): void {
  requestCount += 1;
  // A sheet that is open already gets a new request under the same route: the id tells the two apart.
  open({ ...request, requestId: requestCount });
  const isOpen = screens.includes(NavigationService.getCurrentScreenName() ?? '');
  // Behind the lock the sheet opens as soon as the user has unlocked the app.
  if (!isOpen && !NavigationService.isLockScreen()) throw new Error(t('unexpected_error_occurred'));
}

/** Closes the sheet that is open now, whenever it is called, but none that another request has opened since. */
function holdSheet(): () => Promise<void> {
  const held = requestCount;
  return async () => {
    if (held === requestCount) await hide();
  };
}

const runRequest = <Mode, Params>(sheet: Sheet<Mode, Params>, request: SignRequest<Mode, Params>) =>
  new Promise<SignResult | undefined>((resolve, reject) => {
    const { options } = request;
    const { onSignComplete, onSignCancel, throwError } = options;
    let isCompleted = false;
    let isClosed = false;

    const complete: typeof onSignComplete = (...answer) => {
      // The user has been told that nothing was signed.
      if (isClosed) return undefined;
      isCompleted = true;
      try {
        return onSignComplete?.(...answer);
      } finally {
        const [signResult, signParams] = answer;
        resolve({ signResult, signParams });
      }
    };

    const cancel = (...reason: [error?: unknown]) => {
      isClosed = true;
      try {
        return onSignCancel?.(...reason);
      } finally {
        if (throwError) reject(reason[0] ?? new Error('user_canceled'));
        else resolve(undefined);
      }
    };

    Object.assign(options, { onSignComplete: complete, onSignCancel: cancel, _rejectFn: cancel });
    try {
      sheet.prepare(request);
      openSheet(sheet, request);
      options.asker?.onShown?.();
    } catch (error) {
      isClosed = true;
      if (throwError) reject(error);
      else showAlert(null, (error as Error).message, [{ text: t('ok'), onPress: () => resolve(undefined) }]);
      return;
    }
    endReplacedRequest();
    endReplacedRequest = () => {
      if (!isCompleted && !isClosed) cancel();
    };
  });

const queueRequest = <Mode, Params>(sheet: Sheet<Mode, Params>, request: SignRequest<Mode, Params>) =>
  TransactionQueueService.getInstance().execTask(() => runRequest(sheet, request));

const signSheet: Sheet<SignMode, SignParams> = {
  screens: ['SignFlowModal', 'SignFlow'],
  open: (passProps) =>
    NavigationService.navigateWithoutThrottle({
      screen: 'SignFlowModal',
      childScreen: 'SignFlow',
      passProps,
    }),
  prepare: ({ signMode, signParams, previewParams, options }) => {
    checkRequestNetwork(signMode, signParams, previewParams);
    normalizeEthereumSignParams(signMode, signParams, previewParams, options);
    validateSignRequest(signMode, signParams, previewParams, options);
  },
};

const approveAndSwapSheet: Sheet<'', ApproveAndSwap> = {
  screens: ['SignApproveAndSwapFlowModal', 'SignApproveAndSwapFlow'],
  open: (passProps) =>
    NavigationService.navigateWithoutThrottle({
      screen: 'SignApproveAndSwapFlowModal',
      childScreen: 'SignApproveAndSwapFlow',
      passProps,
    }),
  prepare: ({ signParams, previewParams }) => checkApproveAndSwap(signParams, previewParams),
};

/** The entry of one sign mode; with a second one, a cold device signs in that. */
const signIn =
  <Params extends SignParams>(online: SignMode, offline: SignMode = online): SignEntry<Params> =>
  (signParams, previewParams, options = {}) =>
    queueRequest(signSheet, {
      signMode: options.isCold ? offline : online,
      signParams,
      previewParams,
      options,
    });

/** As above for messages, whose signer is the `address` that they name. */
function signMessageIn<Params extends SignParams>(online: SignMode, offline: SignMode): MessageEntry<Params> {
  const sign = signIn<Params>(online, offline);
  return (signParams, previewParams = {}, options) => {
    previewParams.from = signParams.address;
    return sign(signParams, previewParams, options);
  };
}

const signTransaction = signIn<TransactionParams>(signModes.onlineTransaction);
const signMessage = signIn<MessageParams>(signModes.onlinePersonalSign);

/** The one door to a signature: opens the signing sheet for one request at a time. */
export const signFlowService = {
  // Cold devices sign for Ethereum alone.
  ethereumSignTransaction: signIn<TransactionParams<'ETHEREUM'>>(
    signModes.onlineTransaction,
    signModes.offlineTransaction,
  ),
  ethereumPersonalSign: signMessageIn<MessageParams<'ETHEREUM'>>(
    signModes.onlinePersonalSign,
    signModes.offlinePersonalSign,
  ),
  ethereumSignAddColdWallet: signMessageIn<ProofParams>(
    signModes.onlineSignAddColdWallet,
    signModes.offlineSignAddColdWallet,
  ),
  bitcoinSignTransaction: signTransaction,
  litecoinSignTransaction: signTransaction,
  bitcoincashSignTransaction: signTransaction,
  eosSignTransaction: signTransaction,
  cosmosSignTransaction: signTransaction,
  tronSignTransaction: signTransaction,
  nervosSignTransaction: signTransaction,
  kusamaSignTransaction: signTransaction,
  polkadotSignTransaction: signTransaction,
  filecoinSignTransaction: signTransaction,
  tezosSignTransaction: signTransaction,
  substrateSignPayload: signTransaction,
  eosSignMessage: signMessage,
  tronSignMessage: signMessage,
  hide,
  holdSheet,
};

const signApproveAndSwap: SignEntry<ApproveAndSwap> = (signParams, previewParams, options = {}) =>
  queueRequest(approveAndSwapSheet, { signMode: '', signParams, previewParams, options });

/** The same for the sheet that approves a token and swaps it in one go. */
export const signApproveAndSwapFlowService = { ethereumSignApproveAndSwap: signApproveAndSwap, hide };
