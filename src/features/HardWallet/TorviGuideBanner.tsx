/*
 * Shows two rows that lead to web pages in the DappView screen. A press looks up its link by name
 * in the Torvi configs, picks the language, adds a title parameter to the address and navigates.
 * Without a configured link the press does nothing, and the row stays visible all the same.
 */
import { Pressable, Text, View } from 'react-native';
import { addParams } from '@/base/url';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectLocale } from '@/store/deviceSelectors';
import { selectTorviConfigs } from '@/store/localData/globalSelectors';
import type { TorviLink } from '@/store/remoteConfig/types';
import { Image, type ImageSource } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * Reads configs and locale at the time of the press, so a change of either counts from the next
 * press on. A locale of 'zh-CN' takes links.zh and 'en-US' takes links.en. Neither language falls
 * back to the other, and a name without an entry gives undefined.
 */
const getLink = (name: TorviLink): string | undefined => {
  const links = selectTorviConfigs()[name];
  return selectLocale().includes('zh') ? links?.zh : links?.en;
};

function open(link: string): void {
  const url = addParams({ url: link, params: { title: 'Torvi' }, force: false });
  NavigationService.navigate({ screen: 'DappView', passProps: { url } });
}

function openTutorial(): void {
  const link = getLink('pairWalletTutorial');
  if (link) open(link);
}

function openShop(): void {
  const url = getLink('pairWalletLinks');
  if (!url) return;
  // Comes after the guard, so a press that has no link to open is not counted. The tracked url is
  // the bare link, before open adds the title.
  track('torvi_match_buy', { actionType: '', url });
  open(url);
}

interface RowProps {
  testID: string;
  thumb: ImageSource;
  text: string;
  onPress: () => void;
}

const Row = ({ testID, thumb, text, onPress }: RowProps) => (
  <Pressable
    testID={testID}
    accessibilityRole="link"
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    <Image source={thumb} style={size.icon} />
    <Text style={styles.text}>{text}</Text>
    <Image source={icon.forward} style={size.iconMini} />
  </Pressable>
);

/** Leads those who have no device ready to a tutorial and a shop. */
export const TorviGuideBanner = () => (
  <View style={styles.box}>
    <Row
      testID="torviTutorial"
      thumb={icon.learnMore}
      text={t('torvi_tutorial_btn_text')}
      onPress={openTutorial}
    />
    <View style={styles.line} />
    <Row testID="torviShop" thumb={icon.torvi} text={t('torvi_buy_btn_text')} onPress={openShop} />
  </View>
);

const styles = StyleSheet.create({
  box: {
    marginHorizontal: 20,
    marginBottom: 35,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: color.t9,
  },
  row: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  pressed: { opacity: 0.6 },
  text: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 14, lineHeight: 20 },
  line: { height: size.pixel, marginLeft: 16, backgroundColor: color.t7 },
});
