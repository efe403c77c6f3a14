import { useRef, useState } from 'react';
import { Pressable, ScrollView, Text } from 'react-native';
import type { StepText } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { analytics } from '@/services/analytics/analytics';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { SignFlowConfirmButton } from './SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from './StepFrame';

interface Props {
  handleConfirm: (signResult: { sign: string }) => void;
  handleCancel: () => void;
  i18Text?: StepText;
}

const SCANNED_BY = 'OnlineQRReader';

/** A watch wallet takes over the signature that the cold device shows. */
export function OnlineQRReader({ handleConfirm, handleCancel, i18Text }: Props) {
  const [signature, setSignature] = useState('');
  const box = useRef<ScrollView>(null);

  const leaveScanner = () => NavigationService.pop();
  const scan = () =>
    toScanner({
      type: 'callback',
      from: SCANNED_BY,
      scanCancel: leaveScanner,
      scanCallback: (text) => {
        analytics.track('scan_result', { scheme: SCANNED_BY, from: SCANNED_BY });
        leaveScanner();
        setSignature(text);
      },
    });

  return (
    <StepFrame
      header={{
        title: i18Text?.title ?? t('complete_pay'),
        left: getLeaveControl(undefined, handleCancel),
      }}
      contentStyle={styles.content}
      footer={
        <SignFlowConfirmButton
          testID="onlineQRReaderButton"
          title={i18Text?.button ?? t('send_transaction')}
          confirmColor={color.coldWallet}
          disabled={!signature}
          onPress={() => handleConfirm({ sign: signature })}
        />
      }
    >
      <Pressable accessibilityRole="button" accessibilityLabel={t('scan')} style={styles.scan} onPress={scan}>
        <Image source={icon.watchScan} style={styles.scanIcon} />
        <Text style={styles.scanText}>{t('scan')}</Text>
      </Pressable>
      <Text style={styles.instruction}>{i18Text?.content ?? t('scan_offline_code_or_import_signature')}</Text>
      <ScrollView
        ref={box}
        style={styles.box}
        onContentSizeChange={() => {
          if (signature) box.current?.scrollToEnd();
        }}
      >
        <Text selectable style={[styles.signature, !signature && styles.placeholder]}>
          {signature || t('input_signature')}
        </Text>
      </ScrollView>
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  scan: { minWidth: 88, alignItems: 'center', padding: 12 },
  scanIcon: { width: 56, height: 56 },
  scanText: { marginTop: 6, color: color.blueText, fontSize: 15 },
  instruction: { marginTop: 12, color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  box: {
    alignSelf: 'stretch',
    flexGrow: 0,
    height: 96,
    marginTop: 16,
    padding: 12,
    borderWidth: size.pixel,
    borderColor: color.border,
    borderRadius: 8,
    backgroundColor: color.t10,
  },
  signature: { color: color.t2, fontSize: 13, lineHeight: 19 },
  placeholder: { color: color.t5 },
});
