import { Pressable, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { DeletableRow } from '@/features/Common/DeletableRow';
import { DappLogo } from '@/features/Dapp/catalogue/DappItem';
import { openDapp } from '@/features/Dapp/catalogue/openDapp';
import { t } from '@/i18n/translate';
import type { KnownDapp } from '@/store/dapps/dappSelectors';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import type { ListEditing } from './useListEditing';

interface Props extends ListEditing {
  dapp: KnownDapp;
  /** Whether the row can be dragged to another place. */
  sortable?: boolean;
  handleRemoveDapp: (id: KnownDapp['id']) => void;
  loggerType?: string;
}

const getDescription = (dapp: KnownDapp) => ('host' in dapp ? dapp.host : 'desc' in dapp && dapp.desc);

const DragHandle = ({ isShown }: { isShown: boolean }) => (
  <Sortable.Handle mode={isShown ? 'draggable' : 'non-draggable'}>
    <View aria-hidden style={[styles.handle, !isShown && styles.hidden]}>
      <Image testID="dragDapp" source={icon.dragBars} />
    </View>
  </Sortable.Handle>
);

/** A DApp that opens with a tap; while its list is edited, it can be removed and moved. */
export function EditableDappRow({
  dapp,
  editing,
  sortable = false,
  confirmingDeleteId,
  setDeleteId,
  resetDelete,
  handleRemoveDapp,
  loggerType,
}: Props) {
  const { id, name, logo } = dapp;
  const isConfirming = confirmingDeleteId === id;

  const press = () => {
    if (isConfirming) resetDelete();
    else if (!editing) openDapp(dapp, loggerType);
  };

  return (
    <DeletableRow
      testID="editableDapp"
      isConfirming={isConfirming}
      onDelete={() => handleRemoveDapp(id)}
      style={styles.row}
    >
      <Animated.View
        aria-hidden={!editing}
        style={[styles.removeBox, widen, { width: editing ? REMOVE_WIDTH : 0 }]}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t('delete')} ${name}`}
          testID="deleteRecentDapp"
          disabled={!editing}
          onPress={() => (isConfirming ? resetDelete() : setDeleteId(id))}
          style={styles.remove}
        >
          <Image source={icon.remove} />
        </Pressable>
      </Animated.View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={name ?? undefined}
        testID="dapp"
        onPress={press}
        style={({ pressed }) => [styles.dapp, pressed && !editing && styles.pressed]}
      >
        <DappLogo logo={logo} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text numberOfLines={2} style={styles.desc}>
            {getDescription(dapp) || name}
          </Text>
        </View>
      </Pressable>
      {sortable && editing && <DragHandle isShown={confirmingDeleteId === undefined} />}
    </DeletableRow>
  );
}

const REMOVE_WIDTH = 46;
const widen = { transitionProperty: 'width', transitionDuration: 300 } as const;

const styles = StyleSheet.create({
  row: { height: 85 },
  removeBox: { overflow: 'hidden' },
  remove: { width: 46, height: 84, alignItems: 'flex-end', justifyContent: 'center' },
  dapp: { flex: 1, height: 84, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, marginLeft: 12 },
  name: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  desc: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 16 },
  handle: { width: 54, height: 84, alignItems: 'center', justifyContent: 'center' },
  hidden: { opacity: 0 },
});
