/*
 * Shows the management page of an identity: a link to its details, its backup, adding chains, the
 * password entries and the way out. The store decides what is drawn, since the password entries
 * need an identity wallet, or a hint kept with a listed one. Backing up and quitting both begin
 * with a password prompt; only then does the password go on to exportPhrase or removeIdentity.
 * Quitting first passes through a dialog, which closes before the next step opens. That dialog
 * leads either to removal or, while no backup is recorded, into the same backup path as the row on
 * the page.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { renderHelpButton } from '@/features/Common/pageParts';
import { SettingButtonItem, SettingItem } from '@/features/Common/SettingItem';
import { useListedWallets } from '@/features/Common/walletList/useListedWallets';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { isIdentityWallet } from '@/store/wallets/sources';
import { selectAllWallets, selectIdentity } from '@/store/wallets/walletSelectors';
import { Image, Toast } from '@/ui';
import { BottomDialog, type BottomDialogProps } from '@/ui/dialog/BottomDialog';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { defaultAvatars } from '@/ui/icon/avatars';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type Page, usePage } from '@/ui/navigation/usePage';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { AddableChainsHint } from './AddableChainsHint';
import { exportPhrase, tellFailure } from './exportPhrase';
import { getShownName } from './identityName';
import { LinkRow, MissingBackup } from './identityRows';
import { removeIdentity } from './removeIdentity';

const HELP_ARTICLE = '360003231194';
/** What follows an answer waits until the dialog has gone. */
const ANSWER_DELAY = 500;

/**
 * The callback turns the exported phrase into the screen to open. The origin 'identityDetail'
 * makes the guide keep its header and offer no skipping, and lets the final check record the
 * backup.
 */
const openGuide = (password: string, page: Page) =>
  exportPhrase(password, page, (mnemonic) => ({
    screen: 'MnemonicGuide',
    passProps: { data: mnemonic, comeFrom: 'identityDetail' },
  }));

/**
 * The void drops the promise of openGuide on purpose, so nothing here waits for the export.
 */
const backUp = (page: Page) =>
  passwordPrompt(t('type_password_please'), '', (password) => void openGuide(password, page));

/**
 * Returns a function that opens the password prompt and, once a password is given, removes the
 * identity. One run at a time: further calls return at once until end has cleared the mark.
 */
function useRemoval() {
  // A ref and not state, because it changes at once: a second call before the next render already
  // sees it.
  const isRunning = useRef(false);
  const end = () => {
    isRunning.current = false;
  };
  // A rejected removal goes to tellFailure, and finally clears the mark after success and failure
  // alike, so that another try is possible.
  const remove = (password: string) => {
    Toast.loading(t('deleting'));
    removeIdentity(password).catch(tellFailure).finally(end);
  };
  return () => {
    if (isRunning.current) return;
    isRunning.current = true;
    // The prompt gets end as well, since remove is the only other way to it: without a password,
    // the mark would stay set and block every later try.
    passwordPrompt(t('type_password_please'), t('delete_wallet_warning'), remove, end);
  };
}

/** Asks before the identity is removed; without a backup it only offers to make one. */
function QuitDialog({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { isBackup } = useSelector(selectIdentity);
  const remove = useRemoval();
  const page = usePage();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Leaving the page drops a pending answer; otherwise a prompt could still open after the page
  // has gone.
  useEffect(() => () => clearTimeout(timer.current), []);

  // Wraps a step into a press handler that closes the dialog and runs the step ANSWER_DELAY later.
  // A second press within that time restarts the wait instead of adding a run: presses at 0 and
  // 200 ms run the step once, at 700 ms.
  const answer = (goOn: () => void) => () => {
    onClose();
    clearTimeout(timer.current);
    timer.current = setTimeout(goOn, ANSWER_DELAY);
  };

  // Only the first form can reach remove. The other has a cancel button that closes without a
  // delay, as nothing follows it.
  const content: BottomDialogProps = isBackup
    ? {
        icon: icon.quitIdentity,
        title: t('quit_identity'),
        description: t('quit_identity_desc'),
        onClose,
        rightButton: {
          testID: 'confirmQuit',
          title: t('confirm_quit'),
          color: color.red,
          onPress: answer(remove),
        },
      }
    : {
        icon: icon.identityNotBackuped,
        title: t('not_backup_identity'),
        description: t('not_backup_identity_desc'),
        leftButton: { testID: 'cancel', title: t('cancel'), onPress: onClose },
        rightButton: { testID: 'goBackup', title: t('go_backup'), onPress: answer(() => backUp(page)) },
      };
  return <BottomDialog position="bottom" visible={visible} {...content} />;
}

function IdentityWalletManageScreen() {
  const { name, isBackup } = useSelector(selectIdentity);
  const wallets = useListedWallets();
  // An empty hint counts as none, and a hint on a wallet from another source does not bring up the
  // row.
  const hasHint = wallets.some(({ source, passwordHint }) => isIdentityWallet(source) && passwordHint);
  // Searches all wallets, not just the listed ones. The first match is handed to the password
  // screen; with no match the row is left out.
  const identityWallet = useSelector(selectAllWallets).find(({ source }) => isIdentityWallet(source));
  const [isQuitting, setIsQuitting] = useState(false);

  const page = usePage();
  useScreenHandlers({ goHelp: () => toHelpCenter(null, HELP_ARTICLE) });

  const addChains = () => {
    track('wallet_manage_add_identity_wallet_list', { from: 'manage' });
    NavigationService.navigate({ screen: 'IdentityWalletDerive' });
  };

  // QuitDialog stays mounted while hidden, so its timer outlives onClose and the delayed step
  // still runs.
  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content}>
        <LinkRow
          testID="identity"
          before={<Image source={defaultAvatars[0]} style={styles.avatar} />}
          onPress={() => NavigationService.navigate({ screen: 'IdentityDetail' })}
        >
          <Text numberOfLines={1} style={styles.name}>
            {getShownName(name)}
          </Text>
        </LinkRow>
        <View style={styles.section}>
          <SettingItem
            testID="backup"
            title={t('backup_wallet')}
            extraAfter={!isBackup && <MissingBackup />}
            onPress={() => backUp(page)}
          />
        </View>
        <Text style={styles.note}>{t('backup_can_recover_multi_chain_assets')}</Text>
        <View style={styles.section}>
          <LinkRow testID="addChains" onPress={addChains}>
            <Text style={styles.title}>{t('add_coin_type')}</Text>
            <AddableChainsHint wallets={wallets} />
          </LinkRow>
          {identityWallet ? (
            <>
              <SettingItemBorder />
              <SettingItem
                testID="changePassword"
                title={t('change_password')}
                onPress={() =>
                  NavigationService.navigate({
                    screen: 'WalletPasswordChange',
                    passProps: { wallet: identityWallet },
                  })
                }
              />
            </>
          ) : null}
          {hasHint ? (
            <>
              <SettingItemBorder />
              <SettingItem
                testID="passwordHint"
                title={t('password_hint')}
                onPress={() =>
                  NavigationService.navigate({
                    screen: 'WalletPasswordHint',
                    passProps: { isIdentity: true },
                  })
                }
              />
            </>
          ) : null}
        </View>
        <View style={styles.section}>
          <SettingButtonItem
            testID="quit"
            title={t('quit')}
            border={false}
            style={styles.quit}
            onPress={() => setIsQuitting(true)}
          />
        </View>
      </ScrollView>
      <QuitDialog visible={isQuitting} onClose={() => setIsQuitting(false)} />
    </View>
  );
}

// The help button's options are spread last, so they would win over a title of the same key.
IdentityWalletManageScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('manage_identity_wallet'),
  ...renderHelpButton(route, t('help_center')),
});

/** The place for all that concerns the whole identity. */
export const IdentityWalletManage = withScreenComponent(IdentityWalletManageScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingVertical: 12 },
  section: { marginTop: 12 },
  avatar: { width: 44, height: 44, marginRight: 14, borderRadius: 22 },
  name: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  title: { color: color.t2, fontSize: 15, lineHeight: 21 },
  note: { marginTop: 8, marginHorizontal: 20, color: color.t4, fontSize: 12, lineHeight: 18 },
  quit: { color: color.red },
});
