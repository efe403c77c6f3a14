import { useMemo } from 'react';
import { Text } from 'react-native';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import type { StepText } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { getLeaveControl, StepFrame } from './StepFrame';

interface Props {
  /** The signature. */
  offlineScheme: string;
  handleConfirm: () => void;
  handleCancel: () => void;
  index?: number;
  i18Text?: StepText;
}

const CODE_SIZE = 230;

/** A cold device shows its signature to the watch wallet. */
export function OfflineQRCode({ offlineScheme, handleConfirm, handleCancel, index, i18Text }: Props) {
  const drawing = useMemo(() => offlineScheme && drawQRCode(offlineScheme), [offlineScheme]);
  if (!drawing) return null;
  return (
    <StepFrame
      header={{
        title: i18Text?.title ?? t('offline_sign'),
        left: getLeaveControl(index, handleCancel),
        right: { content: t('done'), action: () => handleConfirm() },
      }}
      contentStyle={styles.content}
    >
      <Text style={styles.instruction}>{i18Text?.content ?? t('scan_qrcode_with_watch_wallet')}</Text>
      <QRCode drawing={drawing} size={CODE_SIZE} />
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  instruction: { marginBottom: 24, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
});
