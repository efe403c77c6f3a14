/*
 * Wraps a text field and draws its placeholder as a separate label, which sits in the field while
 * it is empty and moves up when it has focus or text. Focus and text events pass through local
 * state first and then reach the caller's handlers. That state decides whether the label is
 * raised, and an animated value carries it between the two places.
 */
import { type ComponentType, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import {
  Animated,
  type BlurEvent,
  Platform,
  type StyleProp,
  type TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { color, StyleSheet } from '@/ui/style';
import { FormInput, type FormInputProps } from './FormInput';

const { ratio } = StyleSheet;

const shift = Platform.OS === 'android' ? 0 : 2;
/**
 * The label's two places; each duration is the time taken to arrive there, so rising takes 200 ms
 * and falling back 125.
 */
const resting = { top: Math.floor((16 + shift) * ratio), fontSize: 15, duration: 125 };
const raised = { top: Math.floor((7 + shift) * ratio), fontSize: 10, duration: 200 };

export interface FormAnimatedHandle {
  blur: () => void;
}

/**
 * The ref offers blur alone, and the focus and end-of-editing callbacks take no event, so these
 * three are declared anew.
 */
interface Props extends Omit<FormInputProps, 'ref' | 'onFocus' | 'onEndEditing'> {
  ref?: Ref<FormAnimatedHandle>;
  /** The field to draw; it gets all other props. */
  cmpName?: ComponentType<FormInputProps>;
  animWrapperStyle?: StyleProp<ViewStyle>;
  isTextArea?: boolean;
  onFocus?: () => void;
  onEndEditing?: () => void;
}

/** Its height and the size of its letters: neither can be left to the native driver. */
function useRaisingLabel(isRaised: boolean) {
  // Created once and kept across renders. It starts where the label belongs, so a field that is
  // filled from the start shows no movement.
  const [place] = useState(() => new Animated.Value(isRaised ? 1 : 0));
  useEffect(() => {
    const { duration } = isRaised ? raised : resting;
    Animated.timing(place, { toValue: isRaised ? 1 : 0, duration, useNativeDriver: false }).start();
  }, [place, isRaised]);
  // Maps the one value from 0 to 1 onto a range, so top and letter size move in step. Halfway, the
  // size is 12.5.
  const between = (from: number, to: number) =>
    place.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return { top: between(resting.top, raised.top), fontSize: between(resting.fontSize, raised.fontSize) };
}

/** A field whose placeholder moves up and stays as its name. */
export function FormAnimated({
  ref,
  cmpName: Field = FormInput,
  placeholder,
  containerStyle,
  inputStyle,
  animWrapperStyle,
  isTextArea = false,
  onFocus,
  onEndEditing,
  onBlur,
  onChangeText,
  ...field
}: Props) {
  const { value, defaultValue = '', multiline } = field;
  const input = useRef<TextInput>(null);
  const [isFocused, setIsFocused] = useState(false);
  // Follows the text of a field whose owner passes no value; otherwise the label could not know
  // that something was typed.
  const [typed, setTyped] = useState(defaultValue);
  useImperativeHandle(ref, () => ({ blur: () => input.current?.blur() }));

  // The owner's value goes before the typed text, and text of nothing but spaces counts as empty.
  // An empty string from the owner still counts as a value.
  const isRaised = isFocused || (value ?? typed).trim() !== '';
  const labelStyle = useRaisingLabel(isRaised);
  // These are spread after the caller's props, so they reach the field, and each calls the
  // caller's own handler after updating the state. Blur reports to onBlur first, then to
  // onEndEditing.
  const handlers: TextInputProps = {
    onFocus: () => {
      setIsFocused(true);
      onFocus?.();
    },
    // A browser tells of no other end of editing.
    onBlur: (event: BlurEvent) => {
      setIsFocused(false);
      onBlur?.(event);
      onEndEditing?.();
    },
    onChangeText: (text) => {
      setTyped(text);
      onChangeText?.(text);
    },
  };

  return (
    <View style={[styles.frame, !isTextArea && !multiline && styles.line, animWrapperStyle]}>
      <Field
        accessibilityLabel={placeholder}
        {...field}
        {...handlers}
        ref={input}
        placeholder=" "
        containerStyle={[containerStyle, plain]}
        inputStyle={[inputStyle, { fontSize: 15 * ratio }]}
      />
      <Animated.Text aria-hidden numberOfLines={1} style={[styles.label, labelStyle]}>
        {placeholder}
      </Animated.Text>
    </View>
  );
}

/**
 * Comes after containerStyle and so wins over it: the frame already draws the border and sets the
 * height.
 */
const plain = { borderBottomWidth: 0, height: 'auto' } as const;

const styles = StyleSheet.create({
  frame: {
    marginBottom: 13,
    paddingTop: 12 * ratio,
    paddingLeft: 17,
    paddingRight: 10,
    borderWidth: 0.5,
    borderColor: color.line,
    borderRadius: 6,
    backgroundColor: color.paleGrey,
  },
  line: { height: 52 },
  label: { position: 'absolute', left: 17, right: 17, color: color.t13, pointerEvents: 'none' },
});
