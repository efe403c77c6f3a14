/*
 * Asks for an email address in a modal card and subscribes it. The typed text lives in local
 * state; `subscribe` checks it, sends it to the identity's profile on the server, copies it to the
 * store and closes the dialog, in that order. A failure goes to `tellFailure` and leaves the
 * dialog open with the text in place. The parent owns the visibility: this component only calls
 * `onClose`.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { COMPANY_NAME } from '@/base/buildConfig';
import { isValidEmail } from '@/base/validators';
import { t } from '@/i18n/translate';
import { api } from '@/services/api/api';
import { updateIdentity } from '@/store/identityActions';
import { dispatch } from '@/store/storeAccessor';
import { Button, Image, Modal, NewFormInput } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { draw } from '@/ui/icon/draw';
import { usePage } from '@/ui/navigation/usePage';
import { color, StyleSheet } from '@/ui/style';
import { tellFailure } from './exportPhrase';

/**
 * The corner picture is 72 wide and sits 4 from the card's right edge, so it reaches 76 inwards.
 * The title keeps clear of it with the card's padding of 20 plus its own right margin of 56, which
 * is 76 too. Change these together.
 */
const postmark = draw(
  72,
  72,
  `<g fill="none" stroke="${color.main}" stroke-opacity=".3" stroke-width="2" stroke-linecap="round"><circle cx="44" cy="28" r="21"/><circle cx="44" cy="28" r="15"/><path d="M2 20q6-5 12 0t12 0M2 28q6-5 12 0t12 0M2 36q6-5 12 0t12 0M37 25l7 5 7-5M36 22h16v12H36z"/></g>`,
);

/** Subscribes an address to the newsletter. */
export function NewsletterDialog({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const [email, setEmail] = useState('');
  const page = usePage();

  const subscribe = async () => {
    // A malformed address ends here, before any request, and the dialog stays open for a
    // correction.
    if (!isValidEmail(email)) return showAlert(null, t('invalid_email'));
    try {
      await page.during(t('submitting'), () => api.identity.updateIdentityProfile({ email }));
      // Runs only once the server has accepted the address, so a rejected request leaves the
      // store's address as it was.
      dispatch(updateIdentity({ email }));
      onClose();
    } catch (error) {
      tellFailure(error);
    }
  };

  // The back button, the backdrop and swiping are turned off as ways to close, so a stray touch
  // doesn't discard a half-typed address.
  return (
    <Modal
      isVisible={visible}
      avoidKeyboard
      backButtonClose={false}
      backdropPressToClose={false}
      swipeToClose={false}
      onDecline={onClose}
      accessibilityLabel={t('subscribe_email')}
    >
      <View style={styles.card}>
        <Image source={postmark} style={styles.postmark} />
        <Text accessibilityRole="header" style={styles.title}>
          {t('subscribe_email')}
        </Text>
        <NewFormInput
          testID="email"
          placeholder={t('email')}
          keyboardType="email-address"
          autoComplete="email"
          autoCorrect={false}
          value={email}
          onChangeText={setEmail}
          wrapperStyle={styles.field}
          containerStyle={styles.fieldBox}
        />
        <Text style={styles.terms}>
          {t('subscribe_means_agreeing_to_$company_service', { company: COMPANY_NAME })}
        </Text>
        <View style={styles.buttons}>
          <Button type="ghost" testID="later" title={t('later')} onPress={onClose} style={styles.button} />
          <Button testID="subscribe" title={t('agree_subscribe')} onPress={subscribe} style={styles.button} />
        </View>
      </View>
    </Modal>
  );
}

/**
 * The card's inner width is 327 - 2 * 20 = 287; two buttons of 138 take 276 and leave a gap of 11.
 */
const styles = StyleSheet.create({
  card: { width: 327, padding: 20, borderRadius: 16, overflow: 'hidden', backgroundColor: color.white },
  postmark: { position: 'absolute', top: 4, right: 4 },
  title: { marginTop: 8, marginRight: 56, color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  field: { marginTop: 28, marginBottom: 12 },
  fieldBox: { backgroundColor: color.t9 },
  terms: { color: color.t4, fontSize: 13, lineHeight: 19 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 20 },
  button: { width: 138, height: 46 },
});
