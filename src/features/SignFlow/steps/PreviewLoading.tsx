import { Text } from 'react-native';
import { t } from '@/i18n/translate';
import { LottieLoading } from '@/ui/buttons/LottieLoading';
import { color, StyleSheet } from '@/ui/style';
import { getLeaveControl, StepFrame } from './StepFrame';

/** Stands in for a preview whose data are on their way. */
export const PreviewLoading = ({ handleCancel }: { handleCancel: () => void }) => (
  <StepFrame header={{ title: '', left: getLeaveControl(0, handleCancel) }} contentStyle={styles.content}>
    <LottieLoading />
    <Text style={styles.text}>{t('loading')}</Text>
  </StepFrame>
);

const styles = StyleSheet.create({
  content: { alignItems: 'center', justifyContent: 'center', paddingBottom: 60 },
  text: { marginTop: 16, color: color.t4, fontSize: 15 },
});
