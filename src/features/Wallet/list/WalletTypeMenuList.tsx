/*
 * Draws a two-column wallet chooser: a narrow strip of menu icons and, beside it, the rows of the
 * chosen menu. The parent owns the chosen menu and the wallets; getMenus and getWalletRows turn
 * them into icons and typed rows, and renderRow picks a component by the row's type. A tap on an
 * icon goes back to the parent through switchMenu, which must feed the new name in again as active
 * before the rows change. Taps on rows go to the parent's callbacks or straight to a navigation
 * screen.
 */
import { useMemo, useRef } from 'react';
import { FlatList, Pressable, ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { getMenus, getWalletRows, type WalletRow } from '@/features/Common/walletList/walletRows';
import { t, tt } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import type { WalletType } from '@/store/wallets/paths';
import { Image } from '@/ui';
import { findIcon } from '@/ui/icon/icon';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet } from '@/ui/style';
import { AddChainsOffer, AddDeviceChainsOffer, DeviceOffer, ListTitle } from './listTitles';
import { WalletListItem } from './WalletListItem';

interface MenuProps {
  menu: WalletType;
  isActive: boolean;
  onPress: (name: string) => void;
}

/**
 * The label falls back to the translated name when the menu has no description, since the icon
 * alone tells a screen reader nothing.
 */
const Menu = ({ menu, isActive, onPress }: MenuProps) => (
  <Pressable
    accessibilityRole="tab"
    accessibilityLabel={menu.desc || tt(menu.name)}
    aria-selected={isActive}
    style={styles.menu}
    onPress={() => onPress(menu.name)}
  >
    {isActive && <View style={styles.activeBar} />}
    <Image source={findIcon(isActive ? menu.active : menu.default)} style={styles.menuIcon} />
  </Pressable>
);

const manageIdentity = () => NavigationService.navigate({ screen: 'IdentityWalletManage' });

interface Props {
  /** The name of the chosen menu. */
  active: string;
  switchMenu: (name: string) => void;
  wallets: WalletRecord[];
  /**
   * Only the id is compared, to mark the current row; undefined marks none.
   */
  currentWallet?: Pick<WalletRecord, 'id'>;
  selectWallet: (wallet: WalletRecord) => void;
  /** Without any, all menus that have wallets. */
  chainTypes?: ChainType[];
  goPairTorvi: () => void;
  manageTorvi: (deviceId: string) => void;
  /** A sheet to choose a wallet from: it marks the current one, and offers no new ones. */
  isModal?: boolean;
  style?: StyleProp<ViewStyle>;
  /** How much of it lies below the screen, in device points. */
  hiddenHeight?: number;
}

/** The wallets of one menu, with the menus beside them. */
export function WalletTypeMenuList(props: Props) {
  const {
    active,
    switchMenu,
    wallets,
    currentWallet,
    chainTypes,
    isModal = false,
    style = styles.list,
    hiddenHeight = 0,
  } = props;
  // Menus depend on all wallets, rows on the active menu too, so they are memoised apart. Both
  // compare by reference: a chainTypes array written inline by the parent would be new at each
  // render and defeat the first memo.
  const menus = useMemo(() => getMenus(wallets, chainTypes), [wallets, chainTypes]);
  const rows = useMemo(() => getWalletRows(active, wallets, isModal), [active, wallets, isModal]);
  // Lets the last row and icon scroll clear of whatever covers the bottom. An inset of 34 with 100
  // points hidden gives a padding of 134.
  const paddingBottom = useBottomInset() + hiddenHeight;

  // Holds the newest props, so that handlers created in an earlier render still call the parent's
  // present callbacks.
  const latest = useRef(props);
  latest.current = props;
  // useRef keeps the function of the first render, so each wallet row gets the same onPress for
  // the life of the list, even if the parent passes a new selectWallet every time.
  const select = useRef((wallet: WalletRecord) => latest.current.selectWallet(wallet)).current;

  const list = useRef<FlatList<WalletRow>>(null);
  /** Every menu begins at its top. */
  const openMenu = (name: string) => {
    // One FlatList serves all menus and would keep its offset when the rows change, so a menu
    // opened after a long scroll would start in the middle. The jump is not animated, as the rows
    // are about to be replaced.
    list.current?.scrollToOffset({ offset: 0, animated: false });
    switchMenu(name);
  };

  const renderRow = ({ item }: { item: WalletRow }) => {
    switch (item.type) {
      case 'wallet':
        // The id is tested first because a wallet without one would otherwise match a missing
        // currentWallet: undefined === undefined is true.
        return (
          <WalletListItem
            wallet={item.wallet}
            isCurrent={Boolean(item.wallet.id) && item.wallet.id === currentWallet?.id}
            isModal={isModal}
            onPress={select}
          />
        );
      case 'identity':
        // Without a link ListTitle draws the text alone, so in a sheet manageIdentity is passed
        // but cannot be pressed.
        return (
          <ListTitle text={t(item.text)} link={isModal ? undefined : t('manage')} onPress={manageIdentity} />
        );
      case 'addChains':
        return <AddChainsOffer wallets={wallets} />;
      case 'device':
        return (
          <ListTitle
            text={t('torvi_hardware_wallet')}
            link={t('manage')}
            onPress={() => latest.current.manageTorvi(item.deviceId)}
          />
        );
      case 'addDeviceChains':
        return <AddDeviceChainsOffer {...item} />;
      case 'deviceOffer':
        return <DeviceOffer isModal={isModal} onPress={() => latest.current.goPairTorvi()} />;
      // A title carries a translation key, while a chain below carries a name that is shown as it
      // is.
      case 'title':
        return <ListTitle text={t(item.text)} />;
      case 'chain':
        return <ListTitle text={item.name} />;
    }
  };

  return (
    <View style={[styles.frame, style]}>
      <View accessibilityRole="tablist" style={styles.menus}>
        <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={{ paddingBottom }}>
          {menus.map((menu) => (
            <Menu key={menu.name} menu={menu} isActive={menu.name === active} onPress={openMenu} />
          ))}
        </ScrollView>
      </View>
      <View style={styles.list}>
        <FlatList
          ref={list}
          data={rows}
          extraData={currentWallet?.id}
          keyExtractor={({ key }) => key}
          windowSize={7}
          renderItem={renderRow}
          contentContainerStyle={[styles.rows, { paddingBottom }]}
        />
      </View>
    </View>
  );
}

/**
 * The bar is positioned absolutely so that it does not push the icon aside when its menu becomes
 * active. Having no top, it is centred by the menu: (60 - 24) / 2 leaves 18 points above and
 * below.
 */
const styles = StyleSheet.create({
  frame: { flexDirection: 'row', backgroundColor: color.white },
  menus: { width: 60, backgroundColor: color.t9 },
  menu: { height: 60, alignItems: 'center', justifyContent: 'center' },
  menuIcon: { width: 30, height: 30 },
  activeBar: {
    position: 'absolute',
    left: 0,
    width: 3,
    height: 24,
    borderRadius: 2,
    backgroundColor: color.main,
  },
  list: { flex: 1 },
  rows: { paddingTop: 10, paddingHorizontal: 15 },
});
