import { memo } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { toChecksumAddressEllipsis } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { chainTypes } from '@/base/chainTypes';
import { ellipsis } from '@/base/text';
import { selectBadgeByChainType, selectThemeByNetwork } from '@/features/Common/networkLooks';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

const NAME_LENGTH = 14;
const ADDRESS_LENGTH = 20;

function formatAddress({ address, chainType }: WalletRecord): string {
  const shown = chainType === chainTypes.BITCOINCASH ? cashPrefix(address) : address;
  return toChecksumAddressEllipsis(shown, chainType, ADDRESS_LENGTH);
}

interface Props {
  wallet: WalletRecord;
  isCurrent: boolean;
  /** In a sheet to choose from; elsewhere a press leads to the wallet's own screen. */
  isModal: boolean;
  onPress: (wallet: WalletRecord) => void;
}

/** The card of one wallet in the colour of its network. */
export const WalletListItem = memo(function WalletListItem({ wallet, isCurrent, isModal, onPress }: Props) {
  const network = selectNetworkByWallet(wallet);
  const theme = useSelector((state: RootState) => selectThemeByNetwork(state, network));
  const badge = useSelector((state: RootState) =>
    selectBadgeByChainType(state, wallet.chainType, network.chainId),
  );
  return (
    <PlatformTouchable
      testID="walletRow"
      isChosen={isModal ? isCurrent : undefined}
      underlayColor="rgba(25, 28, 30, 0.85)"
      style={[styles.card, { backgroundColor: theme }]}
      onPress={() => onPress(wallet)}
    >
      {badge ? <Image source={{ uri: badge }} style={styles.badge} /> : null}
      <View style={styles.line}>
        <Text numberOfLines={1} style={styles.name}>
          {ellipsis(wallet.name ?? '', NAME_LENGTH)}
        </Text>
        {!wallet.address && (
          <View style={styles.tag}>
            <Text numberOfLines={1} style={[styles.tagText, { color: theme }]}>
              {t('not_created_yet')}
            </Text>
          </View>
        )}
      </View>
      {wallet.address ? (
        <Text numberOfLines={1} style={styles.address}>
          {formatAddress(wallet)}
        </Text>
      ) : null}
      {isModal && isCurrent && <Image source={icon.badgeSelected} style={styles.selected} />}
      {!isModal && wallet.address ? <Image source={icon.detail} style={styles.detail} /> : null}
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  card: {
    height: 72,
    justifyContent: 'center',
    marginBottom: 10,
    paddingHorizontal: 15,
    borderRadius: 8,
    overflow: 'hidden',
  },
  badge: { position: 'absolute', right: 0, top: 0, width: 52, height: 52 },
  line: { flexDirection: 'row', alignItems: 'center' },
  name: { flexShrink: 1, fontSize: 16, lineHeight: 22, fontWeight: '500', color: color.white },
  tag: {
    marginLeft: 8,
    paddingHorizontal: 6,
    borderRadius: 8,
    backgroundColor: 'rgba(255, 255, 255, 0.5)',
  },
  tagText: { fontSize: 11, lineHeight: 16 },
  address: { marginTop: 4, fontSize: 12, lineHeight: 17, color: color.white, opacity: 0.7 },
  detail: { position: 'absolute', right: 12, top: 8, width: 22, height: 22 },
  selected: { position: 'absolute', right: 10, top: 10, width: 18, height: 18 },
});
