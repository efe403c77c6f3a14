/*
 * Presents the features of a new version as a scrolling list under a heading that begins with the
 * app's version number. The rows come from a constant table, whose entries name an icon and a text
 * key. The page frame receives learnMore, which closes the sheet and opens a help article outside
 * it. Nothing here records that the sheet has been seen.
 */
import { ScrollView, Text, View } from 'react-native';
import { getVersion } from '@/base/device';
import { OnboardPageFrame } from '@/features/Common/OnboardPage';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { getHelpCenterUrl } from '@/services/support/pages';
import { Image } from '@/ui';
import { GestureHeader } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * Goes to getHelpCenterUrl, which makes the address of the article from it.
 */
const ARTICLE = '5974072060569';

/**
 * Each title serves three times: as text key, as React key and, with "_desc" added, as the key of
 * the description. "new_arbitrum_wallet" thus needs "new_arbitrum_wallet_desc" as well, and no
 * title may occur twice. The const assertion keeps the names literal, so they can index the icons.
 */
const FEATURES = [
  { icon: 'versionOnboardArbitrum', title: 'new_arbitrum_wallet' },
  { icon: 'versionOnboardNetworkSwitch', title: 'optimized_ethereum_network_switch' },
  { icon: 'versionOnboardFee', title: 'quandrel_supports_tokens_to_pay_fee' },
  { icon: 'versionOnboardFunctionbar', title: 'home_page_add_new_function_bar' },
] as const;

/**
 * Closes the sheet before the link opens, so it is not in the way when the user returns. A link
 * that fails to open is ignored, and the sheet stays closed.
 */
function learnMore() {
  NavigationService.pop();
  openUrl(getHelpCenterUrl(ARTICLE)).catch(() => {});
}

const Content = () => (
  <OnboardPageFrame learnMore={learnMore} hasGestureHeader>
    <GestureHeader gestureHeaderStyle={styles.white} />
    <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
      <Text accessibilityRole="header" style={styles.title}>
        {`${getVersion()} ${t('new_version_feature_introduction')}`}
      </Text>
      {FEATURES.map((feature) => (
        <View key={feature.title} style={styles.feature}>
          <Image source={icon[feature.icon]} style={styles.icon} />
          <View style={styles.texts}>
            <Text style={styles.name}>{t(feature.title)}</Text>
            <Text style={styles.text}>{t(`${feature.title}_desc`)}</Text>
          </View>
        </View>
      ))}
    </ScrollView>
  </OnboardPageFrame>
);

/** Introduces what a new version brings. */
export const NewVersionOnboardModal = withModal(Content);

/**
 * Defined after the component, which reads the styles only on rendering.
 */
const styles = StyleSheet.create({
  white: { backgroundColor: color.white },
  page: { paddingHorizontal: 20, paddingBottom: 30 },
  title: {
    marginTop: 20,
    marginBottom: 12,
    fontSize: 24,
    lineHeight: 32,
    fontWeight: '600',
    color: color.t2,
  },
  feature: { flexDirection: 'row', marginTop: 24 },
  icon: { width: 45, height: 45 },
  texts: { flex: 1, marginLeft: 15, gap: 4 },
  name: { fontSize: 16, lineHeight: 22, fontWeight: '500', color: color.t2 },
  text: { fontSize: 14, lineHeight: 20, color: color.t13 },
});
