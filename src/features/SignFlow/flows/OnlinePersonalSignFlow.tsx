import { useMemo } from 'react';
import { CASE_IDS } from '@/base/codes/caseIds';
import { encodeUrlScheme } from '@/base/codes/scheme';
import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { toTask } from '@/features/SignFlow/steps/useSigner';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import { t } from '@/i18n/translate';
import { isTypedDataMethod, sealMessage } from '@/wallet/signer/seal';
import { getSignMessage } from '@/wallet/signer/signParameters';
import { useFacts } from './useFacts';

/** Signs a message or typed data; for a watch wallet a cold device does. */
export function OnlinePersonalSignFlow({ request, Preview }: SignFlowProps) {
  const flow = useSignFlow(request, ['preview', 'password', 'onlineQRCode', 'onlineQRReader']);
  const { signParams, previewParams, options } = request;
  const { chainType, address, message } = signParams;
  const { wallet } = flow;
  const sealed = useMemo(() => {
    const asked = getSignMessage(signParams, wallet?.fileId);
    return asked && sealMessage(asked, isTypedDataMethod(options.signMethod) ? 'typedData' : 'message');
  }, [signParams, wallet?.fileId, options.signMethod]);
  const { facts } = useFacts(sealed);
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

  return (
    <SignFlowBase
      flow={flow}
      steps={{
        preview: () => (
          <Preview
            {...previewParams}
            {...signParams}
            facts={facts}
            {...signing.getPreviewProps(t('confirm'))}
            onRefuse={options._rejectFn}
          />
        ),
        password: signing.renderPassword,
        onlineQRCode: signing.renderOnlineQRCode,
        onlineQRReader: signing.renderOnlineQRReader,
      }}
    />
  );
}
