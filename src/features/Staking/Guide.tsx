/*
 * Renders a bottom sheet with a row of slides to page through and a dot for each of them. One
 * index, held in the component, drives both the pager and the dots. Whether the sheet is open is
 * up to the parent, which has to set isOpen to false when onClose is called.
 */
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { Pager } from '@/features/Common/Pager';
import { t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { Modal } from '@/ui/modal/Modal';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface ContentProps {
  source: ImageSource;
  title: string;
  description: string;
}

/**
 * Takes texts that are already translated. Each slide scrolls by itself, since the sheet has a
 * fixed height and a long translation may not fit.
 */
export const GuideContent = ({ source, title, description }: ContentProps) => (
  <ScrollView contentContainerStyle={styles.slide}>
    <Image source={source} style={styles.picture} />
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.description}>{description}</Text>
  </ScrollView>
);

/**
 * The title keys also serve as React keys for the slides and for the dots, so they must differ
 * from each other. Both rows are built from this list, so a new entry gets its dot without further
 * change.
 */
const slides = [
  { source: icon.guideEarn, title: 'eth2_guide1_title', description: 'eth2_guide1_desc' },
  { source: icon.guideRun, title: 'eth2_guide2_title', description: 'eth2_guide2_desc' },
  { source: icon.guideWithdraw, title: 'eth2_guide3_title', description: 'eth2_guide3_desc' },
] as const;

interface Props {
  isOpen: boolean;
  onClose: () => void;
}

/** Explains staking in a few pictures; it closes by its own button alone. */
export function Guide({ isOpen, onClose }: Props) {
  // Pager and dots both read this, and the pager writes it on a page change. It lives outside the
  // modal's children, so it has to be put back to 0 on hiding for the next opening to start at the
  // first slide.
  const [shown, setShown] = useState(0);
  // The 16 is added to the inset: an inset of 34 gives a padding of 50, and without an inset 16
  // remain.
  const paddingBottom = useBottomInset() + 16;
  return (
    <Modal
      isVisible={isOpen}
      position="bottom"
      backdropPressToClose={false}
      swipeToClose={false}
      backButtonClose={false}
      accessibilityLabel={t('learn_more')}
      onModalHide={() => setShown(0)}
    >
      <View style={[styles.sheet, { paddingBottom }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          testID="closeGuide"
          onPress={onClose}
          style={size.touch}
        >
          <Image source={icon.modalClose} />
        </Pressable>
        <Pager index={shown} onIndexChange={setShown} pageWidth={size.windowWidth} width={size.windowWidth}>
          {slides.map(({ source, title, description }) => (
            <GuideContent key={title} source={source} title={t(title)} description={t(description)} />
          ))}
        </Pager>
        <View style={styles.dots}>
          {slides.map(({ title }, index) => (
            <View key={title} style={[styles.dot, index === shown && styles.currentDot]} />
          ))}
        </View>
      </View>
    </Modal>
  );
}

/**
 * The bottom padding counts within the sheet's 375, so a larger inset leaves less room for the
 * slides. The current dot overrides just width and colour, 10 wide instead of 5.
 */
const styles = StyleSheet.create({
  sheet: {
    height: 375,
    borderTopLeftRadius: 14,
    borderTopRightRadius: 14,
    backgroundColor: color.white,
  },
  slide: { alignItems: 'center', paddingHorizontal: 30 },
  picture: { width: 110, height: 110, marginBottom: 16 },
  title: { color: color.stakingETH2, fontSize: 17, lineHeight: 24, fontWeight: '500', textAlign: 'center' },
  description: { marginTop: 8, color: color.t13, fontSize: 17, lineHeight: 24, textAlign: 'center' },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 6, marginTop: 12 },
  dot: { width: 5, height: 5, borderRadius: 3, backgroundColor: color.t6 },
  currentDot: { width: 10, backgroundColor: color.t13 },
});
