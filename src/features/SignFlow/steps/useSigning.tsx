import { useRef, useState } from 'react';
import { is } from '@/base/is';
import { hardWalletService } from '@/features/HardWallet/hardWalletService';
import type { SignFlowHandle, Signing, SigningSource, SigningTask } from '@/features/SignFlow/flowTypes';
import { t, tt } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import type { SegWit } from '@/store/wallets/paths';
import { selectTorvi } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { color } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import type { SendParams } from '@/wallet/senders/sendParams';
import type { DevicePlace } from '@/wallet/signer/signer';
import { validateSignInput } from '@/wallet/signer/signInput';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import { handleBiometryAuthError, isKeyLost } from './biometryErrors';
import { getDerivedKey } from './derivedKey';
import { OnlineQRCode } from './OnlineQRCode';
import { OnlineQRReader } from './OnlineQRReader';
import { Password } from './Password';
import { alertError, checkNetwork, getSenderPreview, toPasswordProblem, useSigner } from './useSigner';

/** "canceled": the user left while the device was signing. */
type Status = 'initial' | 'signing' | 'sending' | 'canceled';

interface Prepared {
  wallet: WalletRecord;
  task: SigningTask;
  place: DevicePlace;
  preview: PreviewParams;
}

/** The road of a hardware wallet from the confirmed preview to the used signature. */
function useHardWallet(flow: SignFlowHandle, source: SigningSource) {
  const { getTask, symbol, decimal } = source;
  const [status, setShownStatus] = useState<Status>('initial');
  const latestStatus = useRef<Status>('initial');
  const isConnecting = useRef(false);
  const { request, wallet, setCloseGuard } = flow;
  const { signMode, options } = request;

  const setStatus = (next: Status) => {
    latestStatus.current = next;
    setShownStatus(next);
  };
  const askToLeave = (close: () => void) =>
    showAlert(t('exit_the_signature'), t('please_exit_the_torvi_confirmation'), [
      { text: t('cancel'), style: 'cancel' },
      {
        text: t('confirm'),
        onPress: () => {
          if (latestStatus.current === 'signing') setStatus('canceled');
          close();
        },
      },
    ]);

  async function fail(error: unknown) {
    setStatus('initial');
    if (!flow.isClosing()) await signFlowService.hide();
    const { key, message } = error as { key?: string; message?: string };
    Toast.info(tt(key ?? message));
  }

  async function signOnDevice({ task, place, preview }: Prepared) {
    const { signParams } = task;
    setStatus('signing');
    setCloseGuard(askToLeave);
    const answer = await task.signOnDevice(place).then(
      (signResult) => ({ signResult }),
      (error) => ({ error }),
    );
    setCloseGuard(null);
    // Whatever the device answers once the user has left belongs to no request any more.
    if (latestStatus.current === 'canceled' || flow.isClosing()) return;
    if ('error' in answer) return fail(answer.error);

    setStatus('sending');
    try {
      const merged = { ...signParams, ...preview, rawSignParams: { ...signParams } };
      await options.onSignComplete?.(answer.signResult, merged, true);
    } catch (error) {
      await fail(error);
    }
  }

  async function prepare(): Promise<Prepared> {
    if (!wallet) throw new Error('can_not_find_wallet');
    const { chainType, segWit } = wallet;
    const task = await getTask();
    if (!task) throw new Error('invalid_chainType');
    const { signParams } = task;
    checkNetwork(flow, signParams);
    const preview = { ...getSenderPreview(flow), decimal, symbol };
    const place = {
      path: String(getHWPath({ chainType, segWit: segWit as SegWit | undefined })),
      network: getNetwork(),
      shownFee: is.string(preview.fee) ? preview.fee : undefined,
    };
    validateSignInput(signMode, signParams, preview, ['password', ...(options.skipValidFields ?? [])]);
    return { wallet, task, place, preview };
  }

  async function confirm() {
    if (isConnecting.current || latestStatus.current !== 'initial') return;
    isConnecting.current = true;
    try {
      const prepared = await prepare();
      const { wallet: signer } = prepared;
      Toast.loading(t('connecting'));
      const isReady = await hardWalletService
        .connectWithCheck(selectTorvi(signer.fileId ?? ''), signer.chainType)
        .catch(async (error) => {
          await Toast.hide();
          hardWalletService.alertError(error);
          return null;
        });
      if (isReady !== null) await Toast.hide();
      if (isReady && !flow.isClosing()) void signOnDevice(prepared);
    } catch (error) {
      alertError(error);
    } finally {
      isConnecting.current = false;
    }
  }

  return { isAtWork: status === 'signing' || status === 'sending', confirm };
}

/** What the online flows share once the user has confirmed the preview. */
export function useSigning(flow: SignFlowHandle, source: SigningSource): Signing {
  const { request, wallet, isWatching, isTorvi, jumpTo, goBack, close, index } = flow;
  const { previewParams, options } = request;
  const { getTask, getOnlineUrlScheme, symbol, decimal } = source;
  const sign = useSigner(flow);
  const hardWallet = useHardWallet(flow, source);
  const isBusy = useRef(false);

  const latest = useRef(flow);
  latest.current = flow;

  const task = {
    getTask,
    onSigned: (signResult: unknown, signParams: SendParams) =>
      options.onSignComplete?.(signResult, {
        ...signParams,
        ...getSenderPreview(flow),
        symbol,
        decimal,
        rawSignParams: { ...signParams },
      }),
  };

  async function confirmWithBiometry(signer: WalletRecord) {
    if (isBusy.current) return;
    isBusy.current = true;
    // The prompt doesn't keep the user from leaving, or from choosing another sender.
    const isAwaited = () => !flow.isClosing() && latest.current.wallet?.id === signer.id;
    const tellError = (error: unknown) => {
      const askPassword = () => latest.current.jumpTo('password');
      if (isAwaited()) handleBiometryAuthError(error, askPassword, () => latest.current.close(), signer);
    };
    try {
      const derivedKey = await getDerivedKey(signer).catch(tellError);
      if (!derivedKey || !isAwaited()) return;
      // The password may have been changed since the key was derived from it.
      await sign({ password: '', derivedKey }, task).catch((error) =>
        isKeyLost(error) ? tellError(error) : alertError(error),
      );
    } finally {
      isBusy.current = false;
    }
  }

  const handlePreviewConfirm = () => {
    if (hardWallet.isAtWork) return;
    if (isTorvi) void hardWallet.confirm();
    else if (isWatching) jumpTo('onlineQRCode');
    else if (wallet?.enableDK) void confirmWithBiometry(wallet);
    else jumpTo('password');
  };

  const handleScanned = async (signResult: { sign: string }) => {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      const asked = await getTask();
      if (!asked) throw new Error('invalid_chainType');
      if (flow.isClosing()) return;
      const { signParams } = asked;
      const { onScanned = options.onSignComplete } = source;
      await onScanned?.(signResult, {
        ...signParams,
        ...previewParams,
        symbol,
        decimal,
        rawSignParams: { ...signParams },
      });
    } catch (error) {
      alertError(error);
    } finally {
      isBusy.current = false;
    }
  };

  return {
    handlePreviewConfirm,
    getPreviewProps: (confirmText) => ({
      handleConfirm: handlePreviewConfirm,
      handleCancel: close,
      jumpTo,
      confirmColor: isWatching ? color.coldWallet : color.secondery3,
      confirmText: isTorvi
        ? t(hardWallet.isAtWork ? 'please_confirm_signing_on_torvi' : 'sign_by_torvi')
        : confirmText,
      loading: hardWallet.isAtWork,
    }),
    renderPassword: () => (
      <Password
        walletId={wallet?.id ?? ''}
        index={index}
        confirmText={t('confirm')}
        handleConfirm={(password) => sign({ password }, task).then(() => undefined, toPasswordProblem)}
        handleCancel={goBack}
      />
    ),
    renderOnlineQRCode: () => (
      <OnlineQRCode
        schemeString={getOnlineUrlScheme?.()}
        index={index}
        i18Text={options.i18Text?.onlineQRCode}
        handleConfirm={() => jumpTo('onlineQRReader')}
        handleCancel={() => jumpTo('preview')}
      />
    ),
    renderOnlineQRReader: () => (
      <OnlineQRReader
        i18Text={options.i18Text?.onlineQRReader}
        handleConfirm={handleScanned}
        handleCancel={() => jumpTo('onlineQRCode')}
      />
    ),
  };
}
