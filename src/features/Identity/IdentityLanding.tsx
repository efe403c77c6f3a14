import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { selectMigrationModalVisible } from '@/store/localData/globalSelectors';
import { updateMigrationModalVisible } from '@/store/localData/globalSetters';
import { Image, type ImageSource } from '@/ui';
import { BottomDialog } from '@/ui/dialog/BottomDialog';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { HelpArticleLink } from './HelpArticleLink';
import { LandingCarousel } from './LandingCarousel';

const MIGRATION_ARTICLE = '360035597513';

/** The least height, in points, that leaves room for the pictures: a phone held sideways has less. */
const PICTURES_HEIGHT = 480;

const create = () => NavigationService.navigate({ screen: 'IdentityNew' });

const recover = () => {
  track('identity_landing$recover', { to: 'identity_recover' });
  NavigationService.navigate({ screen: 'IdentityRecover' });
};

const openMigrationHelp = () => toHelpCenter(t('migrate_wallet_from_velmorav1'), MIGRATION_ARTICLE);

function IdentityLandingScreen() {
  const { top, bottom } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
      <View style={styles.brand}>
        <Image source={icon.velmoraLogo} style={styles.logo} />
        <Text accessibilityRole="header" style={styles.name}>
          Velmora
        </Text>
      </View>
      {height >= PICTURES_HEIGHT && <LandingCarousel />}
      <View style={styles.entries}>
        <Entry
          isMain
          testID="createIdentity"
          picture={icon.addBlack}
          title={t('create_identity')}
          text={t('create_identity_desc')}
          onPress={create}
        />
        <Entry
          testID="recoverIdentity"
          picture={icon.passwordKey}
          title={t('recover_identity')}
          text={t('recover_identity_desc')}
          onPress={recover}
        />
      </View>
      <HelpArticleLink
        text={t('migrate_wallet_from_velmorav1')}
        onPress={openMigrationHelp}
        style={styles.help}
      />
      <MigrationNote />
    </View>
  );
}

interface EntryProps {
  picture: ImageSource;
  title: string;
  text: string;
  isMain?: boolean;
  onPress: () => void;
  testID: string;
}

const Entry = ({ picture, title, text, isMain = false, onPress, testID }: EntryProps) => (
  <Pressable
    accessibilityRole="button"
    testID={testID}
    onPress={onPress}
    style={({ pressed }) => [styles.entry, isMain && styles.mainEntry, pressed && styles.pressed]}
  >
    <View style={[styles.badge, isMain && styles.mainBadge]}>
      <Image source={picture} tintColor={isMain ? color.white : color.main} style={styles.badgeIcon} />
    </View>
    <View style={styles.texts}>
      <Text style={[styles.title, isMain && styles.mainTitle]}>{title}</Text>
      <Text style={[styles.text, isMain && styles.mainText]}>{text}</Text>
    </View>
    <Image source={icon.forward} tintColor={isMain ? color.white : color.t5} style={styles.arrow} />
  </Pressable>
);

/** Shows when wallets of the previous major version came before there was an identity to take them. */
function MigrationNote() {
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

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  brand: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 20,
    marginBottom: 8,
  },
  logo: { width: 26, height: 26, marginRight: 8 },
  name: { color: color.t2, fontSize: 19, lineHeight: 26, fontWeight: '600' },
  entries: { marginTop: 24, marginHorizontal: 20, borderRadius: 16, overflow: 'hidden' },
  entry: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 12,
    paddingHorizontal: 16,
    backgroundColor: '#EEF6FC',
  },
  mainEntry: { backgroundColor: color.main },
  pressed: { opacity: 0.85 },
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: color.white,
  },
  mainBadge: { backgroundColor: 'rgba(255, 255, 255, 0.2)' },
  badgeIcon: { width: 22, height: 22 },
  texts: { flex: 1, marginHorizontal: 14 },
  title: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  mainTitle: { color: color.white },
  text: { color: color.t4, fontSize: 13, lineHeight: 19 },
  mainText: { color: 'rgba(255, 255, 255, 0.85)' },
  arrow: { width: 20, height: 20 },
  help: { marginVertical: 18 },
});
