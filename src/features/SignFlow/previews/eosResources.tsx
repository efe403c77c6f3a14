import { toChecksumAddress } from '@/base/addresses/addresses';
import { isEos } from '@/base/chainTypes';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { AmountLine } from './AmountLine';
import { type MeasuredRow, MeasuredRows } from './MeasuredRows';
import { PreviewFrame } from './PreviewFrame';

const describeOrder = ({ orderInfo, symbol }: PreviewProps): MeasuredRow => ({
  label: t('order_info'),
  value: String(orderInfo || t('transfer_$symbol', { symbol })),
});

const describeMemo = ({ memo, chainType }: PreviewProps): MeasuredRow[] =>
  memo && isEos(chainType) ? [{ label: t('memo'), value: memo }] : [];

const describeParty = (label: string, address: string | null | undefined, { chainType }: PreviewProps) => ({
  label: t(label),
  value: toChecksumAddress(address ?? '', chainType),
});

/** Buys or sells RAM. */
export function PreviewEOSRam(preview: PreviewProps) {
  const { isBuy, amount, bytes, previewAmount, symbol = '', to } = preview;
  const estimate = isBuy
    ? { label: t('estimate_bytes'), value: `${bytes} Bytes` }
    : { label: t('estimate_amount'), value: `${previewAmount} ${symbol}` };
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <AmountLine amount={String(isBuy ? amount : bytes)} symbol={isBuy ? symbol : 'Bytes'} />
      <MeasuredRows
        rows={[
          describeOrder(preview),
          describeParty('payee_address', to, preview),
          estimate,
          ...describeMemo(preview),
        ]}
      />
    </PreviewFrame>
  );
}

/** Gets staked coins back: they go to the account that signs. */
export function PreviewEOSRefund(preview: PreviewProps) {
  const { amount, symbol, from, to } = preview;
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <AmountLine amount={String(amount)} symbol={symbol} />
      <MeasuredRows
        rows={[
          describeOrder(preview),
          describeParty('payee_address', from, preview),
          describeParty('payer_address', to, preview),
          ...describeMemo(preview),
        ]}
      />
    </PreviewFrame>
  );
}
