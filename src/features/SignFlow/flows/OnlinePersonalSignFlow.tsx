/*
 * Seals the request's message, reads facts from that seal and lets the user confirm a preview
 * built on them. The one sealed value feeds both `useFacts` and, through `getTask`, the signing,
 * so the facts on the sheet belong to what gets signed. `useSigning` takes over at the
 * confirmation and draws the password and QR steps; the URL scheme built here carries the message
 * to a cold device.
 */
import { useMemo } from 'react';
import { CASE_IDS } from '@/base/codes/caseIds';
import { encodeUrlScheme } from '@/base/codes/scheme';
import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { RefusedRequest } from '@/features/SignFlow/previews/RefusedRequest';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { useSecurityGate } from '@/features/SignFlow/security/useSecurityGate';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { toTask } from '@/features/SignFlow/steps/useSigner';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import { t } from '@/i18n/translate';
import { isTypedDataMethod, sealMessage } from '@/wallet/signer/seal';
import { getSignMessage } from '@/wallet/signer/signParameters';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import { useFacts } from './useFacts';

/** Signs a message or typed data; for a watch wallet a cold device does. */
export function OnlinePersonalSignFlow({ request, Preview }: SignFlowProps<MessageParams>) {
  const flow = useSignFlow(request, ['preview', 'password', 'onlineQRCode', 'onlineQRReader']);
  const { signParams, previewParams, options } = request;
  const { chainType, address, message } = signParams;
  const { wallet } = flow;
  // Kept across renders and made anew when the request's fields or the wallet's `fileId` change,
  // as they can after a switch of wallet.
  const sealed = useMemo(() => {
    const asked = getSignMessage(signParams, previewParams, wallet?.fileId);
    return asked && sealMessage(asked, isTypedDataMethod(options.signMethod) ? 'typedData' : 'message');
  }, [signParams, previewParams, wallet?.fileId, options.signMethod]);
  const { facts, error } = useFacts(sealed);
  const securityGate = useSecurityGate(flow, facts);
  const signing = useSigning(flow, {
    getTask: () => sealed && toTask(sealed),
    getOnlineUrlScheme: () =>
      encodeUrlScheme({
        protocol: chainType.toLowerCase(),
        userCaseId: CASE_IDS.sign.id,
        subUserCaseId: CASE_IDS.sign.subs.personalSign,
        targetAddress: address,
        params: { message, signMethod: options.signMethod },
      }),
  });

  const renderPreview = () => {
    // The error comes first: a failed reading that leaves no facts would otherwise show as loading
    // for good. Without a seal there are no facts to wait for, so the preview can appear without
    // them.
    if (error) return <RefusedRequest handleCancel={flow.close} onRefuse={options._rejectFn} />;
    if (sealed && !facts) return <PreviewLoading handleCancel={flow.close} />;
    if (securityGate) return securityGate;
    // Later spreads win: a request field named `handleConfirm` can't replace the real handler.
    return (
      <Preview
        {...previewParams}
        {...signParams}
        facts={facts}
        isForeign={Boolean(options.asker)}
        {...signing.getPreviewProps(t('confirm'))}
        onRefuse={options._rejectFn}
      />
    );
  };

  return (
    <SignFlowBase
      flow={flow}
      steps={{
        preview: renderPreview,
        password: signing.renderPassword,
        onlineQRCode: signing.renderOnlineQRCode,
        onlineQRReader: signing.renderOnlineQRReader,
      }}
    />
  );
}
