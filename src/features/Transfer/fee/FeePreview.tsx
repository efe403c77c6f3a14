import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Loading } from '@/ui/buttons/Loading';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  isLoading?: boolean;
  /** Opens the fee settings; without it the row only shows. */
  onPress?: () => void;
  children?: ReactNode;
}

/** The row of a transfer form that tells the fee. */
export function FeePreview({ isLoading = false, onPress, children }: Props) {
  const renderCard = () => {
    if (isLoading) {
      return (
        <View testID="feeLoading" style={[styles.card, styles.loading]}>
          <Loading accessibilityLabel={t('loading')} />
        </View>
      );
    }
    if (!onPress) return <View style={styles.card}>{children}</View>;
    return (
      <Pressable
        accessibilityRole="button"
        testID="toFeeSetting"
        android_ripple={{ color: color.underlayColor }}
        onPress={onPress}
        style={({ pressed }) => [styles.card, pressed && styles.pressed]}
      >
        {children}
      </Pressable>
    );
  };
  return (
    <View>
      <Text style={styles.header}>{t('miner_fee')}</Text>
      {renderCard()}
    </View>
  );
}

const styles = StyleSheet.create({
  header: { marginBottom: 10, paddingLeft: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 64,
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  loading: { minHeight: 80, justifyContent: 'center' },
  pressed: { backgroundColor: color.t10 },
});
