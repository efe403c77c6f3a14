import { useRef } from 'react';
import { isChecksumEqual } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { toFailureText } from '@/chains/failures/failureText';
import type { SignFlowHandle, SigningSource, SigningTask } from '@/features/SignFlow/flowTypes';
import { t, tt } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { isSameChainId } from '@/store/wallets/walletNetwork';
import { showAlert } from '@/ui/dialog/showAlert';
import { Toast } from '@/ui/toast/Toast';
import type { SendParams } from '@/wallet/senders/sendParams';
import type { SealedOf } from '@/wallet/signer/sealed';
import { signByMode, signHW } from '@/wallet/signer/signer';
import { type Authentication, validateSignInput } from '@/wallet/signer/signInput';
import { isTransactionMode, type PreviewParams } from '@/wallet/signRequest/signRequest';

/** The shown fields, for the sender that the user has chosen. */
export function getSenderPreview({ request, wallet, network }: SignFlowHandle): PreviewParams {
  const { previewParams, signParams } = request;
  const { chainType } = signParams;
  const from = wallet?.address ?? previewParams.from;
  if (!wallet || !isEthereum(chainType) || isChecksumEqual(chainType, from, previewParams.from)) {
    return { ...previewParams, from };
  }
  const { chainId } = network;
  const coinId = genAssetTokenId({
    chainId,
    chainType,
    walletAddress: wallet.address,
    tokenAddress: ADDRESS_ETH,
  });
  const { balance, ...coin } = previewParams.feeToken ?? {};
  return { ...previewParams, from, feeToken: selectAssetTokenById(coinId) ?? coin };
}

/** Whatever happened since the sheet opened: nothing is signed for another network than the one it showed. */
export function checkNetwork({ request, wallet, network }: SignFlowHandle, signParams: SendParams): void {
  if (!isTransactionMode(request.signMode)) return;
  const { chainType, chainId } = signParams;
  const isBound = isEthereum(chainType)
    ? isEqualChainId(chainId, network.chainId)
    : isSameChainId(selectNetworkByWallet(wallet).chainId, network.chainId);
  if (!isBound) throw new Error('network_not_match');
}

export const alertError = (error: unknown): void => {
  const { key } = error as { key?: string };
  showAlert(null, key ? tt(key) : toFailureText(error));
};

/** What a password step shows itself; other failures are told in a dialog. */
export function toPasswordProblem(error: unknown): string | undefined {
  if ((error as Error).message === 'password_incorrect') return t('password_incorrect');
  alertError(error);
  return undefined;
}

export const toTask = (sealed: SealedOf): SigningTask => ({
  signParams: { ...sealed.request },
  sign: (authentication) => signByMode(sealed, authentication),
  signOnDevice: (place) => signHW(sealed, place),
});

interface Task extends Pick<SigningSource, 'getTask'> {
  /** Gets the signature and the fields that were signed, which hold no authentication. */
  onSigned: (signResult: unknown, signParams: SendParams) => unknown;
}

/**
 * Gives the function that signs with a key of this phone. It shows its progress and rejects with what went
 * wrong. While one signature is being made or used a second call does nothing, and a signature that comes
 * after the user has left the step, or the sheet has begun to close, is dropped.
 */
export function useSigner(flow: SignFlowHandle) {
  const isBusy = useRef(false);
  const latest = useRef(flow);
  latest.current = flow;

  async function makeSignature(authentication: Authentication, { getTask }: Task) {
    const { request } = latest.current;
    const { signMode, options } = request;
    const task = await getTask();
    if (!task) throw new Error('invalid_chainType');
    const { signParams } = task;
    checkNetwork(latest.current, signParams);
    validateSignInput(signMode, { ...signParams, ...authentication }, getSenderPreview(latest.current), [
      ...(options.skipValidFields ?? []),
      ...(authentication.derivedKey ? (['password'] as const) : []),
    ]);
    return { signResult: await task.sign(authentication), signParams };
  }

  return async (authentication: Authentication, task: Task): Promise<void> => {
    if (isBusy.current || flow.isClosing()) return;
    isBusy.current = true;
    const { step } = latest.current;
    const isWithdrawn = () => flow.isClosing() || latest.current.step !== step;
    try {
      Toast.loading(t('signing'));
      const signed = await makeSignature(authentication, task)
        .finally(() => Toast.hide())
        .catch((error) => {
          if (!isWithdrawn()) throw error;
        });
      if (signed && !isWithdrawn()) await task.onSigned(signed.signResult, signed.signParams);
    } finally {
      isBusy.current = false;
    }
  };
}
