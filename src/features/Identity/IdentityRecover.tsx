/*
 * Brings an identity back from a typed phrase and a new password, then opens the wallet screen for
 * it. A press checks the phrase and the password fields together, tidies the phrase and hands both
 * to the key store, whose answer is recorded. Success sets a flag that bars a further press and
 * lets the next blur wipe phrase and passwords, while a failure leaves the fields filled for
 * another try.
 */
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { messageOf } from '@/base/text';
import { FormPage } from '@/features/Common/FormPage';
import { checkForm, formFail, formLoading, formSuccess, useLoadingForm } from '@/features/Common/form';
import { ImportTextArea } from '@/features/Common/ImportTextArea';
import { useIsKeyboardOpen } from '@/features/Common/keyboard';
import { MnemonicWordSuggestions } from '@/features/Common/MnemonicWordSuggestions';
import { mnemonicRules, tidyMnemonic } from '@/features/Common/mnemonicWords';
import { getPlainHeader, PageTitle, renderHelpButton } from '@/features/Common/pageParts';
import { getPasswordRules, type NewPassword } from '@/features/Common/passwordRules';
import { useBanner } from '@/features/Common/useBanner';
import { useMnemonicEntry } from '@/features/Common/useMnemonicEntry';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { updateTerms } from '@/store/localData/globalSetters';
import { getNetwork } from '@/store/wallets/derivations';
import { RECOVERED_IDENTITY, SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { AgreementBar } from './AgreementBar';
import { enterMainStack } from './enterMainStack';
import { HelpArticleLink } from './HelpArticleLink';
import { DEFAULT_NAME } from './identityName';
import { emptyPassword, PasswordFields } from './PasswordFields';
import { recordIdentity } from './recordIdentity';

const HELP_ARTICLE = '360035108954';
const KEYS_ARTICLE = '360035109054';

/**
 * The record is written after the key store has answered, so a phrase it turns down throws here
 * and leaves the store as it was. The name isn't asked for: a recovered identity starts as
 * DEFAULT_NAME.
 */
async function recover(mnemonic: string, { password, passwordHint }: NewPassword) {
  const answer = await legacyKeyStore.recoverIdentity({
    name: DEFAULT_NAME,
    mnemonic,
    password,
    passwordHint,
    network: getNetwork(),
    source: RECOVERED_IDENTITY,
    segWit: SEGWIT_P2WPKH,
  });
  // Whoever could type the phrase has it, so the identity counts as backed up from the start.
  recordIdentity(answer, { name: DEFAULT_NAME, isBackup: true }, { password, passwordHint });
}

function IdentityRecoverScreen({ navigation }: ScreenProps) {
  const form = useLoadingForm();
  const banner = useBanner();
  const entry = useMnemonicEntry(banner);
  const [values, setValues] = useState(emptyPassword);
  const [isAgreed, setIsAgreed] = useState(false);
  const [isDone, setIsDone] = useState(false);
  const { password, passwordConfirm } = values;

  useScreenHandlers({
    goHelp: () => toHelpCenter(t('how_to_recover_identity'), HELP_ARTICLE),
    // Before success a blur keeps the input, so that going to another screen and back doesn't cost
    // the user a typed phrase.
    onDidBlur: () => {
      if (!isDone) return;
      // Phrase and password have done their work.
      entry.clear();
      setValues(emptyPassword);
    },
  });

  // The password is that of the render whose submit ran, so clearing the state on blur doesn't
  // empty the parameters already passed on.
  const openWalletSelection = (mnemonic: string) =>
    NavigationService.navigateWithoutThrottle({
      screen: 'IdentityWalletDerive',
      passProps: {
        password,
        mnemonic,
        type: 'recover',
        fromIdentityScreenStack: true,
        // No backup guide here, unlike after a creation: the wallet screen leads straight to the
        // main stack.
        blurCallback: () => enterMainStack(navigation),
      },
    });

  const submit = async () => {
    Keyboard.dismiss();
    const fields = { mnemonic: entry.mnemonic, ...values };
    const rules = { ...mnemonicRules, ...getPasswordRules(values) };
    // The loading test comes first, so a second press during a recovery ends before the rules run.
    // The rules see the phrase as typed; tidying follows.
    if (form.isLoading || !checkForm(form, rules, fields)) return;
    // Words parted by line breaks or several spaces come out joined by single ones. This form goes
    // both to the key store and to the wallet screen, which derives from it.
    const mnemonic = tidyMnemonic(entry.mnemonic);
    try {
      if (isAgreed) {
        track('identity_service$confirm', { type: 'recovery' });
        updateTerms({ agree: true });
      }
      formLoading(form, true, t('recovering'));
      await recover(mnemonic, values);
      // Set after recover has resolved, so a failure leaves it false and the input survives a
      // blur. Once loading ends, this is what keeps the button disabled, as the fields are still
      // filled.
      setIsDone(true);
      formSuccess(form, () => showSuccess(t('success'), () => openWalletSelection(mnemonic)));
      track('identity_password$confirm', { type: 'recover', is_success: true });
    } catch (error) {
      const message = messageOf(error);
      formFail(form, tt(message));
      track('identity_password$confirm', { type: 'recover', is_success: false, message });
    }
  };

  // The phrase and its suggestions need all the room above the keyboard.
  const isTypingPhrase = useIsKeyboardOpen() && entry.isFocused;
  // The hint is left out: an empty one doesn't hold the button back.
  const isIncomplete = !entry.mnemonic || !password || !passwordConfirm;
  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <>
          <MnemonicWordSuggestions entry={entry} />
          {isTypingPhrase ? null : (
            <AgreementBar
              type="recover"
              title={t('recover_identity')}
              isAgreed={isAgreed}
              onChangeAgreed={setIsAgreed}
              disabled={isIncomplete || form.isLoading || isDone || !isAgreed}
              onPress={submit}
            />
          )}
        </>
      }
    >
      <PageTitle title={t('recover_identity')} text={t('recover_identity_desc_new')} />
      <ImportTextArea
        testID="mnemonic"
        label={t('mnemonic')}
        placeholder={t('mnemonic_split_by_space')}
        numberOfLines={3}
        {...entry.fieldProps}
      />
      <PasswordFields
        values={values}
        onChange={setValues}
        tip={{ banner, purpose: 'identity_password_function' }}
      />
      <HelpArticleLink
        text={t('how_to_import_privatekey_or_keystore')}
        onPress={() => toHelpCenter(t('how_to_import_privatekey_or_keystore'), KEYS_ARTICLE)}
      />
    </FormPage>
  );
}

IdentityRecoverScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  ...getPlainHeader(color.t9),
  ...renderHelpButton(route, t('how_to_recover_identity')),
});

export const IdentityRecover = withScreenComponent(IdentityRecoverScreen);

const styles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 24 },
});
