/*
 * Follows one registration from payment to its end and shows the state it is in. For a creation
 * paid with 'eth', useStatus asks for the accounts of the wallet's keys at a fixed interval until
 * the name appears or the time is up. Either outcome stops the timer, drops the pending name from
 * the store and changes the picture and title. Unmounting, or losing focus to anything but the
 * lock screen, stops the polling without an outcome, so the pending name is then left in the
 * store.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { getPlainHeader } from '@/features/Common/pageParts';
import { HelpArticleLink } from '@/features/Identity/HelpArticleLink';
import { hasTimedOut } from '@/features/Wallet/import/creatingNames';
import { getAllEosAccountNameItems } from '@/features/Wallet/import/eosAccounts';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toFeedback } from '@/services/support/pages';
import { dispatch } from '@/store/storeAccessor';
import { deleteEosPendingAccountCreatingName } from '@/store/wallets/walletActions';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { Spin } from '@/ui/buttons/Spin';
import { LiveText } from '@/ui/LiveText';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { PublicKeyRow } from './PublicKeyRow';
import { type Creation, getOwnerKey, type KeyPair, leaveRegistration } from './useRegistration';

interface Params {
  wallet: KeyPair;
  /** The screen to return to. */
  from?: 'WalletsManage';
  creation: Creation;
}

/**
 * Starts as 'registering' and changes at most once, since finish stops the polling that leads to
 * it.
 */
type Status = 'registering' | 'success' | 'fail';

/**
 * In milliseconds. setInterval waits first, so the chain is asked after 10 seconds, then after 20,
 * and not at once on opening.
 */
const INTERVAL = 10_000;

/** Asks the chain for the account until it is there, or too much time has passed. */
function useStatus({ wallet, creation }: Params) {
  const [status, setStatus] = useState<Status>('registering');
  // Keeps the wallet and creation of the first render. The effect depends on this object, which
  // stays the same, so new props don't restart the timer.
  const followed = useRef({ wallet, creation }).current;
  // Does nothing until the effect puts the real stop here, so it can be called for a creation that
  // is not polled.
  const stop = useRef(() => {});

  useEffect(() => {
    const { accountName, fileId, payment } = followed.creation;
    // Other payments are not polled, and their status stays 'registering'.
    if (payment !== 'eth') return;
    setProviderForWallet(followed.wallet);

    const finish = (outcome: 'success' | 'fail') => {
      // Comes first so that a check still waiting for its answer can't finish a second time.
      stop.current();
      setStatus(outcome);
      dispatch(deleteEosPendingAccountCreatingName(accountName, fileId));
      track('eos_register_new_wallet$click', {
        paytype: payment,
        is_result: outcome === 'success',
        ...(outcome === 'fail' && { message: 'time out' }),
      });
    };

    // Clearing the timer doesn't recall a request already sent; this flag makes its late answer
    // count for nothing.
    let isPolling = true;
    const checkKeyAccounts = async () => {
      const { items, isComplete } = await getAllEosAccountNameItems(followed.wallet);
      const isFound = items.some((item) => item.accountName === accountName);
      // A found name settles it even if the list is incomplete. A missing name proves something
      // only in a complete list, so a failed lookup can't turn into a failure of the registration,
      // however late it is.
      const isOver = isFound || (isComplete && (await hasTimedOut(followed.creation)));
      if (isPolling && isOver) finish(isFound ? 'success' : 'fail');
    };
    // The timer doesn't wait for the previous check, so with an answer that takes 15 seconds two
    // checks overlap. The first to reach an outcome wins.
    const timer = setInterval(() => void checkKeyAccounts(), INTERVAL);
    stop.current = () => {
      isPolling = false;
      clearInterval(timer);
    };
    return () => stop.current();
  }, [followed]);

  // Wrapped in a function so that it reads the ref when called; passing stop.current itself would
  // hand out the empty one of the first render.
  return { status, stop: () => stop.current() };
}

/**
 * Indexed by Status, so a new status needs an entry here. The titles are translation keys, kept as
 * literals by 'as const'.
 */
const looks = {
  registering: { source: icon.loadingRing, title: 'registering' },
  success: { source: icon.succeed, title: 'register_success' },
  fail: { source: icon.failed, title: 'register_fail' },
} as const;

/**
 * Reads the current wallet when pressed, so the address is the one in use then, not the one at
 * render time.
 */
const askSupport = () => toFeedback({ isQuandrel: false, currentAddress: selectCurrentWallet().address });

function EosRegisterStatusScreen(params: Params) {
  const { wallet, from, creation } = params;
  const { status, stop } = useStatus(params);
  const handleBack = () => leaveRegistration(from, wallet, 2);
  useScreenHandlers({
    handleBack,
    // The back key takes the same way out as the header button, and true marks the event as
    // handled.
    onBackHandlerEvent: () => {
      handleBack();
      return true;
    },
    // Under the lock screen this screen stays in place and goes on polling. Any other blur ends
    // the polling for good, because the effect doesn't run again when focus returns.
    onDidBlur: () => {
      // The user comes back from the lock as if nothing had been.
      if (!NavigationService.isLockScreen()) stop();
    },
  });

  const { source, title } = looks[status];
  const picture = <Image source={source} style={styles.picture} />;
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <View style={styles.status}>
        {status === 'registering' ? <Spin duration={1500}>{picture}</Spin> : picture}
        <LiveText testID="registerStatus" style={styles.title}>
          {t(title)}
        </LiveText>
        {status === 'registering' && creation.payment === 'eth' && (
          <Text style={styles.tip}>{t('register_eos_account_by_eth_extra_tip')}</Text>
        )}
        {status === 'fail' && <HelpArticleLink text={t('register_fail_tip')} onPress={askSupport} />}
      </View>
      <View style={styles.card}>
        <View>
          <Text style={styles.label}>{t('account_name')}</Text>
          <Text style={styles.name}>{creation.accountName}</Text>
        </View>
        <PublicKeyRow publicKey={getOwnerKey(wallet)} />
      </View>
    </ScrollView>
  );
}

// Without the swipe, the ways out shown here both go through handleBack, which passes on where the
// user came from.
EosRegisterStatusScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  ...getPlainHeader(color.white),
  gestureEnabled: false,
  headerLeft: () => renderHeaderButtons(route, { id: 'handleBack', icon: icon.back }),
});

/** Follows a registration that has been paid. */
export const EosRegisterStatus = withScreenComponent(EosRegisterStatusScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { padding: 20 },
  status: { alignItems: 'center', minHeight: 200, paddingTop: 24 },
  picture: { width: 56, height: 56 },
  title: { marginTop: 20, color: color.t2, fontSize: 20, lineHeight: 28, fontWeight: '600' },
  tip: { marginTop: 8, color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  card: { gap: 16, padding: 16, borderRadius: 8, backgroundColor: color.t9 },
  label: { color: color.t4, fontSize: 13, lineHeight: 19 },
  name: { marginTop: 4, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
});
