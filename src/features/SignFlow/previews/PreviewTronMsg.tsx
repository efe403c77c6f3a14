import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { ActionPanel } from './ActionPanel';
import { DAppInfoCard } from './DAppInfoCard';
import { ForeignWords } from './ForeignWords';
import { PreviewFrame } from './PreviewFrame';

export function PreviewTronMsg(preview: PreviewProps) {
  const { facts, from, dappUrl, dappLogo, dappName } = preview;
  const [message] = facts?.deeds ?? [];
  const rows: [string, unknown][] = [
    [t('wallet'), from],
    [t('data'), message?.kind === 'message' ? message.text : ''],
  ];
  return (
    <PreviewFrame title={t('sign_tron_action')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      <ActionPanel groups={[{ title: '', rows }]}>
        <ForeignWords name={dappName} />
      </ActionPanel>
    </PreviewFrame>
  );
}
