import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image, Loading } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  visible: boolean;
  isLoading: boolean;
  /** In place of the hint to pull the list up. */
  text?: string;
  isEnd?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The last row of a list that loads page by page. */
export function LoadMoreFooter({ visible, isLoading, text, style }: Props) {
  if (!visible) return null;
  return (
    <View style={[styles.row, style]}>
      {isLoading ? (
        <Loading style={styles.icon} />
      ) : (
        <>
          <Image source={icon.scrollLoadMoreUpArrow} style={styles.icon} />
          <Text style={styles.text}>{text ?? t('common_scroll_load_more')}</Text>
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { height: 46, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  icon: { width: 16, height: 16 },
  text: { marginLeft: 4, color: color.t4, fontSize: 11 },
});
