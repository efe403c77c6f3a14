import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/translate';
import { getFragmentsHost } from '@/services/http/hosts';
import { Image, Modal, RemoteFragments } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { NftItem } from '../NftService';

interface Props {
  isShow: boolean;
  nft: NftItem;
  onClose: () => void;
}

/** The NFT's content over the whole screen. */
export function NFTFullView({ isShow, nft, onClose }: Props) {
  const { top } = useSafeAreaInsets();
  return (
    <Modal
      isVisible={isShow}
      position="bottom"
      backdropPressToClose={false}
      onModalHide={onClose}
      testID="nftFullView"
      style={styles.fill}
    >
      <View style={[styles.page, { paddingTop: top }]}>
        <Pressable
          testID="closeFullView"
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          hitSlop={10}
          onPress={onClose}
          style={styles.close}
        >
          <Image source={icon.close} style={size.icon} />
        </Pressable>
        <RemoteFragments uri={`${getFragmentsHost()}/nft-fullview/`} data={{ nft }} />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: { flex: 1, backgroundColor: color.white },
  close: { alignSelf: 'flex-start', padding: 15 },
});
