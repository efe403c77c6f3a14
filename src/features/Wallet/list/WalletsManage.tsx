/*
 * Shows the wallet management screen: the list of wallets by menu, above a bar with buttons to
 * pair a hardware wallet and to add a wallet. The screen keeps just the name of the active menu;
 * wallets and the current wallet come from store hooks, so the list follows the store. It leaves
 * isModal unset, which gives the list its management links. Presses end in navigation, and those
 * for pairing are tracked first.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { BottomBar } from '@/features/Common/FormPage';
import { useListedWallets } from '@/features/Common/walletList/useListedWallets';
import { IDENTITY } from '@/features/Common/walletList/walletRows';
import { goAccountSwitch, needLegacyPublicKeyHandle } from '@/features/Wallet/manage/legacyKeys';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { WalletRecord } from '@/store/models/types';
import type { EosPendingAccount } from '@/store/state';
import { useCurrentWallet } from '@/store/storeHooks';
import { Image, type ImageSource } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { WalletTypeMenuList } from './WalletTypeMenuList';

/**
 * Chooses the screen by whether the wallet has an address yet. Undefined and an empty string both
 * count as none.
 */
function openWallet(wallet: WalletRecord): void {
  if (wallet.address) {
    NavigationService.navigate({ screen: 'WalletManage', passProps: { walletId: wallet.id } });
    return;
  }
  // A record without an address is handled as a pending EOS account, hence the cast. If result is
  // true the callback runs in place of goAccountSwitch; goAccountSwitch is also handed over as the
  // step to follow.
  const account = wallet as EosPendingAccount;
  const { result, callback } = needLegacyPublicKeyHandle(account, goAccountSwitch);
  (result ? callback : goAccountSwitch)(account);
}

/**
 * Takes the place of the press first and returns the handler, so calling it while rendering tracks
 * nothing. The banner in the list and the button in the bar lead to the same screen and differ
 * only in the from they report.
 */
const pairTorvi = (from: 'wallet_manage_banner' | 'wallet_manage_tab') => () => {
  track('torvi_match', { actionType: 'view', from });
  NavigationService.navigate({ screen: 'HardWalletSearchDevice' });
};

const manageTorvi = (id: string) =>
  NavigationService.navigate({ screen: 'HardWalletManage', passProps: { id } });

interface Params {
  /** Of the wallet whose registration ends here; the list shows all the same. */
  address?: string;
}

function WalletsManageScreen() {
  // Lives in this screen alone, so a newly mounted screen starts at the identity menu again.
  const [active, setActive] = useState(IDENTITY);
  return (
    <View style={styles.page}>
      <WalletTypeMenuList
        active={active}
        switchMenu={setActive}
        selectWallet={openWallet}
        wallets={useListedWallets()}
        currentWallet={useCurrentWallet()}
        goPairTorvi={pairTorvi('wallet_manage_banner')}
        manageTorvi={manageTorvi}
      />
      <BottomBar style={styles.bar}>
        <BarButton
          testID="pairHardWallet"
          source={icon.connectLink}
          text={t('matching_hardwallet')}
          onPress={pairTorvi('wallet_manage_tab')}
        />
        <View style={styles.line} />
        <BarButton
          testID="addWallet"
          source={icon.plusBlue}
          text={t('add_wallet')}
          onPress={() => NavigationService.navigate({ screen: 'WalletCreate' })}
        />
      </BottomBar>
    </View>
  );
}

interface BarButtonProps {
  testID: string;
  source: ImageSource;
  text: string;
  onPress: () => void;
}

/**
 * Declared below the screen that uses it, which works because the constant is read at render time,
 * after the module has loaded.
 */
const BarButton = ({ testID, source, text, onPress }: BarButtonProps) => (
  <Pressable
    accessibilityRole="button"
    testID={testID}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.pressed]}
  >
    <Image source={source} style={styles.icon} />
    <Text numberOfLines={2} style={styles.text}>
      {text}
    </Text>
  </Pressable>
);

// A function, so the title is translated when the options are asked for and not once at load.
WalletsManageScreen.navigationOptions = () => ({ title: t('wallet_manage') });

/** All wallets of the user, by kind or by chain. */
export const WalletsManage = withScreenComponent<Params>(WalletsManageScreen);

/**
 * Both buttons have flex 1 and share the width left by the hairline. The text may shrink, so a
 * long label wraps beside its icon; two lines of 18 take 36 of the 54 points.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  bar: { flexDirection: 'row', alignItems: 'center' },
  line: { width: size.pixel, height: 24, backgroundColor: color.t7 },
  button: {
    flex: 1,
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
  },
  pressed: { opacity: 0.6 },
  icon: { width: 20, height: 20, marginRight: 6 },
  text: { flexShrink: 1, color: color.main, fontSize: 13, lineHeight: 18 },
});
