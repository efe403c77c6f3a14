/*
 * Draws a two-column wallet picker: a narrow strip of menu icons on the left and the rows of the
 * chosen menu on the right. The parent owns the choice: a press reports the menu's name through
 * switchMenu, and the new name comes back as active, from which getWalletRows builds the rows. The
 * type of a row tells renderRow whether to draw a wallet, a title, a device heading or a pairing
 * offer. Presses on rows go to the parent's callbacks, and nothing here changes the current wallet
 * itself.
 */
import { useMemo, useRef } from 'react';
import { FlatList, Pressable, ScrollView, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import type { WalletType } from '@/store/wallets/paths';
import { Image } from '@/ui';
import { findIcon } from '@/ui/icon/icon';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { WalletListItem } from './WalletListItem';
import { getMenus, getWalletRows, IDENTITY, type WalletRow } from './walletRows';

interface MenuProps {
  menu: WalletType;
  isActive: boolean;
  onPress: (name: string) => void;
}

/**
 * Uses desc as the accessible label and translates name only when desc is empty. The press hands
 * back name, the same value that active is compared with.
 */
const Menu = ({ menu, isActive, onPress }: MenuProps) => (
  <Pressable
    accessibilityRole="tab"
    accessibilityLabel={menu.desc || t(menu.name)}
    aria-selected={isActive}
    style={styles.menu}
    onPress={() => onPress(menu.name)}
  >
    {isActive && <View style={styles.activeBar} />}
    <Image source={findIcon(isActive ? menu.active : menu.default)} style={styles.menuIcon} />
  </Pressable>
);

const DeviceTitle = ({ onManage }: { onManage: () => void }) => (
  <View style={styles.titleLine}>
    <Text accessibilityRole="header" style={styles.title}>
      {t('torvi_hardware_wallet')}
    </Text>
    <Pressable accessibilityRole="button" hitSlop={10} onPress={onManage}>
      <Text style={styles.link}>{t('manage')}</Text>
    </Pressable>
  </View>
);

const DeviceOffer = ({ onPress }: { onPress: () => void }) => (
  <>
    <Text accessibilityRole="header" style={styles.title}>
      {t('torvi_hardware_wallet')}
    </Text>
    <PlatformTouchable underlayColor={color.t9} style={styles.offer} onPress={onPress}>
      <Image source={icon.walletTorviNormal} style={styles.offerIcon} />
      <Text numberOfLines={2} style={styles.offerText}>
        {t('wallet_torvi_banner_text')}
      </Text>
      <Image source={icon.forward} style={size.iconMini} />
    </PlatformTouchable>
  </>
);

interface Props {
  /** The name of the chosen menu. */
  active: string;
  switchMenu: (name: string) => void;
  wallets: WalletRecord[];
  currentWallet?: Pick<WalletRecord, 'id'>;
  selectWallet: (wallet: WalletRecord) => void;
  /** Without any, all menus that have wallets. */
  chainTypes?: ChainType[];
  goPairTorvi: () => void;
  /**
   * Receives the fileId shared by the wallets under the pressed heading.
   */
  manageTorvi: (deviceId: string) => void;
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
    style = styles.list,
    hiddenHeight = 0,
  } = props;
  // The memo compares by reference, so a caller that builds a new chainTypes array for each render
  // makes this run again each time.
  const menus = useMemo(() => getMenus(wallets, chainTypes), [wallets, chainTypes]);
  const rows = useMemo(() => getWalletRows(active, wallets), [active, wallets]);
  // Pads the end of both columns, so that the last menu and the last row can scroll clear of the
  // bottom inset and of the part below the screen. An inset of 34 and a hiddenHeight of 100 make
  // 134.
  const paddingBottom = useBottomInset() + hiddenHeight;

  // Refreshed on every render, so that handlers made earlier still reach the callbacks of the
  // current props and not those of the render that created them.
  const latest = useRef(props);
  latest.current = props;
  // Made once and kept for the life of the component: wallet rows get the same onPress even when
  // the parent passes a new selectWallet each time.
  const select = useRef((wallet: WalletRecord) => latest.current.selectWallet(wallet)).current;

  const renderRow = ({ item }: { item: WalletRow }) => {
    switch (item.type) {
      case 'wallet':
        // The id is checked first because a wallet without one would otherwise equal a missing
        // current wallet, both being undefined, and be marked as chosen.
        return (
          <WalletListItem
            wallet={item.wallet}
            isCurrent={Boolean(item.wallet.id) && item.wallet.id === currentWallet?.id}
            onPress={select}
          />
        );
      case 'device':
        return <DeviceTitle onManage={() => latest.current.manageTorvi(item.deviceId)} />;
      case 'deviceOffer':
        return <DeviceOffer onPress={() => latest.current.goPairTorvi()} />;
      // Only titles are left. In the identity's menu the text is a key such as created_or_imported
      // and has to be translated, while a chain's title is its desc and is shown as it is.
      default:
        return (
          <Text accessibilityRole="header" style={styles.title}>
            {active === IDENTITY ? t(item.text) : item.text}
          </Text>
        );
    }
  };

  return (
    <View style={[styles.frame, style]}>
      <View accessibilityRole="tablist" style={styles.menus}>
        <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={{ paddingBottom }}>
          {menus.map((menu) => (
            <Menu key={menu.name} menu={menu} isActive={menu.name === active} onPress={switchMenu} />
          ))}
        </ScrollView>
      </View>
      <View style={styles.list}>
        <FlatList
          // Every menu begins at its top.
          key={active}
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
  titleLine: { flexDirection: 'row', justifyContent: 'space-between' },
  title: { paddingTop: 4, paddingBottom: 10, fontSize: 13, lineHeight: 18, color: color.t4 },
  link: { paddingTop: 4, fontSize: 13, lineHeight: 18, color: color.main },
  offer: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    marginBottom: 10,
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderRadius: 8,
    borderWidth: size.pixel,
    borderColor: color.t7,
  },
  offerIcon: { width: 28, height: 28 },
  offerText: { flex: 1, marginHorizontal: 10, fontSize: 13, lineHeight: 18, color: color.t2 },
});
