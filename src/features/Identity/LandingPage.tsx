/*
 * Draws the first choices a user has: create an identity, recover one, or read the help article.
 * The page keeps no state of its own; every press goes to onChoose, and the caller hands back
 * waitingFor while the choice cannot be opened yet. That value turns the arrow of the matching
 * entry into a spinner. The pictures come from the caller too, and are drawn only where the window
 * is high enough.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, Text, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { HelpArticleLink } from './HelpArticleLink';

/**
 * The values double as the keys that waitingFor is compared with. 'help' has no spinner, so
 * waiting for it changes nothing on the page.
 */
export type LandingChoice = 'create' | 'recover' | 'help';

/** The least height, in points, that leaves room for the pictures: a phone held sideways has less. */
const PICTURES_HEIGHT = 480;

interface Props {
  pictures: ReactNode;
  /**
   * Can be called again while waitingFor is set, because a waiting entry stays pressable.
   */
  onChoose: (choice: LandingChoice) => void;
  /** What was chosen while the app could not open it yet. */
  waitingFor?: LandingChoice;
}

/** What the landing page shows. The start picture is drawn with it too, so it asks little of the app. */
export function LandingPage({ pictures, onChoose, waitingFor }: Props) {
  // Follows the window, so turning the phone adds or drops the pictures: a height of 844 shows
  // them, 390 does not, and exactly 480 still does.
  const { height } = useWindowDimensions();
  return (
    <>
      <View style={styles.brand}>
        <Image source={icon.velmoraLogo} style={styles.logo} />
        <Text accessibilityRole="header" style={styles.name}>
          Velmora
        </Text>
      </View>
      {height >= PICTURES_HEIGHT && pictures}
      <View style={styles.entries}>
        <Entry
          isMain
          testID="createIdentity"
          picture={icon.addBlack}
          title={t('create_identity')}
          text={t('create_identity_desc')}
          isWaiting={waitingFor === 'create'}
          onPress={() => onChoose('create')}
        />
        <Entry
          testID="recoverIdentity"
          picture={icon.passwordKey}
          title={t('recover_identity')}
          text={t('recover_identity_desc')}
          isWaiting={waitingFor === 'recover'}
          onPress={() => onChoose('recover')}
        />
      </View>
      <HelpArticleLink
        text={t('migrate_wallet_from_velmorav1')}
        onPress={() => onChoose('help')}
        style={styles.help}
      />
    </>
  );
}

interface EntryProps {
  picture: ImageSource;
  title: string;
  text: string;
  isMain?: boolean;
  isWaiting: boolean;
  onPress: () => void;
  testID: string;
}

/**
 * One row with a badge, two texts and a mark at its end. With isMain it is drawn light on the main
 * colour, otherwise dark on a pale ground.
 */
function Entry({ picture, title, text, isMain = false, isWaiting, onPress, testID }: EntryProps) {
  // Shared by the badge picture and the spinner. The arrow picks its own colour, as it is fainter
  // than the badge on the entry that is not the main one.
  const tint = isMain ? color.white : color.main;
  return (
    <Pressable
      accessibilityRole="button"
      testID={testID}
      onPress={onPress}
      style={({ pressed }) => [styles.entry, isMain && styles.mainEntry, pressed && styles.pressed]}
    >
      <View style={[styles.badge, isMain && styles.mainBadge]}>
        <Image source={picture} tintColor={tint} style={styles.badgeIcon} />
      </View>
      <View style={styles.texts}>
        <Text style={[styles.title, isMain && styles.mainTitle]}>{title}</Text>
        <Text style={[styles.text, isMain && styles.mainText]}>{text}</Text>
      </View>
      {isWaiting ? (
        <ActivityIndicator color={tint} />
      ) : (
        <Image source={icon.forward} tintColor={isMain ? color.white : color.t5} style={styles.arrow} />
      )}
    </Pressable>
  );
}

/**
 * The entries have no corners of their own: the container rounds both as one block, and its hidden
 * overflow cuts their backgrounds to that shape.
 */
const styles = StyleSheet.create({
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
