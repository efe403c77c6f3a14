/*
 * Draws a row of cells for a code while one nearly transparent TextInput, laid over the row, does
 * the typing. Text goes from the field through change into state, and from there into the cells
 * and back into the field. The field's selection is held at the end, so typing goes on from there,
 * and a touch on an earlier cell cuts the text back first. Cells show capitals, but the text keeps
 * the case in which it was typed.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type KeyboardTypeOptions,
  type LayoutRectangle,
  type StyleProp,
  Text,
  TextInput,
  View,
  type ViewStyle,
} from 'react-native';
import { color, StyleSheet } from '@/ui/style';

export interface BindingCodeHandle {
  /**
   * Sets the state directly and not through change: nothing is cut to codeLength, and onFulfill
   * isn't called even for a full code.
   */
  setText: (text: string) => void;
  focus: () => void;
  blur: () => void;
}

interface Props {
  ref?: Ref<BindingCodeHandle>;
  codeLength?: number;
  size?: number;
  space?: number;
  keyboardType?: KeyboardTypeOptions;
  autoFocus?: boolean;
  /** Shown in place of what is typed. */
  maskSymbol?: string;
  accessibilityLabel?: string;
  cellStyle?: StyleProp<ViewStyle>;
  activeCellStyle?: StyleProp<ViewStyle>;
  firstCellStyle?: StyleProp<ViewStyle>;
  lastCellStyle?: StyleProp<ViewStyle>;
  onFulfill: (code: string) => void;
}

/** A cell for each character of a code, under one field that takes the typing. */
export function BindingCodeInput({
  ref,
  codeLength = 8,
  size = 40,
  space = 4,
  keyboardType = 'number-pad',
  autoFocus = false,
  maskSymbol = '',
  accessibilityLabel,
  cellStyle,
  activeCellStyle,
  firstCellStyle,
  lastCellStyle,
  onFulfill,
}: Props) {
  const [text, setText] = useState('');
  const [hasFocus, setHasFocus] = useState(false);
  const field = useRef<TextInput>(null);
  // Measured places by cell index. A ref is enough, since only cutAt reads them and nothing is
  // drawn from them.
  const cells = useRef<LayoutRectangle[]>([]);

  useImperativeHandle(ref, () => ({
    setText,
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
  }));

  const change = (typed: string) => {
    const code = typed.slice(0, codeLength);
    setText(code);
    // A change event that repeats the full code already held must not fulfil it twice. A code that
    // is shortened and completed again does count.
    if (code.length < codeLength || code === text) return;
    field.current?.blur();
    onFulfill(code);
  };

  /** Typing goes on from the cell that was touched. */
  const cutAt = ({ nativeEvent: { locationX } }: GestureResponderEvent) => {
    // The field fills the row, so locationX counts from the same left edge as each cell's x. With
    // the default size and space the third cell spans 88 to 128, and a touch at 100 turns 'ABCD'
    // into 'AB'. A touch in a gap finds no cell, and one beyond the text cuts nothing.
    const index = cells.current.findIndex(({ x, width }) => locationX >= x && locationX < x + width);
    if (index >= 0) setText(text.slice(0, index));
    // The touch stays with the field, which takes the focus.
    return false;
  };

  const renderCell = (index: number) => {
    const isLast = index === codeLength - 1;
    // A full code has no active cell, as text.length is then one past the last index.
    const isActive = hasFocus && index === text.length;
    // Undefined past the end of the text, which leaves the cell blank.
    const character = text[index];
    return (
      <View
        key={index}
        onLayout={({ nativeEvent }) => {
          cells.current[index] = nativeEvent.layout;
        }}
        style={[
          styles.cell,
          { width: size, height: size, marginRight: isLast ? 0 : space },
          space === 0 && !isLast && styles.joined,
          cellStyle,
          index === 0 && firstCellStyle,
          isLast && lastCellStyle,
          isActive && activeCellStyle,
        ]}
      >
        {isActive ? (
          <View style={styles.cursor} />
        ) : (
          <Text style={styles.character}>{character && (maskSymbol || character.toUpperCase())}</Text>
        )}
      </View>
    );
  };

  return (
    <View style={styles.row} onStartShouldSetResponderCapture={cutAt}>
      {Array.from({ length: codeLength }, (_, index) => renderCell(index))}
      <TextInput
        ref={field}
        testID="bindingCode"
        accessibilityLabel={accessibilityLabel}
        autoFocus={autoFocus}
        autoCapitalize="characters"
        autoComplete="off"
        autoCorrect={false}
        spellCheck={false}
        caretHidden
        keyboardType={keyboardType}
        maxLength={codeLength}
        value={text}
        selection={{ start: text.length, end: text.length }}
        onChangeText={change}
        onFocus={() => setHasFocus(true)}
        onBlur={() => setHasFocus(false)}
        style={styles.field}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'center' },
  cell: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: color.t7,
    backgroundColor: color.white,
  },
  joined: { borderRightWidth: 0 },
  character: { color: color.t2, fontSize: 22, fontWeight: '500' },
  cursor: { width: 2, height: 24, borderRadius: 1, backgroundColor: color.main },
  field: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    opacity: 0.015,
    color: 'transparent',
    fontSize: 16,
  },
});
