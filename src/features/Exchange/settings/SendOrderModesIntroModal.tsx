/*
 * Shows a modal page that explains how orders are sent, with a picture chosen by locale and two
 * ways out. Both ways go through the sheet's exit and then record a click; learning more also
 * opens a help article. Callers open the page through the exported object, and the handlers they
 * pass travel as route params to the content.
 */
import { ScrollView, Text } from 'react-native';
import { type Benefit, BenefitList, OnboardPageFrame } from '@/features/Common/OnboardPage';
import { perOpening, useSheetExit } from '@/features/sheets/shared/sheetExit';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { getQuandrelHelpCenterUrl } from '@/services/support/pages';
import { selectLocale } from '@/store/deviceSelectors';
import { Image } from '@/ui';
import { GestureHeader } from '@/ui/modal/Layout';
import { withModal, withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * Both handlers are optional: without them the page still closes, and the article still opens.
 */
export interface SendOrderModesIntroParams {
  handleConfirm?: () => void;
  handleLearnMore?: () => void;
}

const ARTICLE = '4469475589268';

/**
 * These are translation keys, not texts, handed as they are to the list. Translating them here
 * would fix the language when the module loads.
 */
const NOTES: Benefit[] = [
  { title: 'key_changes', desc: ['send_order_intro_key_change_1', 'send_order_intro_key_change_2'] },
  { title: 'please_note', desc: ['send_order_intro_note_detail'] },
];

function getPicture(locale = '') {
  // The exact match must come first, since 'zh-CN' also contains 'zh-'. So 'zh-TW' and 'zh-HK' get
  // the second picture, while 'en-US' or an undefined locale gets the English one.
  if (locale === 'zh-CN') return icon.paymentSettingZH;
  return locale.includes('zh-') ? icon.paymentSettingZHTW : icon.paymentSettingEN;
}

function Content({ route }: { route?: { params?: SendOrderModesIntroParams } }) {
  const { handleConfirm, handleLearnMore } = route?.params ?? {};
  const exit = useSheetExit(() => {});

  const learnMore = () => {
    const url = getQuandrelHelpCenterUrl(ARTICLE);
    // The caller's handler and the push are handed to the exit as one callback, so the handler
    // runs before the article is pushed.
    exit.leave(() => {
      handleLearnMore?.();
      NavigationService.push({ screen: 'DappView', passProps: { url } });
    });
    track('quandrel_iex_upgrade_more', { url, actionType: 'click' });
  };
  const confirm = () => {
    exit.leave(handleConfirm);
    track('quandrel_iex_upgrade_confirm', { actionType: 'click' });
  };

  return (
    <OnboardPageFrame learnMore={learnMore} hasGestureHeader leaveTitle={t('understood')} leave={confirm}>
      <GestureHeader gestureHeaderStyle={styles.white} />
      <ScrollView contentContainerStyle={styles.page}>
        <Text accessibilityRole="header" style={styles.title}>
          {t('send_order_intro_title')}
        </Text>
        <Image source={getPicture(selectLocale())} style={styles.picture} />
        <Text style={styles.summary}>{t('send_order_intro_summary')}</Text>
        <BenefitList benefits={NOTES} />
      </ScrollView>
    </OnboardPageFrame>
  );
}

/** Explains the two ways in which a trade is sent and its miner fee paid. */
export const SendOrderModesIntroModal = withModal(perOpening(Content));

export const sendOrderModesIntroModal = {
  show: (params: SendOrderModesIntroParams = {}): void =>
    NavigationService.navigate(withModalName('SendOrderModesIntroModal', params)),
  // Pops without naming a screen, so call it only while this modal is on top.
  hide: (): void => NavigationService.pop(),
};

const styles = StyleSheet.create({
  white: { backgroundColor: color.white },
  page: { paddingHorizontal: 20, paddingTop: 10, paddingBottom: 30 },
  title: { color: color.t2, fontSize: 21, lineHeight: 29, fontWeight: '600' },
  picture: { alignSelf: 'center', marginTop: 20 },
  summary: { marginTop: 20, color: color.t4, fontSize: 15, lineHeight: 23 },
});
