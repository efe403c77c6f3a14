/*
 * Creates a new identity from a name, a password and a hint, then leads on to picking its wallets.
 * A press on the button validates the fields, has the key store make the identity, records it and
 * exports its phrase with the same password. Password and phrase go to the wallet screen as
 * parameters, and the backup guide follows that one. The export is a step of its own: when it
 * fails, the identity still counts as created and the user goes on to the main stack.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, Pressable, Text } from 'react-native';
import { useSelector } from 'react-redux';
import { messageOf } from '@/base/text';
import { FormPage } from '@/features/Common/FormPage';
import { formFail, formLoading, formSuccess, useLoadingForm } from '@/features/Common/form';
import { getPlainHeader, PageTitle, renderHelpButton } from '@/features/Common/pageParts';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { updateTerms } from '@/store/localData/globalSetters';
import { getNetwork } from '@/store/wallets/derivations';
import { NEW_IDENTITY, SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { withModalName } from '@/ui/modal/withModal';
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
import { NamePasswordForm, type NamePasswordFormHandle, type NamePasswordValue } from './NamePasswordForm';
import { recordIdentity } from './recordIdentity';

const HELP_ARTICLE = '360035597853';
/**
 * The limit itself is allowed: an answer with three wallets passes, one with four throws
 * identity_multi_error before anything is recorded.
 */
const MOST_WALLETS = 3;

/** Makes the identity and records it; gives the identifier. */
async function create({ name, password, passwordHint }: NamePasswordValue): Promise<string> {
  const answer = await legacyKeyStore.createIdentity({
    name,
    password,
    passwordHint,
    network: getNetwork(),
    source: NEW_IDENTITY,
    segWit: SEGWIT_P2WPKH,
  });
  if (answer.wallets.length > MOST_WALLETS) throw new Error('identity_multi_error');
  // isBackup is false because the user hasn't been shown the phrase yet; the recovery, where the
  // phrase is typed in, records true.
  recordIdentity(answer, { name, isBackup: false }, { password, passwordHint });
  return answer.identifier;
}

/**
 * With password and phrase at hand, the wallet screen neither asks for the one nor exports the
 * other. It calls blurCallback once it is finished, also when no chain was picked.
 */
const openWalletSelection = (password: string, mnemonic: string) =>
  NavigationService.navigateWithoutThrottle({
    screen: 'IdentityWalletDerive',
    passProps: {
      password,
      mnemonic,
      type: 'create',
      fromIdentityScreenStack: true,
      // Takes the place of the selection, and with it of the password in its parameters.
      blurCallback: () =>
        NavigationService.replaceWithoutThrottle({
          screen: 'IdentityBackupGuide',
          passProps: { data: mnemonic, comeFrom: 'identityBackup' },
        }),
    },
  });

function IdentityNewScreen({ navigation }: ScreenProps) {
  const hasIdentity = Boolean(useSelector(selectIdentity).identifier);
  const fields = useRef<NamePasswordFormHandle>(null);
  const form = useLoadingForm();
  // True holds the button back, and it starts that way. The form's onButtonEnable is wired
  // straight to this setter, so passing true there means the fields are still incomplete.
  const [isIncomplete, setIsIncomplete] = useState(true);
  const [isAgreed, setIsAgreed] = useState(false);
  // Serves as the React key of the fields: a new number mounts a fresh form and drops the state
  // the old one held. The blur handler counts it up once an identity exists; a blur before that
  // leaves the fields alone.
  const [formKey, setFormKey] = useState(0);

  useEffect(() => NavigationService.navigateWithoutThrottle(withModalName('IdentityOnboardModal')), []);

  useScreenHandlers({
    goHelp: () => toHelpCenter(t('how_to_create_identity'), HELP_ARTICLE),
    // The password has done its work.
    onDidBlur: () => hasIdentity && setFormKey(formKey + 1),
  });

  const exportPhrase = async (identifier: string, password: string) => {
    try {
      const { mnemonic } = await legacyKeyStore.exportIdentity({ identifier, password });
      formSuccess(form, () =>
        showSuccess(t('create_successful'), () => openWalletSelection(password, mnemonic)),
      );
    } catch (error) {
      // The identity is there: its phrase can be shown and its wallets be added at any time.
      formFail(form, tt(messageOf(error)), () => enterMainStack(navigation));
    }
  };

  const submit = useFirstPress(async () => {
    Keyboard.dismiss();
    // hasIdentity belongs to the last render, whereas selectIdentity() reads the store at the time
    // of the press, so an identity recorded in the meantime stops a second one. While the form is
    // loading, the fields aren't validated again.
    if (form.isLoading || !fields.current?.validate() || selectIdentity().identifier) return;
    const values = fields.current.getFormValue();
    try {
      if (isAgreed) {
        track('identity_service$confirm', { type: 'create' });
        updateTerms({ agree: true });
      }
      formLoading(form, true, t('creating'));
      const identifier = await create(values);
      track('identity_landing$create', { to: 'identity_service' });
      // Not awaited, so the creation is tracked as successful without waiting for the export.
      // exportPhrase catches a failed export itself, which keeps it from being counted below as a
      // failed creation.
      void exportPhrase(identifier, values.password);
      track('identity_password$confirm', { type: 'create', is_success: true });
    } catch (error) {
      // Analytics gets the message as it is, so its value doesn't vary with the user's language;
      // the user sees what tt makes of it.
      const message = messageOf(error);
      formFail(form, tt(message));
      track('identity_password$confirm', { type: 'create', is_success: false, message });
    }
  });

  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <AgreementBar
          type="create"
          title={t('create_identity')}
          isAgreed={isAgreed}
          onChangeAgreed={setIsAgreed}
          disabled={isIncomplete || form.isLoading || !isAgreed || hasIdentity}
          onPress={submit}
        />
      }
    >
      <PageTitle title={t('create_identity')} text={t('create_identity_desc_new')} />
      <Pressable
        accessibilityRole="link"
        hitSlop={8}
        onPress={() => NavigationService.navigate(withModalName('IdentityOnboardModal'))}
        style={styles.link}
      >
        <Text style={styles.linkText}>{t('what_is_identity_title')}</Text>
      </Pressable>
      <NamePasswordForm key={formKey} ref={fields} isFromIdentityNew onButtonEnable={setIsIncomplete} />
    </FormPage>
  );
}

IdentityNewScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  ...getPlainHeader(color.t9),
  ...renderHelpButton(route, t('how_to_create_identity')),
});

export const IdentityNew = withScreenComponent(IdentityNewScreen);

const styles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 24 },
  link: { alignSelf: 'flex-start', marginTop: -16, marginBottom: 24 },
  linkText: { color: color.main, fontSize: 14, lineHeight: 21 },
});
