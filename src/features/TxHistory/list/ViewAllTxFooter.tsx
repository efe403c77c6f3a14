import { Pressable, Text } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /** Hides the footer: callers pass whether the list still goes on by itself. */
  visible: boolean;
  onPress: () => void;
}

/** Ends a short list and leads to the full one. */
export const ViewAllTxFooter = ({ visible, onPress }: Props) =>
  visible ? null : (
    <Pressable testID="viewAll" accessibilityRole="button" onPress={onPress} style={styles.row}>
      <Text style={styles.text}>
        {t('show_100_tx_item')}
        {'\u00a0\u00a0'}
        <Text style={styles.link}>
          {t('view_all')}
          {'\u00a0'}
        </Text>
      </Text>
      <Image source={icon.viewMoreArrow} style={styles.arrow} />
    </Pressable>
  );

const styles = StyleSheet.create({
  row: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 15,
  },
  text: { flexShrink: 1, color: color.t4, fontSize: 12, textAlign: 'center' },
  link: { color: color.blueText },
  arrow: { width: 12, height: 12 },
});
