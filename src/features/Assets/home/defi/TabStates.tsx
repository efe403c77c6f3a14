import { type ComponentProps, useState } from 'react';
import { Pressable, type PressableProps, ScrollView, Text, View } from 'react-native';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { t } from '@/i18n/translate';
import { LottieLoading, Placeholder } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

// What a tab of the home page shows in place of its content.

export const TabLoading = () => (
  <View style={styles.loading}>
    <LottieLoading />
  </View>
);

export const TabButton = ({ title, ...rest }: PressableProps & { title: string }) => (
  <Pressable
    accessibilityRole="button"
    {...rest}
    style={({ pressed }) => [styles.button, pressed && styles.pressed]}
  >
    <Text style={styles.buttonText}>{title}</Text>
  </Pressable>
);

export const TabError = ({ onRetry }: { onRetry: () => void }) => (
  <Placeholder
    type="NoConnection"
    titles={[t('tx_detail_fetch_data_fail')]}
    linkElement={<TabButton testID="retry" title={t('tx_detail_retry')} onPress={onRetry} />}
    containerStyle={styles.placeholder}
  />
);

/** Counts as running until the refresh has ended. */
export function usePullToRefresh(refresh: () => Promise<unknown>) {
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = async () => {
    setRefreshing(true);
    await refresh();
    setRefreshing(false);
  };
  return { refreshing, onRefresh: () => void onRefresh() };
}

type PullProps = ReturnType<typeof usePullToRefresh>;

export const TabEmpty = ({ type, ...pull }: PullProps & Pick<ComponentProps<typeof Placeholder>, 'type'>) => (
  <ScrollView refreshControl={<RefreshControl {...pull} />} contentContainerStyle={styles.fill}>
    <Placeholder type={type} containerStyle={styles.placeholder} />
  </ScrollView>
);

const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  loading: { alignItems: 'center', marginTop: 40, paddingTop: '20%' },
  placeholder: { paddingBottom: '20%' },
  button: {
    minWidth: 120,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 16,
    paddingHorizontal: 16,
    borderRadius: 18,
    backgroundColor: color.t9,
  },
  buttonText: { fontSize: 13, lineHeight: 19, color: color.t2 },
  pressed: { opacity: 0.6 },
});
