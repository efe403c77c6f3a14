/*
 * Draws a row whose delete button waits outside its right edge. When the parent sets isConfirming,
 * row and button move left together by the button's width, and the frame clips whatever lies
 * outside. The row holds no state: the parent decides which row is confirming and does the
 * deleting in onDelete.
 */
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { MovingView } from '@/ui/MovingView';
import { color, StyleSheet, size } from '@/ui/style';

interface Props {
  /** The row has moved aside and shows the button that deletes it. */
  isConfirming: boolean;
  /** Rows without it can't be deleted. */
  onDelete?: () => void;
  /**
   * Applied before the transform, so a caller can restyle the row but not stop it from sliding.
   */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}

/** A row that asks once more before it is deleted. */
export const DeletableRow = ({ isConfirming, onDelete, style, testID, children }: Props) => (
  <View testID={testID} style={styles.frame}>
    <MovingView
      movement={slide}
      style={[styles.row, style, { transform: [{ translateX: isConfirming ? -WIDTH : 0 }] }]}
    >
      {children}
    </MovingView>
    {onDelete && (
      <MovingView
        aria-hidden={!isConfirming}
        movement={slide}
        style={[styles.deleteBox, { width: WIDTH, transform: [{ translateX: isConfirming ? 0 : WIDTH }] }]}
      >
        <Pressable
          accessibilityRole="button"
          testID="confirmDelete"
          disabled={!isConfirming}
          onPress={onDelete}
          style={styles.delete}
        >
          <Text numberOfLines={1} style={styles.deleteText}>
            {t('delete')}
          </Text>
        </Pressable>
      </MovingView>
    )}
  </View>
);

/**
 * The row shifts by exactly this width and the button is this wide, so their edges meet once the
 * row is open. It is read only while rendering, which is why it can stand below the component.
 */
const WIDTH = StyleSheet.getScaledValue('width', 90);
/**
 * Shared by row and button; different timings would open a gap between them or make them overlap
 * during the move.
 */
const slide = { transitionProperty: 'transform', transitionDuration: '300ms' } as const;

/**
 * While closed, the button is still mounted beyond the frame's edge, so it is also disabled and
 * hidden from screen readers.
 */
const styles = StyleSheet.create({
  frame: { overflow: 'hidden', backgroundColor: color.white },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  deleteBox: { position: 'absolute', top: 0, right: 0, bottom: 0 },
  delete: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: color.red },
  deleteText: { color: color.white, fontSize: 15 },
});
