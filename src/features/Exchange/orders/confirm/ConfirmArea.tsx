import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { SafetyMode } from '@/features/SignFlow/safetyMode';
import { useReadFirst } from '@/features/SignFlow/steps/reading';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { t } from '@/i18n/translate';
import { selectBiometricMode } from '@/store/deviceSelectors';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { askPassword, handleConfirmTradeWrap } from './confirmTrade';
import { TextButton } from './TextButton';
import type { OrderSheet } from './useOrderSheet';

interface Props {
  sheet: OrderSheet;
}

const DerivedKeyConfirmArea = ({ sheet }: Props) => {
  const isFace = useSelector(selectBiometricMode) === 'faceID';
  const isOff = sheet.isOrderExpired || sheet.isConfirming;
  const readFirst = useReadFirst();
  const confirm = () => void handleConfirmTradeWrap(sheet, '', { useDerivedKey: true });
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('signature')}
      testID="orderConfirm"
      aria-disabled={isOff}
      disabled={isOff}
      onPress={() => readFirst(confirm)}
      style={({ pressed }) => [styles.biometry, (pressed || isOff) && styles.off]}
    >
      <Image source={isFace ? icon.faceid : icon.fingerPrintBlue} style={styles.icon} />
      <Text style={[styles.text, sheet.isOrderExpired && styles.expired]}>{t('signature')}</Text>
    </Pressable>
  );
};

const TorviConfirmArea = ({ sheet }: Props) => {
  const isSigning = sheet.loadingStatus === 'signing';
  return (
    <View>
      <Text style={styles.hint}>{t('please_open_torvi')}</Text>
      <SignFlowConfirmButton
        testID="orderConfirm"
        title={t(isSigning ? 'please_confirm_signing_on_torvi' : 'sign_by_torvi')}
        loading={isSigning}
        disabled={sheet.isOrderExpired}
        onPress={() => void handleConfirmTradeWrap(sheet, '', { useDerivedKey: false })}
      />
    </View>
  );
};

/** What confirms the order, in the way that the wallet allows. */
export function ConfirmArea({ sheet }: Props) {
  if (sheet.safetyMode === SafetyMode.torvi) return <TorviConfirmArea sheet={sheet} />;
  if (sheet.safetyMode === SafetyMode.derivedKey) return <DerivedKeyConfirmArea sheet={sheet} />;
  return (
    <TextButton
      disabled={sheet.isOrderExpired}
      loading={sheet.isConfirming}
      onPress={() => askPassword(sheet)}
    />
  );
}

const styles = StyleSheet.create({
  biometry: { alignItems: 'center', paddingVertical: 8 },
  off: { opacity: 0.5 },
  icon: { width: 45, height: 45 },
  text: { marginTop: 4, color: color.main, fontSize: 14, lineHeight: 20 },
  expired: { color: color.t4 },
  hint: { marginBottom: 8, color: color.t4, fontSize: 13, lineHeight: 18, textAlign: 'center' },
});
