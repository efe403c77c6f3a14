import { View } from 'react-native';
import { t } from '@/i18n/translate';
import { Button, StyleSheet } from '@/ui';
import { TouchPause } from '@/ui/modal/TouchPause';

interface Props {
  /** The text that agrees. */
  title: string;
  onApprove: () => void;
  onDeny: () => void;
  approving?: boolean;
  denying?: boolean;
  /** It can only be denied. */
  invalid?: boolean;
}

export function TwoButtons({ title, onApprove, onDeny, approving, denying, invalid }: Props) {
  const isBusy = approving || denying;
  return (
    <View style={styles.row}>
      <Button
        size="large"
        type="ghost"
        testID="deny"
        title={t('deny')}
        loading={denying}
        disabled={isBusy}
        onPress={onDeny}
        containerStyle={styles.button}
      />
      <Button
        size="large"
        testID="approve"
        title={title}
        loading={approving}
        disabled={isBusy || invalid}
        onPress={onApprove}
        containerStyle={styles.button}
      />
      <TouchPause />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
