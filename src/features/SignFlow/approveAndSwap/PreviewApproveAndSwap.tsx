/*
 * Shows an order of the exchange before it is signed. Rows about the approval come from the facts
 * read out of the sealed transaction, and appear only if those contain a right. The trade's
 * amounts come from the preview properties that the request brought along. The order itself is
 * shown last, as text where it is readable and as raw data otherwise.
 */
import { Text, View } from 'react-native';
import { isolateText } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps, PreviewRegistry } from '@/features/SignFlow/flowTypes';
import { formatAllowance } from '@/features/SignFlow/previews/describeDeed';
import { describeGasFee } from '@/features/SignFlow/previews/fees';
import { blockText, MessageBlock } from '@/features/SignFlow/previews/MessageBlock';
import { PreviewFrame } from '@/features/SignFlow/previews/PreviewFrame';
import { DataRow } from '@/features/SignFlow/steps/DataRow';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { t } from '@/i18n/translate';
import { Separator } from '@/ui/elements/Separator';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { findRights, type Right } from '@/wallet/signer/facts/facts';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import { getCoin } from '@/wallet/signRequest/coin';

const LABEL_WIDTH = 112;
const MAX_LENGTH = 10;

/** Decimals go where there is no room for them, whole digits never. */
export function shortenAmount(amount: unknown): string {
  // A missing amount becomes an empty text.
  const text = String(amount ?? '');
  const [whole = ''] = text.split('.');
  // From nine whole digits on, a cut at ten characters would leave a bare point or lose digits. So
  // "123456789.12" gives "123456789", and a longer whole part is kept in full.
  const isWholeAlone = whole.length >= MAX_LENGTH - 1;
  // Cut, not rounded: "12345678.987" gives "12345678.9" and "0.123456789" gives "0.12345678".
  return isWholeAlone ? whole : text.slice(0, MAX_LENGTH);
}

/** What the signed approval allows. */
function ApprovalRows({ preview, right }: { preview: PreviewProps; right: Right }) {
  // Used for the fee alone; ApproveAndSwapFlow has put its current approval here. Amount, holder
  // and contract come from `right`.
  const { approveTx } = preview.signParams as ApproveAndSwap;
  return (
    <>
      <RowLabel label={t('allowance_amount')} width={LABEL_WIDTH} value={formatAllowance(right)} />
      <RowLabel label={t('allowance_address')} width={LABEL_WIDTH} value={right.holder} />
      <RowLabel label={t('contract')} width={LABEL_WIDTH} value={right.asset.contract} />
      <RowAction
        label={t('miner_fee')}
        width={LABEL_WIDTH}
        {...describeGasFee(approveTx ?? {}, getCoin(preview))}
      />
      <Separator />
    </>
  );
}

/** What the site says of the order, which nobody else can read. */
function SwapRow({ preview }: { preview: PreviewProps }) {
  // These four are plain preview properties, not facts. The output amount is shortened for the
  // row, the input amount is shown as it came.
  const { inputTokenAmount, inputTokenSymbol, outputTokenAmount, outputTokenSymbol } = preview;
  const renderAmount = (amount: string, symbol: unknown) => (
    <Text numberOfLines={2} style={styles.amount}>
      {isolateText(`${amount} ${symbol}`)}
    </Text>
  );
  return (
    <RowLabel label={t('trade_price')} width={LABEL_WIDTH}>
      <View style={styles.price}>
        {renderAmount(String(inputTokenAmount), inputTokenSymbol)}
        <Image source={icon.exchangeRight} style={styles.arrow} />
        {renderAmount(shortenAmount(outputTokenAmount), outputTokenSymbol)}
      </View>
    </RowLabel>
  );
}

/** What is signed as the order: its text, or bytes that are none. */
function OrderData({ preview: { signParams, facts } }: { preview: PreviewProps }) {
  const { data = '' } = (signParams as ApproveAndSwap).orderTx;
  const message = facts?.deeds.find((deed) => deed.kind === 'message');
  // Text that is nothing but hex, a bare "0x" included, tells the reader no more than the bytes
  // do. "0x1f" therefore goes to the data row, as does an order without a message deed, while
  // "Swap 5" is shown as a message.
  if (!message || /^0x[\da-f]*$/i.test(message.text)) {
    return <DataRow label={t('data')} width={LABEL_WIDTH} data={data} />;
  }
  return (
    <MessageBlock label={t('message')} style={styles.message}>
      <Text style={blockText.plain}>{message.text}</Text>
    </MessageBlock>
  );
}

/** A swap on the exchange, with the allowance that it needs. */
export function PreviewApproveAndSwap(preview: PreviewProps) {
  // Takes the first right found. Without facts, or with facts that hold no right, it is undefined,
  // and the icon, title and approval rows all follow from that: such an order is shown as a swap
  // alone.
  const [right] = preview.facts ? findRights(preview.facts) : [];
  return (
    <PreviewFrame title=" " preview={preview}>
      <View style={styles.top}>
        <Image source={right ? icon.swapApprove : icon.swapOnly} style={styles.icon} />
        {right ? (
          <Text style={styles.title}>
            {t('approve_$symbol_to_quandrel_swap', { symbol: right.asset.symbol })}
          </Text>
        ) : null}
      </View>
      {right ? <ApprovalRows preview={preview} right={right} /> : null}
      <SwapRow preview={preview} />
      <OrderData preview={preview} />
    </PreviewFrame>
  );
}

/** The preview that a request names as its `previewType`. */
export const approveAndSwapPreviews: PreviewRegistry = { PreviewApproveAndSwap };

const styles = StyleSheet.create({
  top: { alignItems: 'center', paddingBottom: 16 },
  icon: { width: 64, height: 64 },
  title: { marginTop: 12, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  price: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  amount: { color: color.t2, fontSize: 14, lineHeight: 20 },
  message: { marginTop: 12 },
  arrow: { width: 16, height: 16, marginHorizontal: 6 },
});
