/*
 * Lists the help articles about DApps, one row each; a touch opens the article in the help center
 * under its translated title.
 */
import { Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { type TextKey, t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { Image, type ImageSource } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * `title` is a key, translated when drawn and when touched, so the table is not bound to one
 * language. `article` is also the React key and must be unique. The dividing line follows the
 * length of the table: of two rows, the first has it and the last does not.
 */
const ROWS: { source: ImageSource; title: TextKey; article: string }[] = [
  { source: icon.dappUsage, title: 'how_to_use_dapp', article: '360015520514' },
  { source: icon.dappSubmit, title: 'how_to_submit_dapp', article: '900000040403' },
];

/** Help with DApps. */
export const Footer = () => (
  <View style={styles.list}>
    {ROWS.map(({ source, title, article }, index) => (
      <PlatformTouchable key={article} onPress={() => toHelpCenter(t(title), article)} style={styles.row}>
        <View style={styles.icon}>
          <Image source={source} />
        </View>
        <View style={[styles.content, index < ROWS.length - 1 && styles.rule]}>
          <Text numberOfLines={2} style={styles.title}>
            {t(title)}
          </Text>
          <Image source={icon.forward} style={size.iconMini} />
        </View>
      </PlatformTouchable>
    ))}
  </View>
);

/**
 * The line belongs to the content and not to the row, so it starts after the 65 points of the
 * icon.
 */
const styles = StyleSheet.create({
  list: { backgroundColor: color.white },
  row: { height: 55, flexDirection: 'row', alignItems: 'center' },
  icon: { width: 65, alignItems: 'center' },
  content: { flex: 1, height: 55, flexDirection: 'row', alignItems: 'center', paddingRight: 15 },
  rule: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  title: { flex: 1, color: color.t2, fontSize: 15, lineHeight: 20 },
});
