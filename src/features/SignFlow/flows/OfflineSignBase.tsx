import { type ReactNode, useState } from 'react';
import type { ConfirmProps, SignFlowHandle, SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { RefusedRequest } from '@/features/SignFlow/previews/RefusedRequest';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { OfflineQRCode } from '@/features/SignFlow/steps/OfflineQRCode';
import { Password } from '@/features/SignFlow/steps/Password';
import { toPasswordProblem, toTask, useSigner } from '@/features/SignFlow/steps/useSigner';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { color } from '@/ui/style';
import type { Facts } from '@/wallet/signer/facts/facts';
import { readFactsOffline } from '@/wallet/signer/facts/readFacts';
import type { SealedOf } from '@/wallet/signer/sealed';
import type { FactsReading } from './useFacts';

interface Props {
  request: SignFlowRequest;
  /** What the wallet signs. */
  getSealed: (wallet: WalletRecord) => SealedOf;
  /** Without it the sheet opens with the password. There are no facts for a wallet that this phone doesn't have. */
  renderPreview?: (confirmProps: ConfirmProps, facts?: Facts) => ReactNode;
}

/** The wallet that signs what another device has asked for; without one the user is told why. */
function takeSigner({ wallet, isWatching, isTorvi }: SignFlowHandle): WalletRecord | undefined {
  if (wallet && !isWatching && !isTorvi) return wallet;
  if (!wallet) showAlert(null, t('address_wallet_unmatch'));
  else showAlert(null, t(isTorvi ? 'not_support_torvi_yet' : 'cannot_sign_with_watching_wallet'));
  return undefined;
}

/** What the wallet would sign; a scanned request can contradict itself. */
function readOffline(wallet: WalletRecord | undefined, getSealed: Props['getSealed']): FactsReading {
  try {
    return { facts: wallet && readFactsOffline(getSealed(wallet)) };
  } catch (error) {
    return { error: error as Error };
  }
}

/** The flow of a cold device: it signs a scanned request and shows the signature as a QR code. */
export function OfflineSignBase({ request, getSealed, renderPreview }: Props) {
  const flow = useSignFlow<'preview' | 'password' | 'offlineQRCode'>(
    request,
    renderPreview ? ['preview', 'password', 'offlineQRCode'] : ['password', 'offlineQRCode'],
  );
  const { wallet, index, jumpTo, goBack, close } = flow;
  const { options } = request;
  const sign = useSigner(flow);
  const [signature, setSignature] = useState('');

  const handlePreviewConfirm = () => {
    if (takeSigner(flow)) jumpTo('password');
  };

  const handlePasswordConfirm = async (password: string) => {
    const signer = takeSigner(flow);
    if (!signer) return undefined;
    const task = {
      getTask: () => toTask(getSealed(signer)),
      onSigned: (signResult: unknown) => {
        setSignature((signResult as { sign: string }).sign);
        jumpTo('offlineQRCode');
      },
    };
    return sign({ password }, task).then(() => undefined, toPasswordProblem);
  };

  const renderFacts = () => {
    const { facts, error } = readOffline(wallet, getSealed);
    if (error) return <RefusedRequest handleCancel={close} onRefuse={options._rejectFn} />;
    return renderPreview?.(
      { handleConfirm: handlePreviewConfirm, handleCancel: close, jumpTo, confirmColor: color.coldWallet },
      facts,
    );
  };

  const renderPassword = () => (
    <Password
      walletId={wallet?.id ?? ''}
      index={index}
      confirmText={t('signature')}
      confirmColor={color.coldWallet}
      right={null}
      handleConfirm={handlePasswordConfirm}
      handleCancel={goBack}
    />
  );

  /** The code hands the signature over. */
  const finish = () => (options.onSignComplete as (() => unknown) | undefined)?.();
  const renderOfflineQRCode = () => (
    <OfflineQRCode
      index={index}
      offlineScheme={signature}
      i18Text={options.i18Text?.offlineQRCode}
      handleConfirm={finish}
      handleCancel={() => jumpTo('password')}
    />
  );

  return (
    <SignFlowBase
      flow={flow}
      steps={{
        preview: renderFacts,
        password: renderPassword,
        offlineQRCode: renderOfflineQRCode,
      }}
    />
  );
}
