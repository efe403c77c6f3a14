/*
 * Draws the card of a wallet's zkSync account, with its address above and its total at the bottom
 * right. The wallet determines the network, and the network determines the background color and
 * the badge, both read from the store. The total and the currency arrive as finished text, so the
 * card only fits the font size to them. A press on the address copies it, and a press on the total
 * dispatches the opposite privacy mode. The card holds no state of its own, so it looks different
 * only once a new `privacyMode` is passed in.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { HIDDEN_AMOUNT } from '@/base/constants';
import { ErrorReporter } from '@/base/errorReporter';
import { AddressText } from '@/features/Assets/home/header/AddressText';
import { CardBadge } from '@/features/Assets/home/header/CardBadge';
import { selectBadgeByChainType, selectThemeByNetwork } from '@/features/Assets/home/header/networkLooks';
import { WalletTags } from '@/features/Assets/home/header/WalletTags';
import { fitFontSize } from '@/features/Assets/home/rows/fitText';
import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { setPrivacyMode } from '@/store/deviceActions';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';

interface Props {
  wallet: WalletRecord;
  /** The value of all tokens as shown. */
  total: string;
  currencySymbol: string;
  /**
   * Masks only the address in here; `total` is drawn as it comes in this mode too.
   */
  privacyMode: boolean;
}

/**
 * Both go to `fitFontSize` unscaled, because the screen ratio is multiplied in afterwards.
 */
const TOTAL_SIZE = 28;
const TOTAL_WIDTH = 285;

/** The card of a wallet's account on zkSync. */
export const ZksyncWalletCard = memo(function ZksyncWalletCard({
  wallet,
  total,
  currencySymbol,
  privacyMode,
}: Props) {
  // The tags tell of it.
  useSelector(selectIsOffline);
  const network = selectNetworkByWallet(wallet);
  const theme = useSelector((state: RootState) => selectThemeByNetwork(state, network, true));
  const badge = useSelector((state: RootState) => selectBadgeByChainType(state, 'ZKSYNC', network.chainId));
  // Depends on the text, so it is set inline and not in `styles`. If the fit gives 28 and the
  // ratio is 1.1, the amount is drawn at 30.8.
  const fontSize = fitFontSize(total, TOTAL_SIZE, TOTAL_WIDTH) * StyleSheet.ratio;

  // Copies the real address even while the card shows `HIDDEN_AMOUNT` in its place. The toast
  // waits for the clipboard, so a rejected copy shows none and goes to `ErrorReporter` from the
  // press handler.
  const copyAddress = async () => {
    await setString(wallet.address);
    Toast.info(t('wallet_address_copied'));
  };

  // A gradient needs at least two colors, so `theme` is given twice and makes a plain fill.
  // `WalletTags` is called as a function, not mounted as a component, so it refreshes only when
  // this card renders; that is why the card subscribes to the offline flag above.
  return (
    <LinearGradient colors={[theme, theme]} style={styles.card}>
      {badge ? <CardBadge address={badge} chainType={wallet.chainType} /> : null}
      <View style={styles.line}>
        <Text style={styles.name}>zkSync</Text>
        {WalletTags({ wallet, isZkSync: true })}
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('copy_address')}
        testID="copyZksyncAddress"
        hitSlop={8}
        onPress={() => copyAddress().catch(ErrorReporter.captureException)}
        style={styles.copy}
      >
        <AddressText
          address={privacyMode ? HIDDEN_AMOUNT : wallet.address}
          chainType={wallet.chainType}
          ellipsisLength={20}
          style={styles.address}
          icon={<Image source={icon.copyWhite} style={styles.copyIcon} />}
        />
      </Pressable>
      <Pressable
        accessibilityRole="switch"
        accessibilityLabel={`${t('total_assets')}: ${currencySymbol}${total}. ${t('hidden_balance')}`}
        aria-checked={privacyMode}
        testID="zksyncTotal"
        hitSlop={6}
        onPress={() => dispatch(setPrivacyMode(!privacyMode))}
        style={styles.total}
      >
        <Text style={styles.currency}>{currencySymbol}</Text>
        <Text numberOfLines={1} style={[styles.amount, { fontSize }]}>
          {total}
        </Text>
      </Pressable>
    </LinearGradient>
  );
});

/**
 * The card has a fixed height and the total hangs from its bottom edge, so the lines above can't
 * push it. Aligning by baseline keeps the currency level with the amount when the fitted font
 * shrinks.
 */
const styles = StyleSheet.create({
  card: { height: 108, paddingHorizontal: 15, paddingTop: 12, borderRadius: 12, overflow: 'hidden' },
  line: { flexDirection: 'row', alignItems: 'center', paddingRight: 40 },
  name: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontWeight: '500', color: color.white },
  copy: { alignSelf: 'flex-start', marginTop: 2 },
  address: { opacity: 0.7 },
  copyIcon: { width: 14, height: 14, marginLeft: 5 },
  total: { position: 'absolute', right: 15, bottom: 10, flexDirection: 'row', alignItems: 'baseline' },
  currency: { marginRight: 3, fontSize: 18, lineHeight: 24, color: color.white },
  amount: { lineHeight: 34, fontWeight: '500', color: color.white },
});
