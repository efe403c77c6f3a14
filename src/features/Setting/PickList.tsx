import { FlatList } from 'react-native';
import { Image } from '@/ui';
import { SettingItem, SettingItemBorder } from '@/ui/list/SettingItem';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  options: { id: string; title: string }[];
  picked: string;
  onPick: (id: string) => void;
}

/** Options of which one is marked. */
export const PickList = ({ options, picked, onPick }: Props) => (
  <FlatList
    style={styles.page}
    data={options}
    extraData={picked}
    keyExtractor={({ id }) => id}
    initialNumToRender={10}
    ItemSeparatorComponent={SettingItemBorder}
    renderItem={({ item: { id, title } }) => (
      <SettingItem
        testID={`pick-${id}`}
        title={title}
        isChosen={id === picked}
        hasArrow={false}
        extraAfter={id === picked && <Image testID="picked" source={icon.checkBlue} style={size.icon} />}
        onPress={() => onPick(id)}
      />
    )}
  />
);

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: color.white } });
