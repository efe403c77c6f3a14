import { useState } from 'react';
import { isEthereum } from '@/base/chainTypes';
import { isolateText, textOf } from '@/base/text';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { isContainZWSP } from '@/features/Transfer/receiver/domains';
import { t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { Separator } from '@/ui/elements/Separator';
import { type Deed, type Facts, formatAmount, type Payment } from '@/wallet/signer/facts/facts';
import { getCoin } from '@/wallet/signRequest/coin';
import { AmountLine } from './AmountLine';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedRows, formatAddress } from './DeedRows';
import { ForeignWords } from './ForeignWords';
import { describeFee } from './fees';
import { getLabelWidth } from './labelWidth';
import { PreviewFrame } from './PreviewFrame';
import { RiskBanner } from './RiskBanner';
import { Warning } from './Warning';

const LABELS = ['order_info', 'payee_address', 'payer_address', 'miner_fee', 'memo'];

/** A plain payment stands in large figures. Pieces of collections, and what others pay, have rows that say so. */
const isPlain = (deed: Deed): deed is Payment =>
  deed.kind === 'payment' && deed.tokenId === undefined && !deed.from;

interface Headline {
  amount?: string;
  symbol?: string;
  receiver?: string;
  /** What the large figures leave to tell. */
  others: Deed[];
}

function getHeadline(preview: PreviewProps, { deeds }: Facts): Headline {
  const main = deeds.find(isPlain);
  if (main) {
    const { asset, amount, to } = main;
    return {
      amount: formatAmount(asset, amount),
      symbol: asset.symbol,
      receiver: to,
      others: deeds.filter((deed) => deed !== main),
    };
  }
  const call = deeds.find((deed) => deed.kind === 'call');
  if (call) return { amount: '0', symbol: getCoin(preview).symbol, receiver: call.contract, others: deeds };
  // The app's own form knows what its action costs.
  const { amount, symbol, to, isForeign } = preview;
  if (isForeign || amount === undefined || deeds.some(({ kind }) => kind !== 'action'))
    return { others: deeds };
  return { amount: String(amount), symbol, receiver: to ?? undefined, others: deeds };
}

/** A transfer of a coin or a token on any chain, or another call that a page asks for. */
export function PreviewTransfer(preview: PreviewProps) {
  const { chainType, chainId, from = '', contractAddress = '', isForeign } = preview;
  const facts = preview.facts ?? { deeds: [] };
  const [width] = useState(() => getLabelWidth(LABELS.map((label) => t(label))));
  const { amount, symbol, receiver, others } = getHeadline(preview, facts);
  const contract = facts.deeds.find(isPlain)?.asset.contract;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: contract ?? contractAddress }),
  );
  const fee = describeFee(preview, token ?? {});
  const canSwitch = Boolean(preview.senderCustomizable);
  const ownPurpose = isForeign ? '' : isolateText(textOf(preview.orderInfo));
  const purpose = ownPurpose || (symbol && t('transfer_$symbol', { symbol }));
  const { memo } = facts;

  return (
    <PreviewFrame title={t('pay_detail')} preview={preview} isConfirmDisabled={token?.transferable === false}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} />
      <RiskBanner message={token?.message} messageType={token?.messageType} />
      {amount === undefined ? null : <AmountLine amount={amount} symbol={symbol} />}
      {purpose ? <RowLabel label={t('order_info')} width={width} value={purpose} /> : null}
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
      {contract && !token ? <RowLabel label={t('contract')} width={width} value={contract} /> : null}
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
