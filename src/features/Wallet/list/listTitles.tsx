/*
 * Supplies the title lines and bordered offer boxes that stand between wallets in a list.
 * ListTitle and Offer are the two building blocks: AddOffer fills an Offer with a caption and a
 * plus icon for the two ways of adding chains, and DeviceOffer puts a title above an Offer for
 * pairing. Handlers that belong to one offer live here and track an event before they navigate,
 * while the pairing action is passed in by the caller.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { AddableChainsHint } from '@/features/Identity/AddableChainsHint';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectTorviConfigs } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectTorvi } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { redirectToTorviConfigLinks } from './torviLinks';

interface TitleProps {
  text: string;
  /** What the link at the right says and does. */
  link?: string;
  /**
   * Reached only through the link; without one the title cannot be pressed, whatever is passed
   * here.
   */
  onPress?: () => void;
}

/**
 * The ternary also covers an empty link: with && the empty string itself would become a child of
 * the View, and React Native accepts strings only inside Text.
 */
export const ListTitle = ({ text, link, onPress }: TitleProps) => (
  <View style={styles.titleLine}>
    <Text accessibilityRole="header" style={styles.title}>
      {text}
    </Text>
    {link ? (
      <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress}>
        <Text style={styles.link}>{link}</Text>
      </Pressable>
    ) : null}
  </View>
);

interface OfferProps {
  testID?: string;
  onPress: () => void;
  children: ReactNode;
}

const Offer = ({ testID, onPress, children }: OfferProps) => (
  <PlatformTouchable
    testID={testID}
    accessibilityRole="button"
    underlayColor={color.t9}
    style={styles.offer}
    onPress={onPress}
  >
    {children}
  </PlatformTouchable>
);

/**
 * Takes the children out and hands testID and onPress on to Offer, so the caption stands above
 * whatever hint the caller gives.
 */
const AddOffer = ({ children, ...offer }: OfferProps) => (
  <Offer {...offer}>
    <View style={styles.texts}>
      <Text style={styles.name}>{t('add_coin_type')}</Text>
      {children}
    </View>
    <Image source={icon.circlePlusGray} style={size.icon} />
  </Offer>
);

function addChains(): void {
  track('wallet_manage_add_identity_wallet_list', { from: 'addCoinType' });
  NavigationService.navigate({ screen: 'IdentityWalletDerive' });
}

export const AddChainsOffer = ({ wallets }: { wallets: WalletRecord[] }) => (
  <AddOffer testID="addChains" onPress={addChains}>
    <AddableChainsHint wallets={wallets} />
  </AddOffer>
);

/**
 * The device is looked up at the press, not when the row is drawn, since the target screen needs
 * the whole record and the row holds just an id. If the store no longer has it, nothing opens,
 * though the event has been sent by then.
 */
function addDeviceChains(deviceId: string): void {
  track('wallet_manage_torvimanage', { from: 'torvi_add' });
  const device = selectTorvi(deviceId);
  if (device) NavigationService.navigate({ screen: 'HardWalletAppletManage', passProps: { device } });
}

/**
 * The names arrive as one ready string, for example "BTC, ETH", and are put after the translated
 * word with a space. More than two lines are cut off.
 */
export const AddDeviceChainsOffer = ({ deviceId, names }: { deviceId: string; names: string }) => (
  <AddOffer onPress={() => addDeviceChains(deviceId)}>
    <Text numberOfLines={2} style={styles.hint}>
      {`${t('support')} ${names}`}
    </Text>
  </AddOffer>
);

/**
 * The links are read from the configuration at the press. Where there is none for the user's
 * language, redirectToTorviConfigLinks returns without opening a page.
 */
function learnMore(): void {
  track('wallet_manage_torvimore', { actionType: 'click' });
  redirectToTorviConfigLinks(selectTorviConfigs().manageWalletLinks);
}

/** Stands in the place of the hardware wallets of users who have none. */
export const DeviceOffer = ({ isModal, onPress }: { isModal: boolean; onPress: () => void }) => (
  <>
    <ListTitle
      text={t('torvi_hardware_wallet')}
      link={isModal ? undefined : t('learn_more')}
      onPress={learnMore}
    />
    <Offer testID="pairTorvi" onPress={onPress}>
      {isModal && <Image source={icon.walletTorviNormal} style={styles.offerIcon} />}
      <Text numberOfLines={2} style={styles.offerText}>
        {t(isModal ? 'wallet_torvi_banner_text' : 'pair_with_torvi')}
      </Text>
      <Image source={icon.forward} style={size.iconMini} />
    </Offer>
  </>
);

/**
 * An offer has a minimum height, not a fixed one, so it can grow. A name of 20, a margin of 2 and
 * one hint line of 17 make 39, or 59 with the padding; a second hint line brings it to 76, past
 * the 60.
 */
const styles = StyleSheet.create({
  titleLine: { flexDirection: 'row', justifyContent: 'space-between' },
  title: { flexShrink: 1, paddingTop: 4, paddingBottom: 10, fontSize: 13, lineHeight: 18, color: color.t4 },
  link: { paddingTop: 4, marginLeft: 10, fontSize: 13, lineHeight: 18, color: color.main },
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
  offerIcon: { width: 28, height: 28, marginRight: 10 },
  offerText: { flex: 1, marginRight: 10, fontSize: 13, lineHeight: 18, color: color.t2 },
  texts: { flex: 1, marginRight: 10 },
  name: { fontSize: 14, lineHeight: 20, color: color.t2 },
  hint: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
});
