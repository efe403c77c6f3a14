/*
 * Explains identities in a sheet of fixed height, with a picture and two paragraphs that scroll
 * beneath a button bar. The bar lies over the scroll view at the bottom and lets the text shine
 * through. Both take their bottom padding from the same value, so that the end of the text can be
 * scrolled clear of the bar. The button only pops the sheet and stores nothing.
 */
import { ScrollView, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Button, Image } from '@/ui';
import { Overlay } from '@/ui/modal/Backdrops';
import { useModalContext } from '@/ui/modal/context';
import { GestureHeader } from '@/ui/modal/Layout';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';

function Content() {
  // The modal's context may give no offset; 0 then adds no padding.
  const { offset = 0 } = useModalContext();
  // At least the margin, or the inset where that is larger. With a margin of 20, an inset of 34
  // gives 34 and an inset of 0 gives 20.
  const bottomSpace = Math.max(useBottomInset(), MARGIN);
  return (
    <View style={[styles.sheet, { paddingBottom: offset }]}>
      <GestureHeader gestureHeaderStyle={styles.white} />
      <View style={styles.body}>
        <ScrollView bounces={false} contentContainerStyle={{ paddingBottom: bottomSpace + BAR_HEIGHT }}>
          <Image source={icon.identityOnboard} style={styles.picture} />
          <Text accessibilityRole="header" style={styles.title}>
            {t('what_is_identity_title')}
          </Text>
          <Text style={styles.text}>{t('what_is_identity_desc_p1')}</Text>
          <Text style={styles.text}>{t('what_is_identity_desc_p2')}</Text>
        </ScrollView>
        <View style={[styles.bar, { paddingBottom: bottomSpace }]}>
          <Button size="large" color={color.main} title={t('ok')} onPress={() => NavigationService.pop()} />
        </View>
      </View>
    </View>
  );
}

/** Explains what an identity is. */
export const IdentityOnboardModal = withModal(Content, { height: 543, overlay: <Overlay.Secondary /> });

const MARGIN = StyleSheet.getScaledValue('height', 20);
/**
 * Room kept for the bar in the scrolled content, on top of the bottom space: 65 and 34 make 99.
 * Adjust it when the button or the bar's padding changes, or the last lines end up behind the bar.
 */
const BAR_HEIGHT = StyleSheet.getScaledValue('height', 65);

/**
 * The bar is positioned absolutely and so takes no room in the layout, which is why the scroll
 * view needs the extra padding.
 */
const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.white },
  white: { backgroundColor: color.white },
  body: { flex: 1 },
  picture: { alignSelf: 'center', marginTop: 10, marginBottom: 20 },
  title: { marginHorizontal: 20, fontSize: 21, lineHeight: 29, fontWeight: '600', color: color.t2 },
  text: { marginHorizontal: 20, marginTop: 12, fontSize: 15, lineHeight: 23, color: color.t4 },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: 10,
    paddingHorizontal: 15,
    backgroundColor: 'rgba(255, 255, 255, 0.7)',
  },
});
