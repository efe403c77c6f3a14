import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedRow } from './DeedRow';
import { ForeignWords } from './ForeignWords';
import { PreviewFrame } from './PreviewFrame';

export function PreviewTronMsg(preview: PreviewProps) {
  const { facts, from, dappUrl, dappLogo, dappName } = preview;
  const [message] = facts?.deeds ?? [];
  const value = message?.kind === 'message' ? message.text : '';
  return (
    <PreviewFrame title={t('sign_tron_action')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      <RowLabel label={t('wallet')} value={from} />
      <DeedRow row={{ label: t('data'), value, as: 'text' }} />
      <ForeignWords name={dappName} />
    </PreviewFrame>
  );
}
