/*
 * Lets the user change the current wallet or go on to managing and pairing wallets. The route's
 * parameters narrow the chains, `useWalletSwitch` supplies the ways to pick and to leave, and
 * `WalletTypeMenuList` draws the menu and the wallets. The layout depends on the modal: a full one
 * adds the manage button and a tip, the other gets a computed list height. `perOpening` starts the
 * content anew for new parameters, which the state set at mount relies on.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useListedWallets } from '@/features/Common/walletList/useListedWallets';
import { getCreateAbleChainCoinNames, IDENTITY } from '@/features/Common/walletList/walletRows';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { perOpening } from '@/features/sheets/shared/sheetExit';
import { redirectToTorviConfigLinks } from '@/features/Wallet/list/torviLinks';
import { WalletTypeMenuList } from '@/features/Wallet/list/WalletTypeMenuList';
import { t } from '@/i18n/translate';
import { selectTorviConfigs } from '@/store/localData/globalSelectors';
import { useCurrentWallet } from '@/store/storeHooks';
import { WALLET_TYPES } from '@/store/wallets/paths';
import { useModalContext } from '@/ui/modal/context';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { getWalletListStyle, loggers, mustBeArray } from './helpers';
import { OneTimeTip } from './OneTimeTip';
import { dismissTip } from './oneTimeTips';
import { useWalletSwitch, type WalletSelectorParams } from './useWalletSwitch';

/**
 * The key under which the dismissal is remembered; another value would show the tip again to those
 * who closed it.
 */
const TIP = 'new-kpx-chain-1';
/**
 * Must agree with the height in `styles.header`, as the list is told to leave out this much.
 */
const HEADER_HEIGHT = StyleSheet.getScaledValue('height', 49);

export const WalletSelectHeaderTitle = () => <SheetTitle text={t('select_wallet')} />;

export const WalletSelectHeaderLeft = ({ onPress }: { onPress: () => void }) => (
  <SheetClose source={icon.modalClose} onPress={onPress} />
);

export const WalletSelectHeaderRight = ({ onPress }: { onPress: () => void }) => (
  <Pressable accessibilityRole="button" hitSlop={20} onPress={onPress}>
    <Text allowFontScaling={false} style={styles.manage}>
      {t('manage')}
    </Text>
  </Pressable>
);

interface Props {
  /**
   * Both may be missing, in which case the sheet opens without a restriction of its own.
   */
  route?: { params?: WalletSelectorParams };
}

function Content({ route }: Props) {
  const params = route?.params ?? {};
  const wallets = useListedWallets();
  const currentWallet = useCurrentWallet();
  const { height, isFullModal } = useModalContext();

  // Kept in state so that the array stays the same between renders. Parameters that change later
  // don't reach it except through a new mount.
  const [restriction] = useState(() => mustBeArray(params.chainType));
  // Opens on the first wallet type whose chain is allowed, in the order of `WALLET_TYPES` and not
  // of the restriction. Entries without a chain are skipped, and with no match the menu starts at
  // `IDENTITY`.
  const [active, setActive] = useState(
    () =>
      WALLET_TYPES.find(({ chainType }) => chainType && restriction.includes(chainType))?.name ?? IDENTITY,
  );
  // `wallets` and `restriction` come after the parameters, so they win over any of the same name.
  const { pick, close, leave } = useWalletSwitch({ ...params, wallets, restriction });

  // Serves the header button and the tip alike. Dismissing here means that a user who finds the
  // page by the button isn't shown the tip later.
  const manage = () =>
    leave(() => {
      dismissTip(TIP);
      NavigationService.navigateWithoutThrottle({ screen: 'WalletsManage' });
      loggers.manage(currentWallet?.chainType);
    });
  const manageTorvi = (id: string) =>
    leave(() => NavigationService.navigateWithoutThrottle({ screen: 'HardWalletManage', passProps: { id } }));
  // Logged at the press, while the links are read from the store only when the step runs.
  const goPairTorvi = () => {
    loggers.hardwarePlan();
    leave(() => redirectToTorviConfigLinks(selectTorviConfigs().selectWalletLinks));
  };

  // False outside a full modal; an empty result hides the tip as well.
  const addableChains = isFullModal && getCreateAbleChainCoinNames(wallets);

  return (
    <View style={styles.full}>
      <SheetHeader
        style={styles.header}
        left={<WalletSelectHeaderLeft onPress={close} />}
        right={isFullModal && <WalletSelectHeaderRight onPress={manage} />}
      >
        <WalletSelectHeaderTitle />
      </SheetHeader>
      <View style={styles.full}>
        <WalletTypeMenuList
          isModal
          active={active}
          switchMenu={setActive}
          wallets={wallets}
          currentWallet={currentWallet}
          chainTypes={restriction}
          selectWallet={pick}
          goPairTorvi={goPairTorvi}
          manageTorvi={manageTorvi}
          {...(!isFullModal && {
            style: { height: getWalletListStyle(height) },
            hiddenHeight: HEADER_HEIGHT,
          })}
        />
        {addableChains ? (
          <OneTimeTip
            id={TIP}
            text={`${t('support')} ${addableChains}`}
            hideWhenPress
            onPress={manage}
            containerStyle={styles.tip}
            innerStyle={styles.tipBubble}
            textStyle={styles.tipText}
            arrowStyle={styles.tipArrow}
          />
        ) : null}
      </View>
    </View>
  );
}

/** Lets the user change the current wallet; opened by `showWalletSwitcher`. */
export const WalletSelectorModal = withModal(perOpening(Content), { disableGestureOffsetInFullScreen: true });

/**
 * `header` overrides the height of the shared `SheetHeader`, and the `tip` styles turn the white
 * bubble of `OneTimeTip` black, its arrow included, so both colours must change together.
 */
const styles = StyleSheet.create({
  full: { flex: 1, backgroundColor: color.white },
  header: { height: 49, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  manage: { fontSize: 15, color: color.main },
  tip: { right: 10, top: 0, maxWidth: 310 },
  tipBubble: { backgroundColor: color.black },
  tipText: { color: color.white },
  tipArrow: { right: 18, backgroundColor: color.black },
});
