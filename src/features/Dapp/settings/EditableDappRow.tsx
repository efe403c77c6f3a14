import { Pressable, Text, View } from 'react-native';
import { DeletableRow } from '@/features/Common/DeletableRow';
import type { DragHandle } from '@/features/Common/DragList';
import { DappLogo } from '@/features/Dapp/catalogue/DappItem';
import { openDapp } from '@/features/Dapp/catalogue/openDapp';
import { t } from '@/i18n/translate';
import type { KnownDapp } from '@/store/dapps/dappSelectors';
import { Image } from '@/ui';
import { MovingView } from '@/ui/MovingView';
import { color, icon, StyleSheet } from '@/ui/style';
import type { ListEditing } from './useListEditing';

interface Props extends ListEditing {
  dapp: KnownDapp;
  /** By which the row is dragged to another place, where it can be. */
  Handle?: DragHandle;
  handleRemoveDapp: (id: KnownDapp['id']) => void;
  loggerType?: string;
}

const getDescription = (dapp: KnownDapp) => ('host' in dapp ? dapp.host : 'desc' in dapp && dapp.desc);

/** A DApp that opens with a tap; while its list is edited, it can be removed and moved. */
export function EditableDappRow({
  dapp,
  editing,
  Handle,
  confirmingDeleteId,
  setDeleteId,
  resetDelete,
  handleRemoveDapp,
  loggerType,
}: Props) {
  const { id, name, logo } = dapp;
  const isConfirming = confirmingDeleteId === id;
  const isDraggable = confirmingDeleteId === undefined;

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
      <MovingView
        aria-hidden={!editing}
        movement={widen}
        style={[styles.removeBox, { width: editing ? REMOVE_WIDTH : 0 }]}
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
      </MovingView>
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
      {Handle && editing && (
        <Handle mode={isDraggable ? 'draggable' : 'non-draggable'}>
          <View aria-hidden style={[styles.handle, !isDraggable && styles.hidden]}>
            <Image testID="dragDapp" source={icon.dragBars} />
          </View>
        </Handle>
      )}
    </DeletableRow>
  );
}

const REMOVE_WIDTH = StyleSheet.getScaledValue('width', 46);
const widen = { transitionProperty: 'width', transitionDuration: '300ms' } as const;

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
