import Animated, { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { type KnownDapp, selectStarDapps } from '@/store/dapps/dappSelectors';
import { removeStarDApp, sortStarDapps } from '@/store/dapps/dappTables';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color } from '@/ui/style';
import { EditableDappRow } from './EditableDappRow';
import { useListEditing } from './useListEditing';

const getKey = ({ id }: KnownDapp) => String(id);

function StarDappsManageScreen(props: ScreenProps) {
  const dapps = useSelector(selectStarDapps);
  const editing = useListEditing(props);
  const paddingBottom = useBottomInset();
  const scroller = useAnimatedRef<Animated.ScrollView>();

  const remove = (id: string | number) => {
    editing.resetDelete();
    removeStarDApp(id);
  };
  return (
    <Animated.ScrollView ref={scroller} style={page} contentContainerStyle={{ paddingBottom }}>
      <Sortable.Grid
        columns={1}
        data={dapps}
        keyExtractor={getKey}
        renderItem={({ item }) => (
          <EditableDappRow dapp={item} sortable {...editing} handleRemoveDapp={remove} />
        )}
        customHandle
        dragActivationDelay={0}
        activeItemScale={1.02}
        inactiveItemOpacity={1}
        overDrag="none"
        scrollableRef={scroller}
        onDragStart={editing.resetDelete}
        onDragEnd={({ fromIndex, toIndex, data }) => {
          if (fromIndex !== toIndex) sortStarDapps(data);
        }}
      />
    </Animated.ScrollView>
  );
}

StarDappsManageScreen.navigationOptions = () => ({ title: t('my_favs') });

/** The user's favourites, in the order that the user gives them. */
export const StarDappsManage = withScreenComponent(StarDappsManageScreen);

const page = { flex: 1, backgroundColor: color.white };
