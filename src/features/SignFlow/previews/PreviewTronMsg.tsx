import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { ActionPanel } from './ActionPanel';
import { DAppInfoCard } from './DAppInfoCard';
import { PreviewFrame } from './PreviewFrame';
import type { DappInfo } from './PreviewTronAction';
import { RefusedRequest } from './RefusedRequest';

export function PreviewTronMsg(preview: PreviewProps) {
  const { from, msg, message = msg } = preview;
  if (msg !== undefined && msg !== message) return <RefusedRequest {...preview} />;
  const { dappUrl, dappName, dappLogo } = (preview.dappInfo ?? {}) as DappInfo;
  const rows: [string, unknown][] = [
    [t('wallet'), from],
    [t('data'), message],
  ];
  return (
    <PreviewFrame title={t('sign_tron_action')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} desc={dappName} />
      <ActionPanel groups={[{ title: '', rows }]} />
    </PreviewFrame>
  );
}
