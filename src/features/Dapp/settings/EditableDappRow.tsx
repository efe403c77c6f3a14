import { Pressable, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { DappLogo } from '@/features/Dapp/catalogue/DappItem';
import { openDapp } from '@/features/Dapp/catalogue/openDapp';
import { t } from '@/i18n/translate';
import type { KnownDapp } from '@/store/dapps/dappSelectors';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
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
    <View testID="editableDapp" style={styles.frame}>
      <Animated.View
        style={[styles.row, slide, { transform: [{ translateX: isConfirming ? -DELETE_WIDTH : 0 }] }]}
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
      </Animated.View>
      <Animated.View
        aria-hidden={!isConfirming}
        style={[styles.deleteBox, slide, { transform: [{ translateX: isConfirming ? 0 : DELETE_WIDTH }] }]}
      >
        <Pressable
          accessibilityRole="button"
          testID="confirmDelete"
          disabled={!isConfirming}
          onPress={() => handleRemoveDapp(id)}
          style={styles.delete}
        >
          <Text numberOfLines={1} style={styles.deleteText}>
            {t('delete')}
          </Text>
        </Pressable>
      </Animated.View>
    </View>
  );
}

const DELETE_WIDTH = 90;
const REMOVE_WIDTH = 46;
const slide = { transitionProperty: 'transform', transitionDuration: 300 } as const;
const widen = { transitionProperty: 'width', transitionDuration: 300 } as const;

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', backgroundColor: color.white },
  row: {
    height: 85,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  removeBox: { overflow: 'hidden' },
  remove: { width: 46, height: 84, alignItems: 'flex-end', justifyContent: 'center' },
  dapp: { flex: 1, height: 84, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, marginLeft: 12 },
  name: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  desc: { marginTop: 2, color: color.t5, fontSize: 12, lineHeight: 16 },
  handle: { width: 54, height: 84, alignItems: 'center', justifyContent: 'center' },
  hidden: { opacity: 0 },
  deleteBox: { position: 'absolute', top: 0, right: 0, bottom: 0, width: DELETE_WIDTH },
  delete: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgb(253, 89, 57)' },
  deleteText: { color: color.white, fontSize: 15 },
});
