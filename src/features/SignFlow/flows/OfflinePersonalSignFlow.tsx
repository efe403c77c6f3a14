/*
 * Seals a scanned Ethereum message for the wallet at hand and draws its preview, while
 * `OfflineSignBase` runs the steps from preview through password to QR code.
 */
import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { isTypedDataMethod, sealMessage } from '@/wallet/signer/seal';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs a message that a watch wallet has shown to this cold device. */
export function OfflinePersonalSignFlow({ request, Preview }: SignFlowProps<MessageParams<'ETHEREUM'>>) {
  const { signParams, previewParams, options } = request;
  return (
    <OfflineSignBase
      request={request}
      getSealed={({ address, fileId }) => {
        // Runs for the facts whenever the preview is drawn and again after the password, so one
        // wallet must give the same seal both times. Address and file id come from that wallet,
        // not from the request.
        const data = signParams.message;
        const kind = isTypedDataMethod(options.signMethod) ? 'typedData' : 'message';
        return sealMessage({ chainType: 'ETHEREUM', address, fileId, data }, kind);
      }}
      renderPreview={(confirmProps, facts) => (
        <Preview
          {...previewParams}
          {...signParams}
          {...confirmProps}
          facts={facts}
          confirmText={t('personal_sign')}
          onRefuse={options._rejectFn}
        />
      )}
    />
  );
}
