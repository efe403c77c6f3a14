/*
 * Shows popular searches as a grid of two columns. An entry comes as a bare keyword or as an
 * object that may have a logo; both are brought to the object form before they are drawn. A tap
 * hands the entry to the owner's handler and is then tracked by its keyword.
 */
import { memo } from 'react';
import { Text, View } from 'react-native';
import { CacheImage } from '@/features/Common/CacheImage';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { HotSearch } from '@/store/localData/dappStates';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * The object form alone, so that the item and the handler needn't tell the two forms apart.
 */
type Entry = Exclude<HotSearch, string>;

interface ItemProps {
  dapp: Entry;
  index: number;
  onPressItem: (dapp: Entry) => void;
}

const DappHotSearchItem = ({ dapp, index, onPressItem }: ItemProps) => (
  <PlatformTouchable
    testID={`hotSearch-${index}`}
    underlayColor={color.t9}
    onPress={() => onPressItem(dapp)}
    style={styles.item}
  >
    <View style={styles.frame}>
      {dapp.logo ? (
        <CacheImage source={{ uri: dapp.logo }} defaultSource={icon.keywordSearch} style={styles.logo} />
      ) : (
        <Image source={icon.keywordSearch} style={size.iconMini} />
      )}
    </View>
    <Text numberOfLines={1} style={styles.keyword}>
      {dapp.keyword}
    </Text>
  </PlatformTouchable>
);

interface Props {
  items: HotSearch[];
  handleClick: (item: Entry) => void;
}

/** What others search for. */
export const DappHotSearches = memo(function DappHotSearches({ items, handleClick }: Props) {
  // Without entries the heading goes as well, rather than standing above an empty grid.
  if (items.length === 0) return null;
  // The handler runs first; if it throws, the tap isn't tracked.
  const press = (dapp: Entry) => {
    handleClick(dapp);
    track('browser_dapp_search$hot', { keyword: dapp.keyword });
  };
  return (
    <View>
      <Text style={styles.title}>{t('hot_search')}</Text>
      <View style={styles.grid}>
        {items.map((item, index) => {
          // The text 'swap' becomes `{ keyword: 'swap' }`, which has no logo and so gets the
          // search icon. The keyword is also the key, so it has to be unique among the items.
          const dapp = typeof item === 'string' ? { keyword: item } : item;
          return <DappHotSearchItem key={dapp.keyword} dapp={dapp} index={index} onPressItem={press} />;
        })}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  title: { height: 42, paddingHorizontal: 15, color: color.t4, fontSize: 13, lineHeight: 42 },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  item: { width: '50%', height: 48, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  frame: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 8,
    backgroundColor: color.t9,
  },
  logo: { width: 32, height: 32 },
  keyword: { flex: 1, marginLeft: 10, color: color.t2, fontSize: 14, lineHeight: 20 },
});
