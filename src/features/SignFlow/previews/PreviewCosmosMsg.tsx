import { formatMultiFee } from '@/chains/cosmos/format';
import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedPanel } from './DeedPanel';
import { ForeignWords } from './ForeignWords';
import { getSignedFee } from './fees';
import { PreviewFrame } from './PreviewFrame';

/** The messages of a Cosmos transaction that a page has built. */
export function PreviewCosmosMsg(preview: PreviewProps) {
  const { chainType, facts = { deeds: [] } } = preview;
  const fee = getSignedFee(preview) as Parameters<typeof formatMultiFee>[0];
  return (
    <PreviewFrame title={t('sign_cosmos_action')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} />
      <DeedPanel facts={facts} chainType={chainType} />
      <RowLabel label={t('fee')} value={formatMultiFee(fee)} />
      {facts.memo ? <RowLabel label={t('memo')} value={facts.memo} /> : null}
      <ForeignWords name={preview.dappName} />
    </PreviewFrame>
  );
}
