import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { formatFeeValue } from '@/base/format/fees';
import { RowLabel } from '@/features/Common/RowLabel';
import { AmountLine } from '@/features/SignFlow/previews/AmountLine';
import { DeedRows } from '@/features/SignFlow/previews/DeedRows';
import { formatAddress } from '@/features/SignFlow/previews/describeDeed';
import { getHeadline } from '@/features/SignFlow/previews/headline';
import { getLabelWidth } from '@/features/SignFlow/previews/labelWidth';
import type { Authorization } from '@/features/Zksync/signing';
import { type TextKey, t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { useModalContext } from '@/ui/modal/context';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { color, StyleSheet } from '@/ui/style';
import type { Facts } from '@/wallet/signer/facts/facts';
import { ZksyncConfirmFrame } from './ZksyncConfirmFrame';

export interface ZksyncPreview {
  wallet: WalletRecord;
  /** What will be signed does this. */
  facts: Facts;
  orderInfo: string;
  hintText: string;
  handleConfirm: (authorization: Authorization) => Promise<void>;
  handleCancel: () => void;
  handleError: (error: unknown) => void;
  /** The sheet has gone, whoever has closed it. */
  handleClosed: () => void;
}

const LABELS: TextKey[] = ['order_info', 'payee_address', 'payer_address', 'miner_fee'];

function Content({ route }: { route: { params: ZksyncPreview } }) {
  const preview = route.params;
  const { wallet, facts, orderInfo, hintText } = preview;
  const { address, chainType } = wallet;
  const { amount = '', symbol, receiver, others } = getHeadline(facts, '');
  const [width] = useState(() => getLabelWidth(LABELS.map((label) => t(label))));
  const { handleClosed } = preview;
  const closed = useRef(handleClosed);
  useEffect(() => () => closed.current(), []);

  const { offset = 0 } = useModalContext();
  const bottomInset = useBottomInset();

  const { fee } = facts;
  const values = [
    orderInfo,
    receiver ? formatAddress(receiver, chainType) : '-',
    formatAddress(address, chainType),
    fee
      ? formatFeeValue({ value: fee.amount, decimal: fee.asset.decimal ?? 0, symbol: fee.asset.symbol })
      : '-',
  ];
  return (
    <View style={[styles.sheet, { paddingBottom: offset + bottomInset }]}>
      <ZksyncConfirmFrame
        title={t('pay_detail')}
        wallet={wallet}
        deeds={JSON.stringify(facts.deeds)}
        onConfirm={preview.handleConfirm}
        onCancel={preview.handleCancel}
        onError={preview.handleError}
      >
        <View testID="zksyncPreview">
          <AmountLine amount={amount} symbol={symbol} />
          {LABELS.map((label, index) => (
            <RowLabel key={label} label={t(label)} width={width} value={values[index]} />
          ))}
          {others.map((deed, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: deeds have their places
            <DeedRows key={index} deed={deed} chainType={chainType} width={width} />
          ))}
          <Text style={styles.hint}>{hintText}</Text>
        </View>
      </ZksyncConfirmFrame>
    </View>
  );
}

/** Shows a payment of a zkSync account and has it authorised. */
export const ZksyncPreviewModal = withModal(Content, { height: 520 });

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.white },
  hint: {
    marginTop: 14,
    padding: 12,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: 'rgba(255, 149, 0, 0.1)',
    color: '#b45f06',
    fontSize: 13,
    lineHeight: 19,
  },
});
