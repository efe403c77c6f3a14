import equal from 'fast-deep-equal';
import { formatMsgType, formatMsgValue, formatMultiFee } from '@/chains/cosmos/format';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getSigned } from '@/features/SignFlow/previews/coin';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { t, tt } from '@/i18n/translate';
import { type ActionGroup, ActionPanel } from './ActionPanel';
import { DAppInfoCard } from './DAppInfoCard';
import { PreviewFrame } from './PreviewFrame';
import { RefusedRequest } from './RefusedRequest';

interface Message {
  /** In the newer and in the older encoding. */
  typeUrl?: string;
  type?: string;
  value?: Record<string, unknown>;
}

/** The newer encoding joins the words of a name. */
const toLabel = (name: string) => tt(name.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`));

const describeMessage = ({ typeUrl, type = '', value }: Message): ActionGroup => ({
  title: formatMsgType(typeUrl ?? type),
  rows: Object.entries(value ?? {}).map(([name, member]) => [toLabel(name), formatMsgValue(member)]),
});

export function PreviewCosmosMsg(preview: PreviewProps) {
  const { msgs = preview.msgs, fee, memo } = getSigned(preview);
  if (preview.msgs && !equal(msgs, preview.msgs)) return <RefusedRequest {...preview} />;
  return (
    <PreviewFrame title={t('sign_cosmos_action')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} desc={preview.dappName} />
      <ActionPanel groups={((msgs ?? []) as Message[]).map(describeMessage)}>
        {memo ? <RowLabel label={t('memo')} value={String(memo)} /> : null}
        <RowLabel label={t('fee')} value={formatMultiFee(fee as Parameters<typeof formatMultiFee>[0])} />
      </ActionPanel>
    </PreviewFrame>
  );
}
