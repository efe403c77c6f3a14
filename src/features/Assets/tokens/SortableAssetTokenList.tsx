/*
 * Draws the home page's tokens as a draggable list and stores each new order for the account,
 * which is the current wallet's address on the current network. A move and a removal both start
 * from the ids of the rendered data and write the whole sequence, not a difference. The id of the
 * row that awaits a second tap for deletion is held by the parent; this list clears it when a drag
 * starts or a row has gone.
 */
import { genAccountId } from '@/base/caip2';
import { DragList } from '@/features/Common/DragList';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { SortType } from '@/store/tokens/sorting';
import { updateTokenSequence } from '@/store/tokens/tokenRecords';
import { updateWallet } from '@/store/wallets/walletActions';
import { AssetTokenManageRow } from './AssetTokenManageRow';

interface Props {
  data: AssetTokenRecord[];
  confirmingDeleteId: string;
  confirmDelete: (id: string) => void;
}

/** Stores the order after a token has been moved. Nothing gets above the first one, the chain's own coin. */
function moveToken(
  ids: string[],
  { from, to }: { from: number; to: number },
  wallet: WalletRecord,
  { caip2 }: NetworkRecord,
): void {
  const moved = ids[from];
  // Index 0 is refused as a target, and so are a drop in the same place and a from outside the
  // list.
  if (!to || to === from || !moved) return;
  const order = ids.filter((id) => id !== moved);
  // The target counts in the list without the moved id: with a, b, c, d, from 1 to 3 leaves a, c,
  // d and then gives a, c, d, b.
  order.splice(to, 0, moved);
  dispatch(updateTokenSequence(genAccountId(caip2, wallet.address), order));
  // A wallet that was sorted by another type goes over to MANUAL with its first move.
  dispatch(updateWallet({ id: wallet.id, tokenSortType: SortType.MANUAL }));
}

const getKey = ({ id }: AssetTokenRecord) => id;

/** The tokens of the home page, which the user drags into order and takes away. */
export function SortableAssetTokenList({ data, confirmingDeleteId, confirmDelete }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  if (!wallet) return null;
  const ids = data.map(getKey);

  const forget = (removed: string) => {
    confirmDelete('');
    // Unlike a move, this leaves the wallet's sort type as it is.
    const order = ids.filter((id) => id !== removed);
    dispatch(updateTokenSequence(genAccountId(network.caip2, wallet.address), order));
  };
  return (
    <DragList
      testID="sortableTokens"
      data={data}
      getKey={getKey}
      renderItem={(item, Handle) => (
        <AssetTokenManageRow
          item={item}
          Handle={Handle}
          confirmingDeleteId={confirmingDeleteId}
          confirmDelete={confirmDelete}
          removeCallback={forget}
        />
      )}
      onDragStart={() => confirmDelete('')}
      onMove={(move) => moveToken(ids, move, wallet, network)}
    />
  );
}
