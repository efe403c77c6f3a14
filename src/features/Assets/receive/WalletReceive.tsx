/*
 * Shows a wallet's address as text and as a QR code, lets the user copy or share it, and on some
 * chains turns the code into a request for an amount. A wallet without an address gets a
 * placeholder; otherwise `ReceivePage` runs. There the address in view, the Bitcoin Cash form and
 * the asked payment are separate states, from which `getAddressText` and `getReceiveCode` derive
 * the text and the code at each render. The address state is seeded at mount, so another wallet
 * needs a fresh mount.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Pressable, ScrollView, StatusBar, Text, View } from 'react-native';
import { isBitcoin, isBitcoinCash } from '@/base/chainTypes';
import { ellipsis } from '@/base/text';
import { copyText } from '@/features/Common/copyText';
import { selectThemeByNetwork } from '@/features/Common/networkLooks';
import { ShareImageView, whiteMark } from '@/features/Common/ShareImageView';
import { perOpening } from '@/features/sheets/shared/sheetExit';
import { getChosenAddress } from '@/features/Wallet/manage/subAddresses';
import { t } from '@/i18n/translate';
import { type EventParams, track } from '@/services/analytics/analytics';
import { toHelpSection } from '@/services/support/pages';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { getExportMode, WIF } from '@/store/wallets/sources';
import { isBackuped } from '@/store/wallets/walletSelectors';
import { ActionSheet, type ActionSheetHandle, Image, type ImageSource, Placeholder } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { defaultScreenOptions } from '@/ui/navigation/options';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { BchAddressTabs } from './BchAddressTabs';
import { ReceiveCard } from './ReceiveCard';
import { ReceiveNotices } from './ReceiveNotices';
import { type BchAddressType, canAskForAmount, getAddressText, getReceiveCode } from './receiveCode';
import { useReceiveAmount } from './useReceiveAmount';

const HELP_SECTION = '360002050954';
/**
 * Handed to `ellipsis` for the address text of a wallet that is not backed up.
 */
const SHORT_ADDRESS = 20;

interface Params {
  selectedWallet: WalletRecord;
  /**
   * Helps decide whether an amount can be asked for, since an Omni token rules it out. For Bitcoin
   * it is also the token of the amount when `receivedToken` is missing.
   */
  selectedAssetToken?: AssetTokenRecord;
  /** The token of an asked amount; without it an Ethereum wallet picks one first. */
  receivedToken?: AssetTokenRecord;
  /**
   * Rules out asking for an amount, takes part in the choice of theme and adds the notice about
   * the zk network.
   */
  isZkSync?: boolean;
}

type Props = Params & ScreenProps;

/** The sub-address that the user chose for a Bitcoin wallet. */
function getSubAddress(wallet: WalletRecord): string | undefined {
  const { chainType, source } = wallet;
  // The export mode is a list joined by "|", so it is split and searched for an exact entry. WIF
  // is the format of a single private key; a wallet that exports it gets no sub-address here, and
  // neither does a chain other than Bitcoin.
  if (!isBitcoin(chainType) || getExportMode(chainType, source).split('|').includes(WIF)) return undefined;
  return getChosenAddress(wallet);
}

/** The header is one with the page, which has the network's colour. */
function useHeader({ navigation, route }: ScreenProps, theme: string) {
  // A layout effect runs before the screen is painted, so the header does not show a frame in
  // another colour first. It runs again when the theme changes.
  useLayoutEffect(() => {
    // The page can be rendered without `navigation`, as its tests do; then there is no header to
    // set up.
    if (!navigation || !route) return;
    // The `id` is the name of the handler that `ReceivePage` registers with `useScreenHandlers`;
    // keep the two alike.
    const help = { id: 'handleHelp', icon: icon.helpWhite, label: t('help_center') };
    navigation.setOptions({
      headerTintColor: color.white,
      headerShadowVisible: false,
      headerStyle: [
        defaultScreenOptions.headerStyle,
        { backgroundColor: theme, borderBottomWidth: 0, elevation: 0 },
      ],
      headerRight: () => renderHeaderButtons(route, help),
    });
  }, [navigation, route, theme]);
}

/**
 * Mounted only for a wallet that has an address, so it reads `selectedWallet` without checks.
 */
function ReceivePage(props: Props) {
  const { selectedWallet, selectedAssetToken, receivedToken, isZkSync = false } = props;
  const { id: walletId, chainType, name } = selectedWallet;
  const network = selectNetworkByWallet(selectedWallet);
  const theme = selectThemeByNetwork(network, isZkSync);
  const bottomInset = useBottomInset();
  useHeader(props, theme);

  // Adds the network to each event of this page and of `useReceiveAmount`. `params` is spread
  // last, so a caller can override the common fields.
  const report = (event: string, params?: EventParams) =>
    track(event, { actionType: 'click', caip2: network.caip2, ...params });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    // A given `receivedToken` is taken as the sign that the page was opened from a transfer.
    const from = receivedToken ? 'transfer' : 'wallet';
    report('transfer_receive_home', { symbol: selectedAssetToken?.symbol, from });
  }, []);

  // Starts as true because the page is created to be shown. On blur the `StatusBar` element is
  // unmounted, so its light text does not carry over to the screen that follows.
  const [isFocused, setIsFocused] = useState(true);
  useScreenHandlers({
    onDidFocus: () => setIsFocused(true),
    onDidBlur: () => setIsFocused(false),
    handleHelp: () => {
      report('transfer_receive_qa');
      toHelpSection(HELP_SECTION);
    },
  });

  const [address, setAddress] = useState(selectedWallet.address);
  const [bchAddressType, setBchAddressType] = useState<BchAddressType>('cash');
  // Derived from the address rather than stored, so the label, the sheet option and the code
  // cannot disagree about which address is in view.
  const isSubAddress = address !== selectedWallet.address;
  const subAddress = useMemo(() => getSubAddress(selectedWallet), [selectedWallet]);

  // A Bitcoin wallet falls back on the token that the screen was opened for and can ask for an
  // amount at once. An Ethereum wallet opened for USDC without `receivedToken` gets undefined
  // here, so its sheet offers the token selector first.
  const defaultToken = receivedToken ?? (isBitcoin(chainType) ? selectedAssetToken : undefined);
  const asked = useReceiveAmount({ walletId, network, token: defaultToken, report });
  // `assetToken` serves only to decide whether an amount is possible; the token of the amount
  // arrives separately, as `receivedToken` in the asked payment.
  const request = { chainType, isZkSync, assetToken: selectedAssetToken, address, bchAddressType };
  // Used for the card on the page and for the one in the shared image, so both carry the same code
  // and amount. Before an amount is confirmed `asked.payment` is undefined, spreading it adds
  // nothing, and the code is the address alone.
  const card = {
    network,
    isZkSync,
    theme,
    asked: asked.payment,
    code: getReceiveCode({ ...request, ...asked.payment }),
  };

  // Read once, so the address does not change between short and full while the page is open, and
  // `ReceiveNotices` works from the same answer.
  const [isBackedUp] = useState(() => isBackuped(selectedWallet));

  // The one text that is shown, shared and copied.
  const addressText = getAddressText(request);
  // Press handlers wrap this in an arrow function: passed directly, it would receive the press
  // event as `text` and copy that instead of the address.
  const handleCopy = async (text = addressText) => {
    report('general_copy', { type: text, from: 'transfer_receive_home' });
    await copyText(text, t('wallet_address_copied'));
  };
  // Appears in the shared image and, except for Bitcoin Cash with its tabs, on the page. The
  // shortening for a wallet without a backup therefore applies to the image too.
  const addressBlock = (
    <>
      <Text style={styles.label}>{t(isSubAddress ? 'sub_address' : 'wallet_address')}</Text>
      <Text testID="address" style={styles.address}>
        {isBackedUp ? addressText : ellipsis(addressText, SHORT_ADDRESS)}
      </Text>
    </>
  );

  const [shareViewVisible, setShareViewVisible] = useState(false);
  const handleShare = () => {
    setShareViewVisible(true);
    report('transfer_receive_share');
  };

  const sheet = useRef<ActionSheetHandle>(null);
  const showMore = () => {
    report('transfer_receive_more');
    sheet.current?.show();
  };
  // The sheet gets only the texts and answers with an index into this array, so texts and actions
  // have to keep one order. An index without an entry does nothing.
  const choices = [
    defaultToken
      ? { text: t('receive_amount'), run: asked.handleAmountChange }
      : { text: t('select_token_amount'), run: asked.handleReceivedTokenChange },
  ];
  // The option names the address it leads to, not the one in view: with the sub-address shown it
  // reads "main_address".
  if (subAddress) {
    choices.push({
      text: t(isSubAddress ? 'main_address' : 'sub_address'),
      // Changes the address alone; an amount already asked for stays in the code.
      run: () => setAddress(isSubAddress ? selectedWallet.address : subAddress),
    });
  }

  return (
    <View style={[styles.page, { backgroundColor: theme }]}>
      {isFocused && <StatusBar barStyle="light-content" />}
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomInset + 24 }]}>
        {isZkSync && (
          <View style={styles.notice}>
            <Image source={icon.tips} tintColor={color.white} style={styles.noticeIcon} />
            <Text style={styles.noticeText}>{t('please_transfer_asset_via_zk_network')}</Text>
          </View>
        )}
        <View style={styles.panel}>
          <ReceiveCard {...card}>
            {isBitcoinCash(chainType) ? (
              <BchAddressTabs
                address={address}
                selected={bchAddressType}
                onSelect={setBchAddressType}
                onCopy={handleCopy}
              />
            ) : (
              <Pressable
                accessibilityRole="button"
                accessibilityHint={t('copy')}
                onPress={() => void handleCopy()}
              >
                {addressBlock}
              </Pressable>
            )}
          </ReceiveCard>
          <View style={styles.actions}>
            <Action source={icon.share} title={t('share')} onPress={handleShare} />
            <Action source={icon.copyGray} title={t('copy')} onPress={() => void handleCopy()} />
            {canAskForAmount(request) && (
              <Action testID="showMore" source={icon.moreVertical} title={t('more')} onPress={showMore} />
            )}
          </View>
        </View>
        <View style={styles.watermark}>
          <Image source={whiteMark} style={styles.mark} />
          <Text style={styles.markText}>Velmora</Text>
        </View>
      </ScrollView>

      <ActionSheet
        ref={sheet}
        options={choices.map(({ text }) => text)}
        cancelText={t('cancel')}
        onPress={(index) => choices[index]?.run()}
      />
      <ShareImageView
        visible={shareViewVisible}
        title={t('share_$wallet_name', { name })}
        Content={
          <ReceiveCard {...card} isShared>
            {addressBlock}
          </ReceiveCard>
        }
        onCancel={() => setShareViewVisible(false)}
      />
      <ReceiveNotices wallet={selectedWallet} isBackedUp={isBackedUp} />
    </View>
  );
}

interface ActionProps {
  source: ImageSource;
  /**
   * Both the visible text and the accessibility label, by which the tests find the copy button.
   */
  title: string;
  testID?: string;
  onPress: () => void;
}

const Action = ({ source, title, testID, onPress }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={title}
    testID={testID}
    onPress={onPress}
    style={({ pressed }) => [styles.action, pressed && styles.pressed]}
  >
    <Image source={source} tintColor={color.t2} style={styles.actionIcon} />
    <Text numberOfLines={1} style={styles.actionText}>
      {title}
    </Text>
  </Pressable>
);

/** An account that is not registered yet has no address. */
const WalletReceiveScreen = (props: Props) =>
  props.selectedWallet?.address ? (
    <ReceivePage {...props} />
  ) : (
    <Placeholder type="NoData" titles={[t('not_created_yet')]} />
  );

/** Where a wallet is paid: its address as text and as a code, which can ask for an amount. */
export const WalletReceive = withScreenComponent(
  Object.assign(perOpening(WalletReceiveScreen), { navigationOptions: () => ({ title: t('receive') }) }),
);

/**
 * The panel hides its overflow so that the card and the background of a pressed action keep to the
 * rounded corners. Each action has `flex: 1`, so two or three of them fill the row evenly.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { flexGrow: 1, alignItems: 'center', paddingTop: 12, paddingHorizontal: 20 },
  notice: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', marginBottom: 12 },
  noticeIcon: { width: 20, height: 20, marginRight: 8 },
  noticeText: { flex: 1, color: color.white, fontSize: 13, lineHeight: 19 },
  panel: { alignSelf: 'stretch', borderRadius: 16, overflow: 'hidden', backgroundColor: color.white },
  label: { marginBottom: 4, color: color.t4, fontSize: 13, lineHeight: 18, textAlign: 'center' },
  // Narrow, so that no font leaves a single letter on the last line.
  address: {
    alignSelf: 'center',
    maxWidth: 220,
    color: color.t2,
    fontSize: 14,
    lineHeight: 21,
    textAlign: 'center',
  },
  actions: { flexDirection: 'row', borderTopWidth: 1, borderTopColor: color.t9 },
  action: { flex: 1, alignItems: 'center', paddingVertical: 14 },
  pressed: { backgroundColor: color.highlightColor },
  actionIcon: { width: 24, height: 24 },
  actionText: { marginTop: 4, color: color.t2, fontSize: 13, lineHeight: 18 },
  watermark: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 24,
    opacity: 0.5,
  },
  mark: { width: 24, height: 24 },
  markText: { marginLeft: 2, color: color.white, fontSize: 16, fontWeight: '600' },
});
