import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { ActionPanel } from './ActionPanel';
import { PreviewFrame } from './PreviewFrame';
import { RefusedRequest } from './RefusedRequest';

export function PreviewTronMsg(preview: PreviewProps) {
  const { from, msg, message = msg } = preview;
  if (msg !== undefined && msg !== message) return <RefusedRequest preview={preview} />;
  const rows: [string, unknown][] = [
    [t('wallet'), from],
    [t('data'), message],
  ];
  return (
    <PreviewFrame title={t('sign_tron_action')} preview={preview}>
      <ActionPanel groups={[{ title: '', rows }]} />
    </PreviewFrame>
  );
}
