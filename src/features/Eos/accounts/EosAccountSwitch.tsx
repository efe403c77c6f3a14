import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { chainTypes, isEos } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { getEOSBalanceByAccount } from '@/chains/eos/node';
import { setProvider } from '@/chains/providers/setProvider';
import { formFail, formLoading, formSuccess, type LoadingForm, useLoadingForm } from '@/features/Common/form';
import { updateCreatingNames } from '@/features/Wallet/import/creatingNames';
import { type AccountItem, getAllEosAccountNameItems } from '@/features/Wallet/import/eosAccounts';
import { needLegacyPublicKeyHandle } from '@/features/Wallet/manage/legacyKeys';
import { t, tt } from '@/i18n/translate';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import type { EosPendingAccount, RootState } from '@/store/state';
import { useWallet } from '@/store/storeHooks';
import { isTorviWallet } from '@/store/wallets/sources';
import { selectCreatingEosAccounts } from '@/store/wallets/walletSelectors';
import { Image, Loading, Placeholder } from '@/ui';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useClose } from '@/ui/navigation/useClose';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { importAccount, type KeyHolder, moveWallet } from './switchAccount';

interface Props extends ScreenProps {
  /** "landing" makes a wallet of a key pair without account, "switch" moves a wallet to another account. */
  action?: string;
  eosPendingAccount?: EosPendingAccount;
  walletId?: string;
}

function openAssets(): void {
  NavigationService.popToTop();
  NavigationService.navigateWithoutThrottle({ screen: 'AssetsTab' });
}

/** The accounts of the holder's keys, and their balances as they come in. */
function useKeyAccounts(holder: KeyHolder) {
  const [accountNames, setAccountNames] = useState<AccountItem[]>([]);
  const [balances, setBalances] = useState<Record<string, string>>({});
  const [loading, setLoading] = useState(true);
  /** Why there is none. */
  const [gap, setGap] = useState<'no_eos_accounts' | 'network_request_failed'>();
  const run = useRef(0);
  const latest = useRef(holder);
  latest.current = holder;

  const fetchBalance = useCallback(async (accountName: string) => {
    const balance = await getEOSBalanceByAccount(accountName).catch(() => undefined);
    if (balance) setBalances((known) => ({ ...known, [accountName]: balance.replace('EOS', '') }));
  }, []);

  const fetchKeyAccounts = useCallback(async () => {
    run.current += 1;
    const own = run.current;
    setLoading(true);
    setGap(undefined);
    try {
      setProvider(selectDefaultNetworkByEnv(chainTypes.EOS));
      const { fileId = '' } = latest.current;
      const found = await getAllEosAccountNameItems(latest.current);
      if (own !== run.current) return;
      const { items, isComplete } = found;
      if (isComplete || items.length > 0) setAccountNames(items);
      if (items.length === 0) setGap(isComplete ? 'no_eos_accounts' : 'network_request_failed');
      for (const { accountName } of items) void fetchBalance(accountName);
      void updateCreatingNames(selectCreatingEosAccounts(fileId), found);
    } finally {
      if (own === run.current) setLoading(false);
    }
  }, [fetchBalance]);

  return { accountNames, balances, loading, gap, fetchKeyAccounts };
}

/** The names that are being registered for the key and haven't been found yet, each once. */
function useCreatingNames({ fileId = '' }: KeyHolder, items: AccountItem[]): string[] {
  const creating = useSelector((state: RootState) => selectCreatingEosAccounts(state, fileId));
  const found = items.map(({ accountName }) => accountName.toLowerCase());
  const names = creating
    .filter(({ accountName }) => !found.includes(accountName.toLowerCase()))
    .map(({ accountName }) => accountName);
  return [...new Set(names)];
}

interface ContentProps extends Props {
  holder: KeyHolder;
  /** It outlives the holder, which a move to another account replaces. */
  form: LoadingForm;
}

function Content({ holder, form, action, navigation, route }: ContentProps) {
  const { accountNames, balances, loading, gap, fetchKeyAccounts } = useKeyAccounts(holder);
  const creatingNames = useCreatingNames(holder, accountNames);
  const [selected, setSelected] = useState(holder.address);
  const close = useClose();
  const bottomInset = useBottomInset();
  const network = selectDefaultNetworkByEnv(chainTypes.EOS);
  const item = accountNames.find(({ accountName }) => accountName === selected);
  const canConfirm = Boolean(item) && selected !== holder.address;

  useLayoutEffect(() => {
    const button = { id: 'switchEOSAccount', testID: 'switchEOSAccount', title: t('confirm') };
    navigation?.setOptions({
      headerRight: () => (route && canConfirm ? renderHeaderButtons(route, button) : null),
    });
  }, [navigation, route, canConfirm]);

  const run = async (work: () => Promise<void>) => {
    if (form.isLoading) return;
    formLoading(form, true, t('loading'));
    const { isOpen } = form.page;
    try {
      await work();
      formSuccess(form, () => showSuccess(t('loading_success'), () => isOpen() && openAssets()));
    } catch (error) {
      const message = messageOf(error);
      if (!isOpen()) return;
      if (message === 'user_canceled') formLoading(form, false);
      else formFail(form, tt(message));
    }
  };

  const switchEOSAccount = () => {
    if (!item || !network || !canConfirm) return;
    const choice = { holder, item, network, isWanted: form.page.isOpen };
    if (action !== 'switch') void run(() => importAccount(choice));
    else if (isTorviWallet(holder.source)) void run(() => moveWallet(choice));
    else {
      passwordPrompt(
        t('switch_account'),
        t('type_wallet_password_please'),
        (password) => void run(() => moveWallet(choice, password)),
      );
    }
  };
  useScreenHandlers({
    switchEOSAccount,
    onDidFocus: () => void fetchKeyAccounts().catch(() => {}),
  });

  const toEosRegister = () => {
    const wallet = holder as EosPendingAccount;
    const { result, callback } = needLegacyPublicKeyHandle(wallet, close);
    if (result) callback(wallet);
    else NavigationService.navigate({ screen: 'EosRegisterAccount', passProps: { wallet: holder } });
  };

  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.list}>
        {accountNames.map(({ accountName }) => (
          <Pressable
            key={accountName}
            accessibilityRole="radio"
            aria-checked={accountName === selected}
            testID={`account-${accountName}`}
            onPress={() => setSelected(accountName)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <View style={styles.texts}>
              <Text style={styles.name}>{accountName}</Text>
              <Text style={styles.minor}>{`${t('balance')} ${balances[accountName] ?? '~'}`}</Text>
            </View>
            {accountName === selected && <Image source={icon.selectBlue} style={styles.mark} />}
          </Pressable>
        ))}
        {creatingNames.map((accountName) => (
          <View key={accountName} style={styles.row}>
            <Text style={[styles.name, styles.texts, styles.creating]}>{accountName}</Text>
            <Text style={styles.tag}>{t('registering')}</Text>
          </View>
        ))}
        {loading && <Loading style={styles.loading} />}
        {gap && accountNames.length + creatingNames.length === 0 && (
          <Placeholder
            type={gap === 'no_eos_accounts' ? 'NoResult' : 'NoConnection'}
            titles={[t(gap)]}
            linkTitle={t('refresh')}
            onPress={() => void fetchKeyAccounts().catch(() => {})}
            containerStyle={styles.empty}
          />
        )}
      </ScrollView>
      <Pressable
        accessibilityRole="button"
        testID="registerEosAccount"
        onPress={toEosRegister}
        style={({ pressed }) => [
          styles.row,
          styles.register,
          { marginBottom: bottomInset },
          pressed && styles.pressed,
        ]}
      >
        <Image source={icon.eosLogo} style={styles.logo} />
        <View style={styles.texts}>
          <Text style={styles.name}>{t('register_eos_account')}</Text>
          <Text style={styles.minor}>{`${t('support')} ETH ${t('pay')}`}</Text>
        </View>
        <Image source={icon.forward} style={styles.mark} />
      </Pressable>
    </View>
  );
}

function EosAccountSwitchScreen(props: Props) {
  const form = useLoadingForm();
  const wallet = useWallet(props.walletId ?? '');
  // A move to another account replaces the wallet while the page still shows it.
  const known = useRef(wallet);
  known.current = wallet ?? known.current;
  const holder = props.action === 'landing' ? (props.eosPendingAccount as KeyHolder) : known.current;
  if (!holder || !isEos(holder.chainType)) return <Placeholder type="NoData" />;
  return <Content {...props} key={holder.id} holder={holder} form={form} />;
}

EosAccountSwitchScreen.navigationOptions = () => ({ title: t('select_account') });

/** The accounts that a key pair controls, for the user to choose one. */
export const EosAccountSwitch = withScreenComponent(EosAccountSwitchScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  list: { flexGrow: 1, paddingTop: 12 },
  row: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 10,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  pressed: { backgroundColor: color.t10 },
  texts: { flex: 1 },
  name: { color: color.t2, fontSize: 15, lineHeight: 22 },
  minor: { color: color.t4, fontSize: 12, lineHeight: 18 },
  creating: { color: color.t4 },
  tag: { color: color.coldWallet, fontSize: 12 },
  mark: { width: 20, height: 20 },
  loading: { marginVertical: 24, alignSelf: 'center' },
  empty: { flex: 0, paddingTop: 80, paddingBottom: 40, backgroundColor: color.t9 },
  register: { borderTopWidth: size.pixel, borderTopColor: color.t8 },
  logo: { width: 36, height: 36 },
});
