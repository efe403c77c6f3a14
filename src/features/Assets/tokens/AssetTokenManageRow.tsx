/*
 * Draws one token in two kinds of list. With a Handle it belongs to the list the user sorts: a
 * delete button stands at the left, the drag handle at the right, and the parent holds the id of
 * the row awaiting confirmation. Without one it offers an add button, and a tap opens the token's
 * profile. Hiding and showing go to the store from here, while main tokens can be neither removed,
 * added nor dragged.
 */
import { Pressable, Text, View } from 'react-native';
import { formatTokenBalance } from '@/base/format/tokens';
import { AddressText } from '@/features/Assets/home/header/AddressText';
import { CacheImage } from '@/features/Common/CacheImage';
import { DeletableRow } from '@/features/Common/DeletableRow';
import type { DragHandle } from '@/features/Common/DragList';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { RiskTokenLabel } from '@/features/Common/tokens/RiskTokenLabel';
import { t } from '@/i18n/translate';
import { goTokenProfile } from '@/services/support/pages';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import { updateAssetToken } from '@/store/tokens/tokenRecords';
import { Image } from '@/ui';
import { formatTokenLogo } from '@/ui/icon/logos';
import { color, icon, StyleSheet } from '@/ui/style';
import { isMainToken, isShown, ListMode, showOnHome, type TokenItem } from './tokenItems';

interface Props {
  item: TokenItem;
  mode?: ListMode;
  isHideValue?: boolean;
  /** In the list that the user puts in order: by it the row is dragged, and the row can be taken away. */
  Handle?: DragHandle;
  /** The row that asks whether it may go. */
  confirmingDeleteId?: string;
  /**
   * Called with a row's id to ask for confirmation, and with an empty string to call it off.
   */
  confirmDelete?: (id: string) => void;
  removeCallback?: (id: string) => void;
}

/**
 * A missing balance reads as loading, but a balance of 0 is a real value and is formatted. That is
 * why the test names undefined and null instead of relying on falsiness.
 */
const getBalanceText = ({ balance, decimal, chainType }: TokenItem): string =>
  balance === undefined || balance === null
    ? t('loading')
    : `${t('balance')}: ${formatTokenBalance({ balance, decimal, chainType, isPrivacyMode: false })}`;

const IconButton = ({
  label,
  source,
  isDone,
  onPress,
}: {
  label: string;
  source: typeof icon.remove;
  /**
   * Dims the button and disables it, so a token that is already shown can't be added a second
   * time.
   */
  isDone?: boolean;
  onPress: () => void;
}) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    aria-disabled={isDone}
    disabled={isDone}
    hitSlop={6}
    onPress={onPress}
    style={[styles.control, isDone && styles.done]}
  >
    <Image source={source} style={styles.controlIcon} />
  </Pressable>
);

/** A token in the lists that say which ones the home page shows. */
export function AssetTokenManageRow({
  item,
  mode,
  isHideValue = false,
  Handle,
  confirmingDeleteId = '',
  confirmDelete,
  removeCallback,
}: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const { id = '', symbol, address, chainType, riskInfo } = item;
  const isMain = isMainToken(item);
  const sortable = Handle !== undefined;
  // The check for an empty id matters: an item without an id falls back to '', which would equal
  // the default confirmingDeleteId and open the confirmation on a row nobody chose.
  const isConfirming = sortable && confirmingDeleteId !== '' && confirmingDeleteId === id;
  // Stands after the hooks, which must run on each render. Main tokens vanish from search and
  // recommendations even if a caller hasn't filtered them.
  if (!wallet || (isMain && (mode === ListMode.search || mode === ListMode.recommend))) return null;

  // Deletes no record: the token is marked 'CLOSE' in the store, and then the parent is told, so
  // that it can update its own list.
  const hide = () => {
    dispatch(updateAssetToken({ id, visible: 'CLOSE' }));
    removeCallback?.(id);
  };
  const press = () => {
    // While some row awaits confirmation, a tap on whichever row calls it off and does nothing
    // else. With 'a' waiting, tapping 'b' passes '' to the parent. Otherwise a tap opens the
    // profile, except in the sortable list.
    if (confirmingDeleteId) confirmDelete?.('');
    else if (!sortable) goTokenProfile(item, network);
  };

  // A main token keeps an empty box in place of the delete button, and another inside its handle,
  // so its text lines up with the other rows. Its handle is 'fixed-order'; the others turn
  // 'non-draggable' and lose their bars while a confirmation is open, so the order can't change
  // under it.
  return (
    <DeletableRow
      testID="manageRow"
      isConfirming={isConfirming}
      onDelete={sortable && !isMain ? hide : undefined}
    >
      {sortable &&
        (isMain ? (
          <View style={styles.control} />
        ) : (
          <IconButton
            label={`${t('delete')} ${symbol}`}
            source={icon.remove}
            onPress={() => confirmDelete?.(id)}
          />
        ))}
      <PlatformTouchable
        underlayColor={color.t10}
        onPress={press}
        style={[styles.token, sortable && styles.besideControl]}
      >
        <CacheImage
          source={formatTokenLogo(item)}
          defaultSource={icon.tokenPlaceholder}
          style={styles.logo}
        />
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text numberOfLines={1} style={styles.symbol}>
              {symbol}
            </Text>
            {checkTokenRiskFromRiskInfo(riskInfo) && (
              <RiskTokenLabel riskLevel={riskInfo?.riskLevel} style={styles.risk} />
            )}
          </View>
          {!isMain && (
            <View style={styles.address}>
              <AddressText address={address} chainType={chainType} ellipsisLength={20} isMinor />
            </View>
          )}
          {!isHideValue && <Text style={styles.minor}>{getBalanceText(item)}</Text>}
        </View>
      </PlatformTouchable>
      {Handle ? (
        <Handle mode={isMain ? 'fixed-order' : confirmingDeleteId ? 'non-draggable' : 'draggable'}>
          <View style={styles.control} aria-hidden>
            {!isMain && !confirmingDeleteId && (
              <Image testID="dragToken" source={icon.dragBars} style={styles.controlIcon} />
            )}
          </View>
        </Handle>
      ) : (
        !isMain && (
          <IconButton
            label={`${t('add')} ${symbol}`}
            source={isShown(item) ? icon.tokenAdded : icon.tokenAdd}
            isDone={isShown(item)}
            onPress={() => showOnHome(item, wallet, network)}
          />
        )
      )}
    </DeletableRow>
  );
}

/**
 * Each control is 50 wide and the token's left padding falls to 0 beside one, so the logo isn't
 * indented twice.
 */
const styles = StyleSheet.create({
  token: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingVertical: 12, paddingLeft: 15 },
  besideControl: { paddingLeft: 0 },
  control: { width: 50, height: 50, alignItems: 'center', justifyContent: 'center' },
  controlIcon: { width: 22, height: 22 },
  done: { opacity: 0.5 },
  logo: { width: 40, height: 40, borderRadius: 20 },
  texts: { flex: 1, marginLeft: 12 },
  line: { flexDirection: 'row', alignItems: 'center' },
  symbol: { flexShrink: 1, color: color.t2, fontSize: 16, lineHeight: 22 },
  risk: { marginLeft: 6, alignSelf: 'center' },
  address: { marginTop: 1 },
  minor: { marginTop: 1, color: color.t4, fontSize: 12, lineHeight: 17 },
});
