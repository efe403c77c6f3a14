import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs a message that a watch wallet has shown to this cold device. */
export function OfflinePersonalSignFlow({ request, Preview }: SignFlowProps) {
  const { signParams, previewParams, options } = request;
  const { chainType } = signParams;
  return (
    <OfflineSignBase
      request={request}
      getSignParams={({ fileId }) => ({ chainType, id: fileId, data: signParams.message as string })}
      renderPreview={(confirmProps) => (
        <Preview
          {...previewParams}
          {...signParams}
          {...confirmProps}
          signMethod={options.signMethod}
          confirmText={t('personal_sign')}
          onRefuse={options._rejectFn}
        />
      )}
    />
  );
}
