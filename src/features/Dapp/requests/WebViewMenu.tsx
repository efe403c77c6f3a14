import { Pressable, Text, View } from 'react-native';
import { dispatchTask, type TaskName } from '@/base/globalTasks';
import { SheetClose } from '@/features/sheets/shared/SheetHeader';
import { perOpening, useSheetExit } from '@/features/sheets/shared/sheetExit';
import { type TextKey, t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { Overlay } from '@/ui/modal/Backdrops';
import { withModal } from '@/ui/modal/withModal';
import { color, icon, StyleSheet } from '@/ui/style';

export interface WebViewMenuParams {
  isStarred: boolean;
  /** The page is one of the catalogue, or a block explorer's. */
  isOfficial: boolean;
  overrideModalHeight?: number;
}

interface Props {
  route?: { params?: WebViewMenuParams };
}

interface Item {
  picture: ImageSource;
  text: TextKey;
  task: TaskName;
}

const pageItems: Item[] = [
  { picture: icon.dappShare, text: 'share', task: 'webviewOnShare' },
  { picture: icon.dappCopy, text: 'copy_link', task: 'webviewOnCopy' },
  { picture: icon.refresh, text: 'reload', task: 'webviewOnRefresh' },
];

const makeDappItems = (isStarred: boolean): Item[] => [
  { picture: icon.switchAddress, text: 'switch_wallet', task: 'webviewSwitchWallet' },
  isStarred
    ? { picture: icon.dappStarred, text: 'unstar_dapp', task: 'webviewOnStar' }
    : { picture: icon.dappStar, text: 'star_dapp', task: 'webviewOnStar' },
];

const MenuItem = ({ picture, text, onPress }: Item & { onPress: () => void }) => (
  <Pressable accessibilityRole="button" onPress={onPress} style={styles.item}>
    {({ pressed }) => (
      <>
        <View style={[styles.tile, pressed && styles.pressedTile]}>
          <Image source={picture} style={[styles.icon, pressed && styles.pressedIcon]} />
        </View>
        <Text numberOfLines={2} style={[styles.text, pressed && { color: color.t4 }]}>
          {t(text)}
        </Text>
      </>
    )}
  </Pressable>
);

function Content({ route }: Props) {
  const { isStarred = false, isOfficial = false } = route?.params ?? {};
  const exit = useSheetExit(() => {});
  const rows = isOfficial ? [pageItems, makeDappItems(isStarred)] : [pageItems];
  return (
    <View style={styles.sheet}>
      <View style={styles.header}>
        <Text accessibilityRole="header" style={styles.title}>
          {t('webview_menu_title')}
        </Text>
        <SheetClose onPress={() => exit.leave()} />
      </View>
      {rows.map((items) => (
        <View key={items[0]?.task} style={styles.row}>
          {items.map((item) => (
            <MenuItem key={item.text} {...item} onPress={() => exit.leave(() => dispatchTask(item.task))} />
          ))}
        </View>
      ))}
    </View>
  );
}

/** What the user can do with the page that is open in the browser. */
export const WebViewMenu = withModal(perOpening(Content), { height: 230, overlay: <Overlay.Secondary /> });

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.ground },
  header: {
    height: 49,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 15,
  },
  title: { fontSize: 13, color: color.t4 },
  row: { flexDirection: 'row', height: 88, paddingHorizontal: 9 },
  item: { width: 76, alignItems: 'center' },
  tile: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: color.white,
  },
  pressedTile: { backgroundColor: color.t7 },
  icon: { width: 24, height: 24 },
  pressedIcon: { opacity: 0.7, transform: [{ scale: 0.85 }] },
  text: { marginTop: 6, fontSize: 11, lineHeight: 14, textAlign: 'center', color: color.t4 },
});
