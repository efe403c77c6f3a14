import { isEos, isTron } from '@/base/chainTypes';
import { CASE_IDS } from '@/base/codes/caseIds';
import { encodeUrlScheme } from '@/base/codes/scheme';
import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import { t } from '@/i18n/translate';
import type { SignParams } from '@/wallet/signRequest/signRequest';

/** Signs a message or typed data; for a watch wallet a cold device does. */
export function OnlinePersonalSignFlow({ request, Preview }: SignFlowProps) {
  const flow = useSignFlow(request, ['preview', 'password', 'onlineQRCode', 'onlineQRReader']);
  const { signParams, previewParams, options } = request;
  const { chainType, address, isHex, publicKey, useTronHeader } = signParams;
  const message = signParams.message as string;

  const signing = useSigning(flow, {
    getSignParams: (): SignParams => ({
      chainType,
      id: flow.wallet?.fileId,
      address,
      data: message,
      isHex,
      ...(isEos(chainType) && { publicKey }),
      ...(isTron(chainType) && { useTronHeader }),
    }),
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
