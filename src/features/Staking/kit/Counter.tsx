/*
 * Lets the user set a whole number by typing or with a plus and a minus button. Both ways end in
 * one function, which clamps the number, shows it and reports it to the parent. The text of the
 * field is the only state, and the number is worked out from it on each render.
 */
import { useRef, useState } from 'react';
import { Pressable, Text, type TextInput, View } from 'react-native';
import { TextField } from '@/ui/form/TextField';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * The first member is 0 and therefore falsy, so compare a code with the enum instead of testing it
 * for truth.
 */
export enum CounterErrorCode {
  OUT_OF_MAX_LIMIT,
  OUT_OF_MIN_LIMIT,
}

export interface CounterError {
  message: string;
  code: CounterErrorCode;
}

interface Props {
  min: number;
  max: number;
  onChange: (value: number) => void;
  unit?: string;
  /**
   * Also the fallback for an empty or unreadable entry. As the starting text it is shown as given,
   * and onChange is not called for it.
   */
  defaultValue?: number;
  onError?: (error: CounterError) => void;
  accessibilityLabel?: string;
}

const errors = {
  tooMany: { message: 'Out of max limit', code: CounterErrorCode.OUT_OF_MAX_LIMIT },
  tooFew: { message: 'Out of min limit', code: CounterErrorCode.OUT_OF_MIN_LIMIT },
};

/** A whole number within limits, typed or changed by its buttons. */
export function Counter({ min, max, onChange, unit, defaultValue = 0, onError, accessibilityLabel }: Props) {
  // Held as text so that the field can be empty while the user retypes; a number could not express
  // that.
  const [text, setText] = useState(String(defaultValue));
  const field = useRef<TextInput>(null);
  // An empty field counts as 0 here, so plus then asks for 1.
  const value = Number(text);

  // An excess is reported and then corrected, not refused. With min 1 and max 10, a wanted 12
  // gives the max error, the text becomes 10 and onChange receives 10.
  const choose = (wanted: number) => {
    const error = (wanted < min && errors.tooFew) || (wanted > max && errors.tooMany);
    if (error) onError?.(error);
    const chosen = Math.min(max, Math.max(min, wanted));
    setText(String(chosen));
    onChange(chosen);
  };

  // Clearing the field does not call onChange, so the parent keeps the last number until something
  // is typed or the field loses focus. "2,7" is read as 2.7 and cut to 2; "abc" gives NaN and
  // falls back to the default.
  const edit = (typed: string) => {
    if (typed.trim() === '') return setText('');
    const number = Math.trunc(Number(typed.replace(',', '.')));
    choose(Number.isNaN(number) ? defaultValue : number);
  };

  // The step is added to the number on show and goes through the same clamping as typed input. At
  // a limit the button is disabled and gets its grey icon.
  const renderButton = (step: 1 | -1, isOff: boolean) => {
    const [normal, off] =
      step > 0 ? [icon.circlePlus, icon.circlePlusGray] : [icon.circleMinus, icon.circleMinusGray];
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={step > 0 ? '+1' : '-1'}
        testID={step > 0 ? 'counterPlus' : 'counterMinus'}
        aria-disabled={isOff}
        disabled={isOff}
        hitSlop={10}
        onPress={() => choose(value + step)}
        style={styles.button}
      >
        <Image source={isOff ? off : normal} style={styles.icon} />
      </Pressable>
    );
  };

  // maxLength allows one character more than max has, so 4 for a max of 100, and too large an
  // entry can still be typed and reported. The width follows the text: two characters give 2 * 21
  // + 8 = 50 before scaling, and an empty field is sized as for one.
  return (
    <View style={styles.row}>
      <Pressable accessible={false} tabIndex={-1} onPress={() => field.current?.focus()} style={styles.field}>
        <TextField
          ref={field}
          testID="counter"
          accessibilityLabel={accessibilityLabel}
          keyboardType="numeric"
          maxLength={String(max).length + 1}
          value={text}
          onChangeText={edit}
          onBlur={() => text === '' && choose(defaultValue)}
          selectionColor={color.stakingETH2}
          style={[styles.input, { width: (Math.max(text.length, 1) * 21 + 8) * StyleSheet.ratio }]}
        />
        {unit ? <Text style={styles.unit}>{unit}</Text> : null}
      </Pressable>
      {renderButton(-1, value <= min)}
      {renderButton(1, value >= max)}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  field: { flex: 1, flexDirection: 'row', alignItems: 'baseline' },
  input: {
    padding: 0,
    color: color.t2,
    fontSize: 35,
    fontWeight: '500',
  },
  unit: { flexShrink: 1, marginLeft: 4, color: color.t13, fontSize: 15, lineHeight: 21 },
  button: { marginLeft: 18 },
  icon: { width: 24, height: 24 },
});
