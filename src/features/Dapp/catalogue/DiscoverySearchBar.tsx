/*
 * Draws what looks like a search field but takes no text itself: a touch on it opens the search,
 * and the icon beside it opens the scanner. The scanned text goes to handleScan together with the
 * current wallet. One component serves both looks, in the page and floating, and it appears only
 * for a wallet of a chain listed in WALLET_TYPES.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/translate';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { WALLET_TYPES } from '@/store/wallets/paths';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { goSearch, handleScan, openDiscoveryScanner } from './scannedText';

/** The way to the search and to the scanner: over the lower edge of the banner, or fixed to the top. */
export const DiscoverySearchBar = memo(function DiscoverySearchBar({
  isFloat = false,
}: {
  /**
   * When true, the bar is placed absolutely within its parent, so it belongs outside the scrolling
   * content.
   */
  isFloat?: boolean;
}) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const { top } = useSafeAreaInsets();
  // Stays below the hooks, whose order must not change between renders. The extra test of
  // `chainType` keeps an entry without a chain from matching a wallet without one, as undefined
  // equals undefined.
  if (!wallet || !WALLET_TYPES.some(({ chainType }) => chainType && chainType === wallet.chainType))
    return null;

  // Holds on to the wallet of the render in which the icon was touched, even if another becomes
  // current while the scanner is open.
  const scan = () => void openDiscoveryScanner((text) => handleScan(text, wallet), wallet, network);

  return (
    <View style={isFloat ? [styles.floating, { paddingTop: top + 5 }] : styles.inline}>
      <View style={[styles.field, isFloat ? styles.floatingField : styles.inlineField]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('input_dapp_name_or_url')}
          testID="searchDapps"
          onPress={() => goSearch('')}
          style={styles.input}
        >
          <Image source={icon.searchDApp} style={styles.icon} />
          <Text numberOfLines={1} style={styles.placeholder}>
            {t('input_dapp_name_or_url')}
          </Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('scan')}
          testID="scanDapp"
          onPress={scan}
          style={styles.scan}
        >
          <Image source={icon.scan} style={styles.icon} />
        </Pressable>
      </View>
    </View>
  );
});

/**
 * Inline, 23 of the field's 40 points lie over the banner and 17 below it. The shadow properties
 * work on iOS, `elevation` on Android.
 */
const styles = StyleSheet.create({
  inline: { marginTop: -23, marginHorizontal: 15, marginBottom: 5 },
  floating: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    paddingHorizontal: 15,
    paddingBottom: 8,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.t10,
  },
  field: { flexDirection: 'row', alignItems: 'center', borderRadius: 20 },
  inlineField: {
    height: 40,
    backgroundColor: color.white,
    shadowColor: color.black,
    shadowOpacity: 0.1,
    shadowRadius: 8,
    shadowOffset: { width: 0, height: 2 },
    elevation: 4,
  },
  floatingField: { height: 38, backgroundColor: color.t9 },
  input: { flex: 1, height: 38, flexDirection: 'row', alignItems: 'center', paddingLeft: 14 },
  icon: { width: 20, height: 20 },
  placeholder: { flex: 1, marginLeft: 8, color: color.t5, fontSize: 14, lineHeight: 20 },
  scan: { width: 48, height: 38, alignItems: 'center', justifyContent: 'center' },
});
