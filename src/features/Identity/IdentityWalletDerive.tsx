/*
 * Lets the user pick chains and adds a wallet of the identity for each. The picked chains are set
 * against the wallets already in the store, so a chain drops out of the selection as soon as its
 * wallet is there. Confirming takes the password from the parameters or asks for it, derives
 * through one key store and then the other, and ends by calling back to the identity screens or by
 * going back. The same screen serves a fresh identity and an existing one.
 */
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { type ChainType, isEos, isOldTcChain } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { BottomBar } from '@/features/Common/FormPage';
import { formLoading, useLoadingForm } from '@/features/Common/form';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { track } from '@/services/analytics/analytics';
import { firebaseMessage } from '@/services/push/push';
import { dispatch } from '@/store/storeAccessor';
import { WALLET_TYPES, type WalletType } from '@/store/wallets/paths';
import { isIdentityWallet, NEW_IDENTITY } from '@/store/wallets/sources';
import { createEosPendingAccount, createWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectEosPendingAccounts, selectIdentity } from '@/store/wallets/walletSelectors';
import { Button, findIcon, Image } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { deriveWalletByMnemonicUseKPX } from '@/wallet/accounts/identityWallets';
import { describeIdentityWallet } from './recordIdentity';

/**
 * Creation and recovery pass all five. Opened by itself for an existing identity, the screen works
 * without them: it asks for the password and exports the phrase.
 */
interface Params {
  password?: string;
  mnemonic?: string;
  type?: 'create' | 'recover';
  fromIdentityScreenStack?: boolean;
  blurCallback?: () => void;
}

/**
 * This filter doesn't narrow the type to entries with a chainType, so the cast states that an
 * entry of type chain has one.
 */
const CHAINS = WALLET_TYPES.filter(({ type }) => type === 'chain') as (WalletType & {
  chainType: ChainType;
})[];

/** Picking so many is what analytics counts as a full setup. */
const MANY = 4;

interface Holder {
  chainType?: ChainType;
  source?: string;
  passwordHint?: string;
}

const listIdentityWallets = (holders: readonly object[]) =>
  (holders as readonly Holder[]).filter(({ source }) => isIdentityWallet(source));

interface Order {
  chains: ChainType[];
  password: string;
  mnemonic?: string;
}

/** Derives and records a wallet of each chain; the wallets of one key store are there before the other begins. */
async function addWallets({ chains, password, mnemonic }: Order): Promise<void> {
  const { identifier } = selectIdentity();
  // New wallets take after the first identity wallet found: the hint in both key stores, the
  // source in the native derivation. Wallets are searched before pending accounts; with neither,
  // the defaults stand.
  const [first] = listIdentityWallets([...selectAllWallets(), ...selectEosPendingAccounts()]);
  const { source = NEW_IDENTITY, passwordHint = '' } = first ?? {};
  // Of TEZOS, EOS, COSMOS and TRON, for example, EOS and COSMOS go to the legacy key store here,
  // TEZOS and TRON to the other one.
  const chainTypes = chains.filter((chain) => isOldTcChain(chain));
  const kpxChains = chains.filter((chain) => !isOldTcChain(chain));

  // Exporting also proves the password: a wrong one throws here, before any wallet is added. With
  // a phrase passed in, the export is skipped.
  const phrase = mnemonic ?? (await legacyKeyStore.exportIdentity({ identifier, password })).mnemonic;
  // If the legacy derivation fails after this, the wallets added here stay. They then count as
  // held, so a second try asks for just the remaining chains.
  if (kpxChains.length > 0) {
    await deriveWalletByMnemonicUseKPX({ mnemonic: phrase, password, passwordHint, source, kpxChains });
  }
  if (chainTypes.length === 0) return;
  const derived = await legacyKeyStore.deriveWalletsFromIdentity({ chainTypes, identifier, password });
  // map describes all the wallets before the first dispatch, so an error in one description leaves
  // none of this batch recorded.
  for (const record of derived.map((wallet) => describeIdentityWallet(wallet, passwordHint))) {
    // An EOS key has no account yet.
    dispatch(isEos(record.wallet.chainType) ? createEosPendingAccount(record.wallet) : createWallet(record));
  }
}

function IdentityWalletDeriveScreen(params: Params & ScreenProps) {
  useSecretParams(params);
  const { type, fromIdentityScreenStack = false, blurCallback } = params;
  const holders = [...useSelector(selectAllWallets), ...useSelector(selectEosPendingAccounts)];
  // Pending accounts count as well; without them EOS could be picked again while its key waits for
  // an account.
  const held = new Set(listIdentityWallets(holders).map(({ chainType }) => chainType));
  const [picked, setPicked] = useState<ChainType[]>([]);
  // With EOS and TRON picked and EOS added meanwhile, just TRON is left. toggle builds on this
  // list rather than on picked, so held chains leave the state with the next press.
  const selected = picked.filter((chain) => !held.has(chain));
  const form = useLoadingForm();

  // Back is claimed inside the identity stack, where header button and swipe are off too, and in
  // either case while wallets are being added.
  useScreenHandlers({ onBackHandlerEvent: () => fromIdentityScreenStack || form.isLoading });

  const toggle = (chain: ChainType) =>
    setPicked(selected.includes(chain) ? selected.filter((other) => other !== chain) : [...selected, chain]);

  /** Stays busy, so that nothing leaves the next screen as well. */
  const finish = () => {
    form.setLoading(true);
    if (fromIdentityScreenStack) blurCallback?.();
    else if (form.page.isOpen()) NavigationService.back();
  };

  const add = async (password: string) => {
    if (form.isLoading) return;
    formLoading(form, true, t('adding'));
    if (fromIdentityScreenStack && type) {
      track('identity_addcoin$confirm', { type, is_result: selected.length >= MANY });
    }
    try {
      await addWallets({ chains: selected, password, mnemonic: params.mnemonic });
      showSuccess(t('add_successful'), finish);
      void firebaseMessage.syncDevice();
    } catch (error) {
      // A failure frees the form for another try; after success it stays busy until finish takes
      // over.
      formLoading(form, false);
      showAlert(t('add_failed'), tt(messageOf(error)));
    }
  };

  const confirm = () => {
    if (form.isLoading) return;
    // With nothing picked this is reached inside the identity stack, as the button is disabled
    // elsewhere: the user may go on without adding a wallet.
    if (selected.length === 0) finish();
    else if (params.password) void add(params.password);
    else passwordPrompt(t('wallet_password'), '', add);
  };

  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.list} style={styles.scroll}>
        {CHAINS.map((chain) => (
          <ChainRow
            key={chain.chainType}
            chain={chain}
            isHeld={held.has(chain.chainType)}
            isPicked={selected.includes(chain.chainType)}
            onPress={() => toggle(chain.chainType)}
          />
        ))}
      </ScrollView>
      <BottomBar style={styles.bar}>
        <Text style={styles.note}>{t('select_identity_wallet_to_add')}</Text>
        <Button
          size="large"
          testID="confirm"
          title={t('confirm')}
          disabled={form.isLoading || (!fromIdentityScreenStack && selected.length === 0)}
          onPress={confirm}
          style={styles.button}
        />
      </BottomBar>
    </View>
  );
}

interface RowProps {
  chain: WalletType;
  isHeld: boolean;
  isPicked: boolean;
  onPress: () => void;
}

function ChainRow({ chain, isHeld, isPicked, onPress }: RowProps) {
  // A held chain shows the disabled mark whatever this says; it is announced as checked, yet can't
  // be pressed.
  const mark = isPicked ? icon.checkboxChecked : icon.checkboxUnchecked;
  return (
    <Pressable
      role="checkbox"
      aria-checked={isHeld || isPicked}
      aria-disabled={isHeld}
      testID={`chain-${chain.chainType}`}
      disabled={isHeld}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Image source={findIcon(chain.active)} style={styles.logo} />
      <View style={styles.texts}>
        <Text style={styles.name}>{chain.name.toUpperCase()}</Text>
        <Text style={styles.description}>{chain.desc}</Text>
      </View>
      <Image source={isHeld ? icon.checkboxDisable : mark} />
    </Pressable>
  );
}

IdentityWalletDeriveScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('add_coin_type'),
  ...((route.params as Params | undefined)?.fromIdentityScreenStack && {
    headerLeft: () => null,
    gestureEnabled: false,
  }),
});

export const IdentityWalletDerive = withScreenComponent(IdentityWalletDeriveScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  list: { paddingVertical: 8 },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 10,
  },
  pressed: { backgroundColor: color.t9 },
  logo: { width: 36, height: 36 },
  texts: { flex: 1, marginHorizontal: 14 },
  name: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  description: { color: color.t4, fontSize: 12, lineHeight: 17 },
  bar: { paddingTop: 12, borderTopWidth: size.pixel },
  note: { marginHorizontal: 20, marginBottom: 12, color: color.t4, fontSize: 13, textAlign: 'center' },
  button: { height: 48, marginHorizontal: 20, marginBottom: 15 },
});
