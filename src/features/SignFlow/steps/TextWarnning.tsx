import { Text } from 'react-native';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { StepFrame } from './StepFrame';

interface Props {
  text: string;
  handleCancel: () => void;
}

/** Refuses a request with the reason. */
export const TextWarnning = ({ text, handleCancel }: Props) => (
  <StepFrame
    header={{ title: t('tip'), left: { content: t('cancel'), action: handleCancel } }}
    contentStyle={styles.content}
  >
    <Text style={styles.text}>{text}</Text>
  </StepFrame>
);

const styles = StyleSheet.create({
  content: { justifyContent: 'center', paddingBottom: 60 },
  text: { color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
});
