import { useState } from 'react';
import { isEthereum } from '@/base/chainTypes';
import { isolateText, textOf } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { isContainZWSP } from '@/features/Transfer/receiver/domains';
import { type TextKey, t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { Separator } from '@/ui/elements/Separator';
import type { Deed, Facts } from '@/wallet/signer/facts/facts';
import { getCoin } from '@/wallet/signRequest/coin';
import { AmountLine } from './AmountLine';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedRows } from './DeedRows';
import { describeToldToken, formatAddress } from './describeDeed';
import { ForeignWords } from './ForeignWords';
import { describeFee } from './fees';
import { getHeadline, type Headline } from './headline';
import { getLabelWidth } from './labelWidth';
import { PreviewFrame } from './PreviewFrame';
import { RiskBanner } from './RiskBanner';
import { Warning } from './Warning';

const LABELS: TextKey[] = ['order_info', 'payee_address', 'payer_address', 'miner_fee', 'memo'];

/** The app's own form knows what its action costs, where no payment says it. */
function describeOwnAction(preview: PreviewProps, headline: Headline): Headline {
  const { amount, symbol, to, isForeign } = preview;
  const isOwnAction = !isForeign && headline.others.every(({ kind }) => kind === 'action');
  if (headline.amount !== undefined || amount === undefined || !isOwnAction) return headline;
  return { ...headline, amount: String(amount), symbol, receiver: to ?? undefined };
}

/** A new Tezos account has to publish its key: the form adds that step to the first payment by itself. */
const isOwnStep = (deed: Deed, { isForeign }: PreviewProps) =>
  !isForeign && deed.kind === 'action' && deed.name === 'tezos_reveal';

/** A transfer of a coin or a token on any chain, or another call that a page asks for. */
export function PreviewTransfer(preview: PreviewProps) {
  const { chainType, chainId, from = '', contractAddress = '', isForeign } = preview;
  const { deeds = [], ...facts }: Partial<Facts> = preview.facts ?? {};
  const [width] = useState(() => getLabelWidth(LABELS.map((label) => t(label))));
  const headline = getHeadline(
    { deeds: deeds.filter((deed) => !isOwnStep(deed, preview)) },
    getCoin(preview).symbol,
  );
  const { amount, symbol, receiver, payment, others } = describeOwnAction(preview, headline);
  const contract = payment?.asset.contract;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: contract ?? contractAddress }),
  );
  const fee = describeFee(preview, token ?? {});
  const canSwitch = Boolean(preview.senderCustomizable);
  const ownPurpose = isForeign ? '' : isolateText(textOf(preview.orderInfo));
  const purpose = ownPurpose || (payment && symbol && t('transfer_$symbol', { symbol }));
  const { memo } = facts;

  return (
    <PreviewFrame title={t('pay_detail')} preview={preview} isConfirmDisabled={token?.transferable === false}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} />
      <RiskBanner message={token?.message} messageType={token?.messageType} />
      {amount === undefined ? null : <AmountLine amount={amount} symbol={symbol} />}
      {purpose ? <RowLabel label={t('order_info')} width={width} value={purpose} numberOfLines={2} /> : null}
      {amount === undefined ? null : (
        <RowLabel
          label={t('payee_address')}
          width={width}
          value={receiver ? formatAddress(receiver, chainType) : '-'}
        >
          {isEthereum(chainType) && isContainZWSP(preview.rawAddress) ? (
            <Warning text={t('zwsp_text')} />
          ) : null}
        </RowLabel>
      )}
      {contract && (!token || token.isMisnamed) ? (
        <RowLabel label={t('contract')} width={width} value={describeToldToken(payment) ?? contract} />
      ) : null}
      {others.map((deed, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: deeds have their places
        <DeedRows key={index} deed={deed} chainType={chainType} width={width} receiver={receiver} />
      ))}
      <RowAction
        label={t('payer_address')}
        width={width}
        value={formatAddress(from, chainType)}
        detail={canSwitch ? preview.walletName : undefined}
        onPress={canSwitch ? () => preview.jumpTo('walletSwitcher') : undefined}
      />
      {fee ? (
        <>
          <Separator />
          <RowAction label={t('miner_fee')} width={width} {...fee} />
        </>
      ) : null}
      {memo ? (
        <>
          <Separator />
          <RowLabel label={t('memo')} width={width} value={memo} />
        </>
      ) : null}
      {isForeign ? <ForeignWords width={width} name={preview.dappName} purpose={preview.orderInfo} /> : null}
    </PreviewFrame>
  );
}
