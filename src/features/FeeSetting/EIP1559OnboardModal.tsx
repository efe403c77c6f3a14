/*
 * Introduces the EIP-1559 fee range once, in a modal sheet, and remembers in storage that it was
 * shown. A caller asks shouldEmit first and then calls show, which opens the sheet and sets the
 * mark. show itself does not look at the mark, so it can also serve a help button that opens the
 * sheet again.
 */
import { ScrollView, Text } from 'react-native';
import { storage } from '@/base/storage';
import { type Benefit, BenefitList, OnboardPageFrame } from '@/features/Common/OnboardPage';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { delay } from '@/services/tasks/tasks';
import { GestureHeader } from '@/ui/modal/Layout';
import { withModal, withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet } from '@/ui/style';
import { HelpLink } from './types';

const SHOWN_KEY = storage.KEYS.EIP1559_ONBOARD_STORAGE_KEY;
/** The sheet has left by then. */
const CLOSING_TIME = 300;

/** The introduction to fees that are a range. */
export const onboard = {
  /** Whether it was never shown. */
  async shouldEmit(): Promise<boolean> {
    try {
      // Any stored value counts as shown; show writes '1'.
      return !(await storage.getItem(SHOWN_KEY));
    } catch {
      // A failed read counts as shown: the user rather misses the introduction than meets it at
      // every visit.
      return false;
    }
  },
  show(): void {
    // The screen that it introduces may have been opened just now.
    NavigationService.navigateWithoutThrottle(withModalName('EIP1559OnboardModal'));
    // The mark is set on opening, not on leaving, so it holds however the sheet is closed. Nobody
    // waits for the write; if it fails, the sheet may just appear once more.
    storage.setItem(SHOWN_KEY, '1').catch(() => {});
  },
  hide(): void {
    NavigationService.pop();
  },
};

async function learnMore() {
  // The order matters: hide pops the top screen, so it has to run before the help page is opened,
  // or it could close that page instead.
  onboard.hide();
  await delay(CLOSING_TIME);
  toHelpCenter('', HelpLink.ETHEREUM);
}

const benefits: Benefit[] = [
  {
    title: 'major_changes',
    desc: ['estimated_miner_fee_be_a_range', 'tx_finished_in_fee_range', 'tx_pay_in_fee_range'],
  },
  { title: 'miner_fee_range', desc: ['min_fee_is_real_time_cost', 'max_fee_is_estimated_max_cost'] },
];

const Content = () => (
  <OnboardPageFrame learnMore={learnMore} hasGestureHeader leaveTitle={t('understood')} leave={onboard.hide}>
    <GestureHeader gestureHeaderStyle={styles.white} />
    <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.body}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('Velmora_now_supports_EIP1559')}
      </Text>
      <Text style={styles.text}>{t('sending_EIP1559_tx_via_new_fee_mechanism')}</Text>
      <BenefitList benefits={benefits} />
      <Text style={styles.footnote}>* {t('the_miner_fee_charged_by_the_ethereum')}</Text>
    </ScrollView>
  </OnboardPageFrame>
);

Content.navigationOptions = { headerShown: false, title: '' };

export const EIP1559OnboardModal = withModal(Content);

const styles = StyleSheet.create({
  white: { backgroundColor: color.white },
  body: { paddingHorizontal: 20, paddingTop: 10, paddingBottom: 30 },
  title: { color: color.t2, fontSize: 21, lineHeight: 29, fontWeight: '600' },
  text: { marginTop: 10, color: color.t4, fontSize: 15, lineHeight: 23 },
  footnote: { marginTop: 26, color: color.t4, fontSize: 13, lineHeight: 19 },
});
