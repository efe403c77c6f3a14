/*
 * Lets the holder of an EOS key pair choose an account name and then either pay for the account or
 * give the name and key to a friend on a QR card. Both ways drop the keyboard and read the name
 * from useAccountName. Registering looks for a creation already under way, checks the name and
 * opens the payment sheet through useRegistration, which gets showStatus to lead on to the status
 * screen. Sharing sets sharedName, which mounts the card. Header buttons and the back key reach
 * the same handlers through useScreenHandlers.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, Pressable, Text, View } from 'react-native';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { FormPage } from '@/features/Common/FormPage';
import { HelpArticleLink } from '@/features/Identity/HelpArticleLink';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { isNewPublicKeysExported } from '@/store/wallets/sources';
import { selectCreatingEosAccounts } from '@/store/wallets/walletSelectors';
import { Button, FormAnimated, Image } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import type { FormAnimatedHandle } from '@/ui/form/FormAnimated';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { PaymentModal } from './PaymentModal';
import { PublicKeyRow } from './PublicKeyRow';
import { QRCodeShare } from './QRCodeShare';
import { findNameProblem, useAccountName } from './useAccountName';
import {
  type Creation,
  getOwnerKey,
  type KeyPair,
  leaveRegistration,
  useRegistration,
} from './useRegistration';

interface Params {
  wallet: KeyPair;
  /** The screen to return to. */
  from?: 'WalletsManage';
}

const RESOURCES_ARTICLE = '900000236666';
/**
 * The status screen reports its outcome under this same name, written out there, so both have to
 * change together.
 */
const EVENT = 'eos_register_new_wallet$click';

function EosRegisterAccountScreen({ wallet, from }: Params) {
  const input = useRef<FormAnimatedHandle>(null);
  const name = useAccountName();
  const [isChecking, setIsChecking] = useState(false);
  // The name as it was when sharing was pressed; undefined keeps the card unmounted, and closing
  // the card sets it back.
  const [sharedName, setSharedName] = useState<string>();
  const publicKey = getOwnerKey(wallet);

  // The ref holds the wallet of the first render, so the effect can run once on mount without
  // depending on a wallet prop that may change.
  const opened = useRef(wallet);
  useEffect(() => setProviderForWallet(opened.current), []);

  const showStatus = (creation: Creation) =>
    NavigationService.navigateWithoutThrottle({
      screen: 'EosRegisterStatus',
      passProps: { wallet, from, creation },
    });
  const registration = useRegistration({ wallet, showStatus });
  // Covers the name check as well as the payment, so the field stays locked and the button busy
  // from one to the other.
  const isLoading = isChecking || registration.isPaying;

  const leaveField = () => {
    Keyboard.dismiss();
    input.current?.blur();
  };

  const handleRegister = async () => {
    leaveField();
    // A second press during a check or a payment ends here, before it can start another.
    if (isLoading) return;
    const accountName = name.getAccountName();
    if (!accountName) return showAlert(null, t('please_input_valid_account_name'));
    // Looks among this wallet's creations for the same name. A match goes straight to its status,
    // before the name check and the payment sheet.
    const begun = selectCreatingEosAccounts(wallet.fileId ?? '').find(
      (creating) => creating.accountName === accountName,
    );
    // It has been paid already.
    if (begun) return showStatus(begun);

    setIsChecking(true);
    track(EVENT, {});
    // Asks anew at the moment of payment instead of relying on errorMsg, which follows the typing.
    // A problem is shown and reported in a second event, after the plain one for the press.
    const problem = await findNameProblem(accountName);
    if (problem) {
      showAlert(null, problem);
      track(EVENT, { message: problem });
    } else await registration.open(accountName);
    // Cleared only after open has settled, so there is no idle moment between the name check and
    // what open does.
    setIsChecking(false);
  };

  const handleShare = () => {
    leaveField();
    // Until validation ends, errorMsg may not yet speak for the name in the field.
    if (name.isValidating) return showAlert(null, t('validating_eos_account'));
    const accountName = name.getAccountName();
    // A missing name gets the general message. Otherwise errorMsg decides, and its empty string
    // counts as no problem, so the handler goes on to the key.
    const problem = accountName ? name.errorMsg : t('please_input_valid_account_name');
    if (problem) return showAlert(null, problem);
    // The friend's code carries this key for both permissions, so there is nothing to share
    // without it.
    if (!publicKey) return showAlert(null, t('public_keys_incomplete'));
    setSharedName(accountName);
  };

  const handleBack = () => leaveRegistration(from, wallet, 1);
  useScreenHandlers({
    handleBack,
    handleShare,
    // Returning true marks the back event as handled, by React Native's convention, so that
    // leaveRegistration alone decides where the user lands.
    onBackHandlerEvent: () => {
      handleBack();
      return true;
    },
  });

  return (
    <FormPage style={styles.page} contentStyle={styles.content}>
      <FormAnimated
        ref={input}
        testID="accountName"
        placeholder={t('account_name')}
        autoCorrect={false}
        editable={!isLoading}
        onChangeText={name.handleChangeAccountName}
      />
      <Text testID="accountNameHint" style={[styles.hint, name.errorMsg !== '' && styles.problem]}>
        {name.errorMsg || t('eos_account_limit')}
      </Text>
      <PublicKeyRow publicKey={publicKey} />
      <HelpArticleLink
        text={t('resouce_of_registered_eos')}
        onPress={() => toHelpCenter(t('resouce_of_registered_eos'), RESOURCES_ARTICLE)}
        style={styles.help}
      />
      <Button
        size="large"
        testID="signup"
        title={t('signup')}
        loading={isLoading}
        disabled={!isNewPublicKeysExported(wallet)}
        onPress={() => void handleRegister()}
      />
      <Text style={styles.section}>{t('other_eos_creation_way')}</Text>
      <Pressable
        accessibilityRole="button"
        testID="askFriend"
        onPress={handleShare}
        style={({ pressed }) => [styles.way, pressed && styles.pressed]}
      >
        <Image source={icon.share} style={styles.wayIcon} />
        <View style={styles.wayTexts}>
          <Text style={styles.wayTitle}>{t('register_eos_by_friend_title')}</Text>
          <Text style={styles.wayText}>{t('register_eos_by_friend_desc_1')}</Text>
          <Text style={styles.wayText}>{t('register_eos_by_friend_desc_2')}</Text>
        </View>
      </Pressable>
      <PaymentModal {...registration.sheet} />
      {sharedName !== undefined && (
        <QRCodeShare
          visible
          accountName={sharedName}
          publicKey={publicKey}
          onClose={() => setSharedName(undefined)}
        />
      )}
    </FormPage>
  );
}

// The swipe back is off because it would leave the screen without passing through handleBack.
EosRegisterAccountScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('register_eos_account'),
  gestureEnabled: false,
  // The id has to match a key given to useScreenHandlers in the component; the same holds for
  // handleShare.
  headerLeft: () => renderHeaderButtons(route, { id: 'handleBack', icon: icon.back }),
  headerRight: () =>
    renderHeaderButtons(route, {
      id: 'handleShare',
      icon: icon.qRcode,
      testID: 'shareAccount',
      label: t('share'),
    }),
});

/** Registers an account for EOS keys that have none. */
export const EosRegisterAccount = withScreenComponent(EosRegisterAccountScreen);

const styles = StyleSheet.create({
  page: { backgroundColor: color.white },
  content: { paddingHorizontal: 20, paddingVertical: 20 },
  hint: { marginTop: -5, marginBottom: 20, color: color.t4, fontSize: 12, lineHeight: 18 },
  problem: { color: color.red },
  help: { alignSelf: 'flex-start', marginTop: 20, marginBottom: 24 },
  section: { marginTop: 36, marginBottom: 12, color: color.t4, fontSize: 13, lineHeight: 19 },
  way: { flexDirection: 'row', padding: 14, borderRadius: 8, backgroundColor: color.t9 },
  pressed: { opacity: 0.6 },
  wayIcon: { width: 24, height: 24, marginRight: 12 },
  wayTexts: { flex: 1, gap: 6 },
  wayTitle: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  wayText: { color: color.t4, fontSize: 13, lineHeight: 19 },
});
