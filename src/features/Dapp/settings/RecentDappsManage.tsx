import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { selectRecentDapps } from '@/store/dapps/dappSelectors';
import { removeRecentDApp } from '@/store/dapps/dappTables';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color } from '@/ui/style';
import { EditableDappRow } from './EditableDappRow';
import { useListEditing } from './useListEditing';

function RecentDappsManageScreen(props: ScreenProps) {
  const dapps = useSelector(selectRecentDapps);
  const editing = useListEditing(props);
  const paddingBottom = useBottomInset();

  const remove = (id: string | number) => {
    editing.resetDelete();
    removeRecentDApp(id);
  };
  return (
    <ScrollView style={page} contentContainerStyle={{ paddingBottom }}>
      {dapps.map((dapp) => (
        <EditableDappRow key={dapp.id} dapp={dapp} {...editing} handleRemoveDapp={remove} />
      ))}
    </ScrollView>
  );
}

RecentDappsManageScreen.navigationOptions = () => ({ title: t('recent_used') });

/** The DApps that were opened last. */
export const RecentDappsManage = withScreenComponent(RecentDappsManageScreen);

const page = { flex: 1, backgroundColor: color.white };
