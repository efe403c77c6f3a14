/*
 * Walks the user through a short introduction to the exchange, opened and closed by a flag in the
 * store. A white notice first covers the sheet and fades away, and a timer as long as both fades
 * then starts the steps. One button leads from step to step, and on the last one it writes the
 * store flags that hide the guide. The Modal refuses the backdrop, the back button and swipes, so
 * that button is the way out offered here.
 */
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { selectQuandrelStore } from '@/services/exchange/quandrelStore';
import { selectQuandrelGuideVisible } from '@/store/localData/globalSelectors';
import { updateQuandrelGuideVisible, updateQuandrelGuideVisited } from '@/store/localData/globalSetters';
import type { RootState } from '@/store/state';
import { Button, Modal } from '@/ui';
import { MovingView } from '@/ui/MovingView';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, StyleSheet, size } from '@/ui/style';
import { GuideAnimation } from './GuideAnimation';

/** The third step tells the fee. */
const STEPS = [
  { title: 'quandrel_guide_tip_title_1', description: 'quandrel_guide_tip_desc_1' },
  { title: 'quandrel_guide_tip_title_2', description: 'quandrel_guide_tip_desc_2' },
  { title: 'quandrel_guide_tip_title_3', description: 'quandrel_guide_tip_desc_3_$feepercent' },
] as const;
/**
 * An index, so it is 2 for three steps; the place label adds 1 to both numbers and begins with "1
 * / 3".
 */
const LAST = STEPS.length - 1;

/** The notice comes in, and then gives way to the first step. */
const FADE_IN = 1200;
/**
 * Together with the fade in, this gives the 2200 ms after which the timer removes the notice.
 */
const FADE_OUT = 1000;

/**
 * Clearing the visible flag closes the Modal, which reads it from the store. The visited flag
 * separately records that the guide was completed.
 */
function finish() {
  updateQuandrelGuideVisible(false);
  updateQuandrelGuideVisited(true);
}

/**
 * Two nested fades: the inner one brings in the text alone, while the outer white cover is opaque
 * from the start and later fades with everything on it. Filling forwards keeps the cover
 * transparent until it is unmounted; otherwise it would flash back to white.
 */
const Notice = () => (
  <MovingView
    movement={{
      animationName: { from: { opacity: 1 }, to: { opacity: 0 } },
      animationDelay: `${FADE_IN}ms`,
      animationDuration: `${FADE_OUT}ms`,
      animationFillMode: 'forwards',
    }}
    style={styles.notice}
  >
    <MovingView
      movement={{
        animationName: { from: { opacity: 0 }, to: { opacity: 1 } },
        animationDuration: `${FADE_IN}ms`,
      }}
    >
      <Text style={styles.noticeText}>{t('get_started_on_quandrel')}</Text>
    </MovingView>
  </MovingView>
);

/** Begins with the notice at each opening. */
function Guide() {
  // Minus one stands for the notice; from 0 on it is the index of the step shown.
  const [activeIndex, setActiveIndex] = useState(-1);
  const feeFactor = useSelector((state: RootState) => selectQuandrelStore(state).feeFactor);
  const bottomInset = useBottomInset();
  useEffect(() => {
    // Must match the length of the two fades, or the cover would vanish too soon or linger unseen.
    // Clearing it on unmount prevents a late state change.
    const timer = setTimeout(() => setActiveIndex(0), FADE_IN + FADE_OUT);
    return () => clearTimeout(timer);
  }, []);

  const isOpening = activeIndex < 0;
  // The first step is already drawn beneath the notice, so it appears as the cover fades.
  const step = isOpening ? 0 : activeIndex;
  // The fallback satisfies the type of an indexed read; the index stays between 0 and the last
  // step.
  const { title, description } = STEPS[step] ?? STEPS[0];
  // The factor is taken as a percentage already, so 0.3 reads "0.3%". It is handed to every
  // description, though only the third has a place for it.
  const feepercent = `${feeFactor}%`;
  const goOn = () => {
    // A press during the notice would move to step 1, and the timer would then throw the user back
    // to step 0.
    if (isOpening) return;
    if (step === LAST) finish();
    else setActiveIndex(step + 1);
  };

  // On the last step the place label turns transparent instead of being removed, so it keeps its
  // space and the picture above does not change size.
  return (
    <View style={[styles.sheet, { paddingBottom: bottomInset + MARGIN }]}>
      <Text accessibilityRole="header" style={styles.title}>
        {t(title)}
      </Text>
      <Text style={styles.description}>{t(description, { feepercent })}</Text>
      <View style={styles.picture}>
        <GuideAnimation step={step} fee={feepercent} />
      </View>
      <Text style={[styles.place, step === LAST && styles.unseen]}>{`${step + 1} / ${LAST + 1}`}</Text>
      <Button
        size="large"
        color={color.main}
        testID="guideNext"
        title={t(step === LAST ? 'begin_to_use_quandrel' : 'next_item')}
        onPress={goOn}
      />
      {isOpening && <Notice />}
    </View>
  );
}

/** Introduces the exchange in three steps, for as long as the app has it set visible. */
export function ExchangeGuide() {
  // No closing handler is passed to the Modal, so the store flag alone governs whether it shows.
  const isVisible = useSelector((state: RootState) => selectQuandrelGuideVisible(state));
  return (
    <Modal
      isVisible={isVisible}
      position="bottom"
      coverScreen
      backdropPressToClose={false}
      backButtonClose={false}
      swipeToClose={false}
      accessibilityLabel={t('get_started_on_quandrel')}
    >
      <Guide />
    </Modal>
  );
}

const MARGIN = StyleSheet.getScaledValue('height', 20);

/**
 * The fixed height keeps the sheet from jumping between steps with texts of different length; the
 * picture takes whatever room is left.
 */
const styles = StyleSheet.create({
  sheet: {
    width: size.fullScreenWidth,
    height: 465,
    paddingHorizontal: 20,
    paddingTop: 30,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  title: { color: color.t2, fontSize: 21, lineHeight: 29, fontWeight: '600', textAlign: 'center' },
  description: { marginTop: 10, color: color.t4, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  picture: { flex: 1, justifyContent: 'center' },
  place: { marginBottom: 12, color: color.t4, fontSize: 13, lineHeight: 18, textAlign: 'center' },
  unseen: { opacity: 0 },
  notice: {
    ...size.absoluteFillObject,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 30,
    backgroundColor: color.white,
  },
  noticeText: { color: color.t2, fontSize: 24, lineHeight: 32, fontWeight: '600', textAlign: 'center' },
});
