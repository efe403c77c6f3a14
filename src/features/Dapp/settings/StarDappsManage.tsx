import { useSelector } from 'react-redux';
import { DragList } from '@/features/Common/DragList';
import { t } from '@/i18n/translate';
import { type KnownDapp, selectStarDapps } from '@/store/dapps/dappSelectors';
import { removeStarDApp, sortStarDapps } from '@/store/dapps/dappTables';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color } from '@/ui/style';
import { EditableDappRow } from './EditableDappRow';
import { useListEditing } from './useListEditing';

const getKey = ({ id }: KnownDapp) => String(id);

function StarDappsManageScreen(props: ScreenProps) {
  const dapps = useSelector(selectStarDapps);
  const editing = useListEditing(props);

  const remove = (id: string | number) => {
    editing.resetDelete();
    removeStarDApp(id);
  };
  return (
    <DragList
      data={dapps}
      getKey={getKey}
      renderItem={(dapp, Handle) => (
        <EditableDappRow dapp={dapp} Handle={Handle} {...editing} handleRemoveDapp={remove} />
      )}
      onDragStart={editing.resetDelete}
      onMove={({ data }) => sortStarDapps(data)}
      style={page}
    />
  );
}

StarDappsManageScreen.navigationOptions = () => ({ title: t('my_favs') });

/** The user's favourites, in the order that the user gives them. */
export const StarDappsManage = withScreenComponent(StarDappsManageScreen);

const page = { flex: 1, backgroundColor: color.white };
