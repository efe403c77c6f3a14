import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import {
  type Deed,
  type Facts,
  formatAmount,
  formatFeeLimit,
  formatPayment,
  type Payment,
} from '@/wallet/signer/facts/facts';
import { AmountLine } from './AmountLine';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedPanel } from './DeedPanel';
import { DeedRows } from './DeedRows';
import { ForeignWords } from './ForeignWords';
import { PreviewFrame } from './PreviewFrame';
import { PreviewTronApprove } from './PreviewTronApprove';

/** A page sets how much the contracts that it calls may burn. */
const renderEnd = ({ fee, memo }: Facts) => (
  <>
    {fee ? <RowLabel label={t('miner_fee')} value={`0 ~ ${formatFeeLimit(fee)}`} /> : null}
    {memo ? <RowLabel label={t('memo')} value={memo} /> : null}
  </>
);

function PreviewOther({ preview, facts }: { preview: PreviewProps; facts: Facts }) {
  return (
    <PreviewFrame title={t('sign_tron_action')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} />
      <DeedPanel facts={facts} chainType={preview.chainType} />
      {renderEnd(facts)}
      <ForeignWords name={preview.dappName} />
    </PreviewFrame>
  );
}

interface TransferProps {
  preview: PreviewProps;
  facts: Facts;
  payment: Payment;
  /** Go along with it. */
  coins: Payment[];
}

function PreviewTronTransfer({ preview, facts, payment, coins }: TransferProps) {
  const { asset, amount, tokenId, from = preview.from, to } = payment;
  const { symbol } = asset;
  const piece = amount === '1' ? `${symbol}: #${tokenId}` : formatPayment(payment);
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} />
      <AmountLine amount={tokenId ? '0' : formatAmount(asset, amount)} symbol={tokenId ? 'TRX' : symbol} />
      <RowLabel label={t('order_info')} value={tokenId ? piece : t('transfer_$symbol', { symbol })} />
      <RowLabel label={t('payee_address')} value={to} />
      <RowLabel label={t('payer_address')} value={from} />
      {coins.map((coin) => (
        <DeedRows key={coin.asset.symbol} deed={coin} chainType={preview.chainType} />
      ))}
      {renderEnd(facts)}
      <ForeignWords name={preview.dappName} />
    </PreviewFrame>
  );
}

/** The coins that a call of a token takes along; nothing where the transaction does something else besides. */
function findCoins([first, ...others]: Deed[]): Payment[] | undefined {
  const contract = first && 'asset' in first ? first.asset.contract : undefined;
  const coins = others.filter(
    (deed): deed is Payment => deed.kind === 'payment' && deed.to === contract && !deed.from,
  );
  return coins.length === others.length ? coins : undefined;
}

/** A Tron transaction that a page has built. */
export function PreviewTronAction(preview: PreviewProps) {
  const { facts = { deeds: [] } } = preview;
  const [deed] = facts.deeds;
  const coins = findCoins(facts.deeds);
  if (coins && deed?.kind === 'right') {
    return <PreviewTronApprove preview={preview} facts={facts} coins={coins} right={deed} />;
  }
  if (coins && deed?.kind === 'payment') {
    return <PreviewTronTransfer preview={preview} facts={facts} coins={coins} payment={deed} />;
  }
  return <PreviewOther preview={preview} facts={facts} />;
}
