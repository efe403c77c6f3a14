/*
 * Draws the confirmation sheets for two EOS resource actions, a RAM trade and a refund. Both
 * components first pass their preview through readSigned, which takes the payment or the action's
 * own members from the facts. What the facts yield goes first, and the preview's fields fill in
 * only where there is no payment. The amount then goes to the large line and everything else to
 * measured rows.
 */
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { findPayments, formatAmount } from '@/wallet/signer/facts/facts';
import { AmountLine } from './AmountLine';
import { type MeasuredRow, MeasuredRows } from './MeasuredRows';
import { PreviewFrame } from './PreviewFrame';

// Only the app's own pages open these: they know what an action will bring that names no coins itself.

/** What moves, and the members of an action that moves none. */
function readSigned({ facts = { deeds: [] } }: PreviewProps) {
  // Both are undefined when the facts hold no deeds, which is also what a preview without facts
  // gets through the default above.
  const [payment] = findPayments(facts);
  const [deed] = facts.deeds;
  // Rows are label and value pairs, so they turn into a lookup such as members.bytes. A deed of
  // another kind gives an empty object, and every member then reads as undefined.
  const members = Object.fromEntries(deed?.kind === 'action' ? deed.rows : []);
  // The amount stays undefined without a payment, so that the callers' own fallbacks apply.
  return { payment, amount: payment && formatAmount(payment.asset, payment.amount), members };
}

const describeOrder = ({ orderInfo, symbol }: PreviewProps): MeasuredRow => ({
  label: t('order_info'),
  value: String(orderInfo || t('transfer_$symbol', { symbol })),
});

const describeMemo = ({ facts }: PreviewProps): MeasuredRow[] =>
  facts?.memo ? [{ label: t('memo'), value: facts.memo }] : [];

/** Buys or sells RAM. */
export function PreviewEOSRam(preview: PreviewProps) {
  const { symbol = '' } = preview;
  const { payment, amount, members } = readSigned(preview);
  // The signed side is exact and the other side is an estimate: a payment fixes the coins, so the
  // bytes are estimated, and without one it is the reverse.
  const estimate = payment
    ? { label: t('estimate_bytes'), value: `${preview.bytes} Bytes` }
    : { label: t('estimate_amount'), value: `${preview.previewAmount} ${symbol}` };
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <AmountLine amount={amount ?? members.bytes ?? ''} symbol={payment?.asset.symbol ?? 'Bytes'} />
      <MeasuredRows
        rows={[
          describeOrder(preview),
          { label: t('payee_address'), value: payment?.to ?? members.account },
          estimate,
          ...describeMemo(preview),
        ]}
      />
    </PreviewFrame>
  );
}

/** Gets staked coins back: they go to the account that signs. */
export function PreviewEOSRefund(preview: PreviewProps) {
  const { from, symbol } = preview;
  const { payment, amount = String(preview.amount) } = readSigned(preview);
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <AmountLine amount={amount} symbol={payment?.asset.symbol ?? symbol} />
      <MeasuredRows
        rows={[
          describeOrder(preview),
          { label: t('payee_address'), value: payment?.to ?? from },
          { label: t('payer_address'), value: payment?.from ?? from },
          ...describeMemo(preview),
        ]}
      />
    </PreviewFrame>
  );
}
