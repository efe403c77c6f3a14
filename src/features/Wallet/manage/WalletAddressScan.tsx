/*
 * Lists the addresses of a wallet, the highest index first. The list starts from those stored on
 * the wallet and is merged with what fetchSubAddresses brings; a scan fetches again, and an add
 * derives the next address, shows it and stores it. A tap on a row stores that address as the
 * wallet's external one, and the changed record comes back through the selector to move the mark.
 * A swipe leads through a password prompt to the backup screen, except for a Torvi wallet, which
 * only gets an alert.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { messageOf } from '@/base/text';
import { SettingItem } from '@/features/Common/SettingItem';
import { hardWalletService } from '@/features/HardWallet/hardWalletService';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { SubAddress, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import type { SegWit } from '@/store/wallets/paths';
import { isTorviWallet } from '@/store/wallets/sources';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectTorvi, selectWalletById } from '@/store/wallets/walletSelectors';
import { Loading, Placeholder, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type Page, usePage } from '@/ui/navigation/usePage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { calcExternalAddress } from '@/wallet/hardware/torvi';
import { SubAddressRow, UnusedDot } from './SubAddressRow';
import {
  canAddAddress,
  fetchSubAddresses,
  findNextIndex,
  getChosenAddress,
  indexOf,
  mergeAddresses,
  readAddresses,
} from './subAddresses';

const tellFailure = (error: unknown) => showAlert('', tt(messageOf(error)));

/** Nothing when the device isn't ready; the user has been told why. */
async function deriveAddress(wallet: WalletRecord, externalIdx: number): Promise<SubAddress | undefined> {
  // One field with two uses: the key store finds its entry by fileId, while for a Torvi wallet
  // selectTorvi takes it to find the device.
  const { chainType, source, fileId: id = '' } = wallet;
  if (!isTorviWallet(source)) return legacyKeyStore.calcExternalAddress({ id, externalIdx });
  const segWit = wallet.segWit as SegWit;
  const path = getHWPath({ chainType, segWit }) ?? '';
  // The device has to be connected before an address is derived. The undefined given here makes
  // add stop quietly, with neither a success text nor an error.
  if (!(await hardWalletService.connectWithCheck(selectTorvi(id), chainType))) return undefined;
  return calcExternalAddress({ chainType, path, externalIdx, network: getNetwork(), segWit });
}

/**
 * A null wallet reads like one without stored addresses, as the lookup in keepAddress may find
 * none.
 */
const getLocalAddresses = (wallet: WalletRecord | null) => readAddresses(wallet?.localExternalAddresses);

/** Stores a new address beside those that the wallet has by now. */
function keepAddress(id: string, record: SubAddress): void {
  // Reads the wallet from the store again instead of taking the caller's: deriving can take a
  // while, and writing back an older list would drop what was stored in the meantime.
  const localExternalAddresses = mergeAddresses(getLocalAddresses(selectWalletById(id)), [record]);
  dispatch(updateWallet({ id, localExternalAddresses }));
}

/** The addresses shown, and what makes them more. */
function useSubAddresses(wallet: WalletRecord) {
  // The initializer runs on mount only. Later changes to the stored list don't flow in here, which
  // is why add updates both this state and the store.
  const [addresses, setAddresses] = useState(() => getLocalAddresses(wallet));
  const [isLoading, setIsLoading] = useState(true);
  const isBusy = useRef(false);
  const page = usePage();
  // Keeps the wallet of the first render for the effect below, which runs once; choosing an
  // address replaces the wallet prop and must not load the list again.
  const first = useRef(wallet);
  // Lets an add that is pressed early wait for the first listing instead of fetching a second one.
  const listing = useRef<Promise<SubAddress[]>>(undefined);

  useEffect(() => {
    // The failure is told here and turned into an empty list, so neither the step below nor an add
    // that awaits the same promise has a rejection to handle, and the loading mark still goes
    // away.
    listing.current = fetchSubAddresses(first.current).catch((error) => {
      tellFailure(error);
      return [];
    });
    void listing.current.then((listed) => {
      // A scan may finish before this first listing, so the updater merges with whatever is shown
      // by then.
      setAddresses((current) => mergeAddresses(listed, current));
      setIsLoading(false);
    });
  }, []);

  /** Runs one change at a time; it gives the text that tells of its success. */
  const run = async (change: () => Promise<string | undefined>, onError: (error: unknown) => void) => {
    // A press during a running change is dropped, not queued. As scan and add share the flag, they
    // can't overlap either. It is a ref so that two presses before the next render are told apart.
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      const message = await page.during(t('loading'), change);
      // Without a text the change has stopped short of success and nothing is said. Once the page
      // is closed, success and failure both stay silent.
      if (message && page.isOpen()) Toast.info(message);
    } catch (error) {
      if (page.isOpen()) onError(error);
    } finally {
      isBusy.current = false;
    }
  };

  const scan = () =>
    run(async () => {
      // Uses the wallet of the latest render, whereas the first listing holds on to the one it was
      // mounted with.
      const listed = await fetchSubAddresses(wallet, true);
      setAddresses((current) => mergeAddresses(listed, current));
      return t('scan_address_sucess');
    }, tellFailure);

  const add = () =>
    run(
      async () => {
        // An address that the server is about to list would else count as new.
        const known = isLoading ? mergeAddresses((await listing.current) ?? [], addresses) : addresses;
        // Thrown rather than shown here, so that it reaches hardWalletService.alertError through
        // run, just like a derivation that fails.
        if (!canAddAddress(known)) throw new Error('can_create_address_after_use_out_address');
        // Counts from the same merged list as the check above: the shown addresses alone may still
        // lack an index that the server already knows.
        const record = await deriveAddress(wallet, findNextIndex(known));
        if (!record) return undefined;
        setAddresses((current) => mergeAddresses(current, [record]));
        keepAddress(wallet.id, record);
        return t('create_address_success');
      },
      (error) => hardWalletService.alertError(error),
    );

  return { addresses, isLoading, scan, add };
}

/**
 * Asks for the password, has the key store export the key, and hands it to the backup screen
 * together with the wallet.
 */
function exportSubKey(wallet: WalletRecord, { address, derivedPath }: SubAddress, page: Page): void {
  // Turned away before the prompt, so that no password is typed in vain.
  if (isTorviWallet(wallet.source)) {
    showAlert(null, t('not_support_torvi_yet'));
    return;
  }
  const run = async (password: string) => {
    try {
      const request = { id: wallet.fileId ?? '', password, address, derivedPath };
      const answer = await page.during(t('exporting'), () => legacyKeyStore.exportPrivateKey(request));
      // An answer without a private key leads nowhere. Neither does one that arrives after the
      // page was closed, as the secret would then open over some other screen.
      if (!('privateKey' in answer) || !page.isOpen()) return;
      NavigationService.navigateWithoutThrottle({
        screen: 'BackupGuide',
        passProps: { type: 'privatekey', data: answer.privateKey, wallet, comeFrom: 'WalletAddressScan' },
      });
    } catch (error) {
      if (page.isOpen()) tellFailure(error);
    }
  };
  passwordPrompt(t('type_password_please'), '', run);
}

const Explanation = () => (
  <View style={styles.explanation}>
    <Text style={styles.line}>{t('create_sub_address_protect_privacy')}</Text>
    <View style={styles.legend}>
      <Text style={styles.line}>{t('mark')}</Text>
      <View style={styles.dot}>
        <UnusedDot />
      </View>
      <Text style={styles.line}>{t('unused_address')}</Text>
    </View>
    <Text style={styles.line}>{t('choose_receive_address')}</Text>
    <Text style={styles.line}>{t('swipe_left_can_export_private_key')}</Text>
  </View>
);

function Content({ wallet }: { wallet: WalletRecord }) {
  const { addresses, isLoading, scan, add } = useSubAddresses(wallet);
  // The window's width serves until the list has been laid out. A reported width of 0 is ignored
  // and the last one kept, since the rows size their pager pages by it.
  const [width, setWidth] = useState<number>(size.windowWidth);
  const { id } = wallet;
  const chosen = useMemo(() => getChosenAddress(wallet), [wallet]);
  // Copied first, because sort works in place and this array is state. Indexes 0, 2, 1 come out as
  // 2, 1, 0.
  const sorted = useMemo(() => [...addresses].sort((a, b) => indexOf(b) - indexOf(a)), [addresses]);

  const page = usePage();
  // Written on each render, so that exportKey reads the present wallet without depending on it.
  // With the wallet as a dependency, each stored choice would give all the memoized rows a new
  // callback.
  const latest = useRef(wallet);
  latest.current = wallet;
  // Depends on the id alone, so it stays the same function when the rest of the wallet changes.
  const choose = useCallback(
    (record: SubAddress) => dispatch(updateWallet({ id, externalAddress: { ...record } })),
    [id],
  );
  const exportKey = useCallback((record: SubAddress) => exportSubKey(latest.current, record, page), [page]);

  const header = (
    <>
      <Explanation />
      <View style={styles.bar}>
        <Text accessibilityRole="header" style={styles.title}>
          {t('sub_address')}
        </Text>
        <Pressable accessibilityRole="button" testID="scanAddresses" hitSlop={10} onPress={scan}>
          <Text style={styles.link}>{t('refresh_discover_addresses')}</Text>
        </Pressable>
      </View>
      <SettingItem testID="addAddress" thumb={icon.addNode} title={t('add')} hasArrow={false} onPress={add} />
    </>
  );

  // The chosen address and the width are no part of data, so extraData carries them to the list.
  // Rows are keyed by address, which means that an address may stand in the list only once.
  return (
    <FlatList
      data={sorted}
      extraData={[chosen, width]}
      keyExtractor={({ address }) => address}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
      ListHeaderComponent={header}
      ListEmptyComponent={isLoading ? null : <Placeholder type="NoResult" />}
      ListFooterComponent={isLoading ? <Loading style={styles.loading} /> : null}
      renderItem={({ item }) => (
        <SubAddressRow
          record={item}
          isSelected={item.address === chosen}
          width={width}
          onSelect={choose}
          onExport={exportKey}
        />
      )}
      style={styles.page}
    />
  );
}

/**
 * Takes the id and looks up the record itself, so that updates sent from this screen come back as
 * a new wallet.
 */
function WalletAddressScanScreen({ walletId }: { walletId: string }) {
  const wallet = useSelector((state: RootState) => selectWalletById(state, walletId));
  // Nothing is drawn while the store has no such wallet, so Content and its hooks can count on
  // having one.
  return wallet && <Content wallet={wallet} />;
}

WalletAddressScanScreen.navigationOptions = () => ({ title: t('wallet_address') });

/** The addresses at which a Bitcoin wallet receives. */
export const WalletAddressScan = withScreenComponent(WalletAddressScanScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  explanation: { paddingHorizontal: 20, paddingVertical: 14, backgroundColor: color.t9 },
  line: { color: color.t4, fontSize: 13, lineHeight: 21 },
  legend: { flexDirection: 'row', alignItems: 'center' },
  dot: { marginHorizontal: 6 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    paddingTop: 16,
    paddingBottom: 8,
  },
  title: { color: color.t2, fontSize: 15, fontWeight: '500' },
  link: { color: color.main, fontSize: 13 },
  loading: { marginVertical: 40 },
});
