import { Pressable, Text, View } from 'react-native';
import { CacheImage } from '@/features/Common/CacheImage';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { Image } from '@/ui';
import { GestureLayout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { NftContract, NftItem, NftMarketplace } from '../NftService';

interface Params {
  nft: NftItem;
  marketplaces?: NftMarketplace[];
  contract: NftContract;
  from?: string;
}

const Unavailable = () => (
  <View style={styles.unavailable}>
    <Image source={icon.nftTradeModalUnavailable} style={styles.picture} />
    <Text style={styles.unavailableTitle}>{t('nft_trade_modal_unavailable_title')}</Text>
    <Text style={styles.description}>{t('nft_trade_modal_unavailable_desc')}</Text>
  </View>
);

function Content({ route }: { route: { params: Params } }) {
  const { nft, marketplaces = [], contract, from } = route.params;

  const open = (market: NftMarketplace) => {
    const url = market.buildNftUrl(nft);
    track('nfttoken_detail_functionbar_convert', {
      actionType: 'click',
      collectionName: contract.name,
      type: nft.contentType,
      url,
      title: market.name,
      from,
    });
    NavigationService.navigate({ screen: 'DappView', passProps: { url, title: market.name } });
  };

  return (
    <GestureLayout title={t('nft_trade_modal_title')} style={styles.sheet}>
      <View style={styles.box}>
        {marketplaces.length === 0 ? <Unavailable /> : null}
        {marketplaces.map((market, index) => (
          <Pressable
            key={market.id}
            testID="marketplace"
            accessibilityRole="button"
            onPress={() => open(market)}
            style={({ pressed }) => [styles.row, index > 0 && styles.line, pressed && styles.pressed]}
          >
            <CacheImage
              source={{ uri: market.logoUrl }}
              defaultSource={icon.nftPlaceholderSmall}
              style={styles.logo}
            />
            <Text numberOfLines={1} style={styles.name}>
              {market.name}
            </Text>
            <Image source={icon.arrowRightGray} style={styles.arrow} />
          </Pressable>
        ))}
      </View>
    </GestureLayout>
  );
}

/** The marketplaces that trade an NFT's collection. */
export const NftTradeModal = withModal(Content);

const styles = StyleSheet.create({
  sheet: { backgroundColor: color.ground },
  box: { margin: 15, borderRadius: 12, overflow: 'hidden', backgroundColor: color.white },
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingHorizontal: 15 },
  pressed: { backgroundColor: color.t10 },
  line: { borderTopWidth: size.pixel, borderTopColor: color.t8 },
  logo: { width: 26, height: 26, borderRadius: 13, borderWidth: size.pixel, borderColor: color.border },
  name: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 15 },
  arrow: { width: 16, height: 16 },
  unavailable: { alignItems: 'center', paddingVertical: 24, paddingHorizontal: 24 },
  picture: { width: 49, height: 49 },
  unavailableTitle: { marginTop: 12, color: color.t2, fontSize: 15, fontWeight: '500', textAlign: 'center' },
  description: { marginTop: 6, color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
});
