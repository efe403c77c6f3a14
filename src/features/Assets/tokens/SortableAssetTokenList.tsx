import Animated, { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { genAccountId } from '@/base/caip2';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { SortType } from '@/store/tokens/sorting';
import { updateTokenSequence } from '@/store/tokens/tokenRecords';
import { updateWallet } from '@/store/wallets/walletActions';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { AssetTokenManageRow } from './AssetTokenManageRow';
import type { TokenItem } from './tokenItems';

interface Props {
  data: AssetTokenRecord[];
  confirmingDeleteId: string;
  confirmDelete: (id: string) => void;
}

/** Stores the order after a token has been moved. Nothing gets above the first one, the chain's own coin. */
export function moveToken(
  ids: string[],
  { from, to }: { from: number; to: number },
  wallet: WalletRecord,
  { caip2 }: NetworkRecord,
): void {
  const moved = ids[from];
  if (!to || to === from || !moved) return;
  const order = ids.filter((id) => id !== moved);
  order.splice(to, 0, moved);
  dispatch(updateTokenSequence(genAccountId(caip2, wallet.address), order));
  dispatch(updateWallet({ id: wallet.id, tokenSortType: SortType.MANUAL }));
}

const getKey = ({ id }: AssetTokenRecord) => id;

/** The tokens of the home page, which the user drags into order and takes away. */
export function SortableAssetTokenList({ data, confirmingDeleteId, confirmDelete }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const scroller = useAnimatedRef<Animated.ScrollView>();
  const bottomInset = useBottomInset();
  if (!wallet) return null;
  const ids = data.map(getKey);

  const forget = (removed: string) => {
    confirmDelete('');
    const order = ids.filter((id) => id !== removed);
    dispatch(updateTokenSequence(genAccountId(network.caip2, wallet.address), order));
  };
  return (
    <Animated.ScrollView
      ref={scroller}
      testID="sortableTokens"
      contentContainerStyle={{ paddingBottom: bottomInset }}
    >
      <Sortable.Grid
        columns={1}
        data={data}
        keyExtractor={getKey}
        renderItem={({ item }) => (
          <AssetTokenManageRow
            item={item as TokenItem}
            sortable
            confirmingDeleteId={confirmingDeleteId}
            confirmDelete={confirmDelete}
            removeCallback={forget}
          />
        )}
        customHandle
        dragActivationDelay={0}
        activeItemScale={1.02}
        inactiveItemOpacity={1}
        overDrag="none"
        scrollableRef={scroller}
        onDragStart={() => confirmDelete('')}
        onDragEnd={({ fromIndex: from, toIndex: to }) => moveToken(ids, { from, to }, wallet, network)}
      />
    </Animated.ScrollView>
  );
}
