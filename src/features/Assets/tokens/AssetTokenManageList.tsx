/*
 * Lists tokens as manage rows and can end with a switch for risky tokens. The parent owns the
 * data: flipping the switch calls it back, waits for it to finish and then scrolls to the end.
 */
import { useRef } from 'react';
import { FlatList } from 'react-native';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { AssetTokenManageRow } from './AssetTokenManageRow';
import { RiskTokenSwitch } from './RiskTokenSwitch';
import { ListCategory, ListMode, type TokenItem } from './tokenItems';

interface Props {
  data: TokenItem[];
  mode: ListMode;
  /**
   * The switch appears for allAssetTokens alone, and then just if showAllTokenSwitch is set as
   * well.
   */
  category?: ListCategory;
  /** Whether risky tokens may be switched on here. */
  showAllTokenSwitch?: boolean;
  /** At first. */
  tokenSwitchValue?: boolean;
  /** Resolves when the list is there. */
  onSwitch?: (value: boolean) => Promise<void>;
}

const SCROLL_DELAY = 100;

/** Tokens to be added to the home page. */
export function AssetTokenManageList({
  data,
  mode,
  category,
  showAllTokenSwitch = false,
  tokenSwitchValue = false,
  onSwitch,
}: Props) {
  const list = useRef<FlatList<TokenItem>>(null);
  const bottomInset = useBottomInset();
  // Recommended and searched tokens are shown without a balance line.
  const isHideValue = mode === ListMode.recommend || mode === ListMode.search;

  const switchTokens = async (value: boolean) => {
    await onSwitch?.(value);
    // The switch is the list's footer, so a longer list pushes it down, and scrolling to the end
    // brings it back into view. The delay gives the new rows time to be laid out; the list may be
    // gone by then, hence the optional call.
    setTimeout(() => list.current?.scrollToEnd(), SCROLL_DELAY);
  };
  return (
    <FlatList
      ref={list}
      testID="manageList"
      data={data}
      keyExtractor={({ address }) => address}
      renderItem={({ item }) => <AssetTokenManageRow item={item} mode={mode} isHideValue={isHideValue} />}
      initialNumToRender={10}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      ListFooterComponent={
        category === ListCategory.allAssetTokens && showAllTokenSwitch ? (
          <RiskTokenSwitch initialValue={tokenSwitchValue} onSwitch={(value) => void switchTokens(value)} />
        ) : null
      }
      contentContainerStyle={{ paddingBottom: bottomInset }}
    />
  );
}
