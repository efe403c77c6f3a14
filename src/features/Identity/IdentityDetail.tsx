/*
 * Shows the identifier, avatar, name and newsletter address of the identity, and lets the user
 * copy the first and change the name. The data comes from the store, so a rename needs no local
 * copy: the prompt hands its text to rename, which dispatches the update, and the selector then
 * brings the new name to the page. Whether the newsletter dialog is open is the only state kept
 * here.
 */
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { captureException } from '@/base/errorReporter';
import { copyText } from '@/features/Common/copyText';
import { SettingItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { updateIdentity } from '@/store/identityActions';
import { dispatch } from '@/store/storeAccessor';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { defaultAvatars } from '@/ui/icon/avatars';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { getShownName } from './identityName';
import { NewsletterDialog } from './NewsletterDialog';

const HELP_ARTICLE = '900000047346';
/**
 * Compared with the string's length, which counts UTF-16 units, so an emoji made of two units uses
 * up two of the twelve.
 */
const LONGEST_NAME = 12;

/**
 * Trims before it measures, so blanks at the ends do not count: Anna of Oslo with a blank on
 * either side has 14 characters, comes down to 12 and is accepted. A text of blanks alone is
 * dropped without a message, and one that is too long raises an alert; in both cases the stored
 * name stays.
 */
function rename(text: string): void {
  const name = text.trim();
  if (!name) return;
  if (name.length > LONGEST_NAME) showAlert(null, t('invalid_identity_name'), [{ text: t('confirm') }]);
  else dispatch(updateIdentity({ name }));
}

function IdentityDetailScreen() {
  const { identifier, name, email } = useSelector(selectIdentity);
  const [isSubscribing, setIsSubscribing] = useState(false);
  const shownName = getShownName(name);

  // The present name is only a placeholder, not text to edit. An empty answer therefore ends at
  // the empty check in rename and does not change the name.
  const askForName = () =>
    showPrompt({ title: t('change_identity_name'), message: '', placeholder: shownName, onConfirm: rename });

  // A copy that fails goes to captureException, as the rejected promise would otherwise stay
  // unhandled. The newsletter row shows the address in place of the arrow once there is one, but
  // pressing it opens the dialog in both cases.
  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.head}>
          <View style={styles.line}>
            <Text style={styles.label}>{t('id')}</Text>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={t('help_center')}
              testID="idHelp"
              hitSlop={12}
              onPress={() => toHelpCenter(null, HELP_ARTICLE)}
            >
              <Image source={icon.helpGrayMin} style={styles.help} />
            </Pressable>
          </View>
          <Pressable
            accessibilityRole="button"
            accessibilityHint={t('copy')}
            testID="identifier"
            onPress={() => copyText(identifier, t('id_copied')).catch(captureException)}
            style={({ pressed }) => pressed && styles.pressed}
          >
            <Text style={styles.identifier}>{identifier}</Text>
          </Pressable>
        </View>
        <View style={styles.section}>
          <SettingItem
            title={t('avatar')}
            hasArrow={false}
            extraAfter={<Image source={defaultAvatars[0]} style={styles.avatar} />}
          />
          <SettingItemBorder />
          <SettingItem
            testID="rename"
            title={t('identity_name')}
            extraAfter={shownName}
            onPress={askForName}
          />
        </View>
        <View style={styles.section}>
          <SettingItem
            testID="newsletter"
            title={t('newsletter')}
            hasArrow={!email}
            extraAfter={email}
            onPress={() => setIsSubscribing(true)}
          />
        </View>
        <Text style={styles.note}>{t('subscribe_velmora_news')}</Text>
      </ScrollView>
      <NewsletterDialog visible={isSubscribing} onClose={() => setIsSubscribing(false)} />
    </View>
  );
}

// As a function this looks up the title when the options are asked for, not when the module loads,
// so it follows the language in force at that time.
IdentityDetailScreen.navigationOptions = () => ({ title: t('identity_info') });

export const IdentityDetail = withScreenComponent(IdentityDetailScreen);

/**
 * The help icon is 15 in size with 5 of margin on its left, so together with the hitSlop of 12 its
 * touch area comes to 44 by 39. The avatar's radius of 16 is half its width, which makes it a
 * circle.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingVertical: 12 },
  head: { paddingHorizontal: 20, paddingVertical: 16, backgroundColor: color.white },
  line: { flexDirection: 'row', alignItems: 'center' },
  label: { color: color.t4, fontSize: 13, lineHeight: 19 },
  help: { width: 15, height: 15, marginLeft: 5 },
  identifier: { marginTop: 6, color: color.t2, fontSize: 15, lineHeight: 22 },
  pressed: { opacity: 0.6 },
  section: { marginTop: 12 },
  avatar: { width: 32, height: 32, borderRadius: 16 },
  note: { marginTop: 8, marginHorizontal: 20, color: color.t4, fontSize: 12, lineHeight: 18 },
});
