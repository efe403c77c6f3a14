/*
 * Shows the landing page inside the app and carries out what the user chooses through
 * landingActions. It takes over from the splash, keeps a note of where the next start should
 * begin, and follows up a choice that was made before this page was there. The migration note lies
 * over the page for as long as its flag in the store is set.
 */
import { useEffect, useLayoutEffect } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { rememberNextStart, replaceSplash } from '@/platform/splash';
import { selectMigrationModalVisible } from '@/store/localData/globalSelectors';
import { updateMigrationModalVisible } from '@/store/localData/globalSetters';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { BottomDialog } from '@/ui/dialog/BottomDialog';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { takeEarlyChoice } from './earlyChoice';
import { LandingCarousel } from './LandingCarousel';
import { LandingPage } from './LandingPage';
import { landingActions } from './landingActions';

function IdentityLandingScreen() {
  const { top, bottom } = useSafeAreaInsets();

  // A layout effect runs before the page is painted, so the splash is replaced no later than that.
  // Leaving the page sets the next start to home.
  useLayoutEffect(() => {
    replaceSplash();
    return () => rememberNextStart('home');
  }, []);

  // The page stays below while a new identity is being backed up.
  const hasIdentity = Boolean(useSelector(selectIdentity).identifier);
  // Runs again when an identity appears while this page is still mounted, so an app closed in the
  // middle of the backup starts at home next time.
  useLayoutEffect(() => rememberNextStart(hasIdentity ? 'home' : 'landing'), [hasIdentity]);

  // Looks for an early choice once, on mount. It goes through addDelayTask, whereas a press on
  // this page calls its action directly.
  useEffect(() => {
    const choice = takeEarlyChoice();
    if (choice) NavigationService.addDelayTask(landingActions[choice]);
  }, []);

  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
      <LandingPage pictures={<LandingCarousel />} onChoose={(choice) => landingActions[choice]()} />
      <MigrationNote />
    </View>
  );
}

/** Shows when wallets of the previous major version came before there was an identity to take them. */
function MigrationNote() {
  // The button only clears the flag in the store; the dialog closes because this selector then
  // gives false.
  const isVisible = useSelector(selectMigrationModalVisible);
  return (
    <BottomDialog
      visible={isVisible}
      position="center"
      headTitle={t('v1_migration_note')}
      icon={icon.velmoraLogo}
      title={t('create_identity_then_migration_wallets')}
      description={t('create_identity_management_multiple_chain_wallets')}
      rightButton={{ title: t('understood'), onPress: () => updateMigrationModalVisible(false) }}
    />
  );
}

IdentityLandingScreen.navigationOptions = { headerShown: false };

export const IdentityLanding = withScreenComponent(IdentityLandingScreen);

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: color.white } });
