/*
 * Lists the past keywords, each with a cross that removes it, under a header whose bin clears them
 * all. A touch on a keyword is handed to the caller, while removing and clearing go straight to
 * the store actions; the shortened list then has to come back through the props, as no copy is
 * kept here. An empty history draws nothing, not even the header.
 */
import { memo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { clearSearchHistory, removeSearchHistory } from '@/store/dapps/dappActions';
import type { SearchEntry } from '@/store/state';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface ItemProps {
  keyword: string;
  onPressItem: () => void;
  onDeleteItem: () => void;
}

/**
 * The keyword and the cross are siblings, so deleting does not start a search. The label includes
 * the keyword to let a screen reader tell the crosses apart. The 16-point box of the cross takes
 * touches up to 10 points beyond each edge, which makes 36.
 */
const DappSearchHistoryItem = ({ keyword, onPressItem, onDeleteItem }: ItemProps) => (
  <View style={styles.row}>
    <PlatformTouchable
      testID="searchedKeyword"
      underlayColor={color.t9}
      onPress={onPressItem}
      style={styles.keyword}
    >
      <Text numberOfLines={1} style={styles.keywordText}>
        {keyword}
      </Text>
    </PlatformTouchable>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t('delete')} ${keyword}`}
      hitSlop={10}
      onPress={onDeleteItem}
      style={styles.remove}
    >
      <Image source={icon.closeGray} style={styles.removeIcon} />
    </Pressable>
  </View>
);

interface Props {
  historys: SearchEntry[];
  handleClick: (keyword: string) => void;
}

/** What the user has searched for; the first touch of the bin only asks. */
export const DappSearchHistory = memo(function DappSearchHistory({ historys, handleClick }: Props) {
  // Has to stay above the early return, since React needs the same hooks in the same order at each
  // render, with or without a history.
  const [isAsking, setIsAsking] = useState(false);
  if (historys.length === 0) return null;

  // With `isAsking` false a touch only turns it on, which brings up the label; the next touch
  // clears the history and turns it off. The reset matters because the component may stay mounted
  // while it draws nothing, and a later history should start with the plain bin. Removing a single
  // row leaves the question open.
  const clear = () => {
    if (isAsking) clearSearchHistory();
    setIsAsking(!isAsking);
  };

  // The keyword serves as the React key and as what removal goes by, so no two entries may share
  // one.
  return (
    <View>
      <View style={styles.header}>
        <Text style={styles.title}>{t('search_history')}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('clear_all_search')}
          testID="clearSearchHistory"
          hitSlop={10}
          onPress={clear}
          style={[styles.clear, isAsking && styles.clearAsking]}
        >
          <Image source={icon.deleteSearchHistory} style={size.iconMini} />
          {isAsking && <Text style={styles.clearText}>{t('clear_all_search')}</Text>}
        </Pressable>
      </View>
      {historys.map(({ keyword }) => (
        <DappSearchHistoryItem
          key={keyword}
          keyword={keyword}
          onPressItem={() => handleClick(keyword)}
          onDeleteItem={() => removeSearchHistory({ keyword })}
        />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  header: {
    height: 42,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 15,
  },
  title: { color: color.t4, fontSize: 13, lineHeight: 18 },
  clear: { height: 26, flexDirection: 'row', alignItems: 'center' },
  clearAsking: { paddingHorizontal: 10, borderRadius: 13, backgroundColor: color.t9 },
  clearText: { marginLeft: 4, color: color.t4, fontSize: 12, lineHeight: 17 },
  row: { height: 48, flexDirection: 'row', alignItems: 'center', paddingRight: 15 },
  keyword: { flex: 1, height: 48, justifyContent: 'center', paddingHorizontal: 15 },
  keywordText: { color: color.t2, fontSize: 15, lineHeight: 22 },
  remove: { width: 16, height: 16, alignItems: 'center', justifyContent: 'center' },
  removeIcon: { width: 14, height: 14 },
});
