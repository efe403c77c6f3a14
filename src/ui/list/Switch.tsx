import { type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { Animated, PanResponder, View, type ViewStyle } from 'react-native';
import { keyHandlers } from '@/ui/elements/keyHandlers';
import { nativeDriver } from '@/ui/nativeDriver';
import { color } from '@/ui/style';
import { RowTitle } from './RowTitle';

interface Props {
  value?: boolean;
  disabled?: boolean;
  /** Called for the user's changes alone, after `onActivate` or `onDeactivate`. */
  onValueChange?: (value: boolean) => void;
  onActivate?: () => void;
  onDeactivate?: () => void;
  testID?: string;
  accessibilityLabel?: string;
  switchAnimationTime?: number;
  switchWidth?: number;
  switchHeight?: number;
  buttonRadius?: number;
  padding?: number;
  borderWidth?: number;
  activeBackgroundColor?: string;
  inactiveBackgroundColor?: string;
  activeButtonColor?: string;
  activeButtonPressedColor?: string;
  inactiveButtonColor?: string;
  inactiveButtonPressedColor?: string;
  buttonShadow?: ViewStyle;
  /** Drawn in the middle of the knob. */
  buttonContent?: ReactNode;
}

/** A knob moved by less was tapped. */
const TAP_REACH = 5;

const SHADOW = {
  shadowColor: color.black,
  shadowOpacity: 0.2,
  shadowRadius: 2,
  shadowOffset: { width: 0, height: 1 },
  elevation: 1,
};

/** An on/off switch whose knob can be tapped or dragged. */
export function Switch(props: Props) {
  const {
    value = false,
    disabled = false,
    testID,
    accessibilityLabel,
    switchAnimationTime = 200,
    switchWidth = 30,
    switchHeight = 8,
    buttonRadius = 10,
    padding = 2,
    borderWidth = 1,
    activeBackgroundColor = color.blueText,
    inactiveBackgroundColor = '#D5DCE0',
    activeButtonColor = color.white,
    activeButtonPressedColor = color.white,
    inactiveButtonColor = color.white,
    inactiveButtonPressedColor = color.white,
    buttonShadow = SHADOW,
    buttonContent,
  } = props;
  const travel = switchWidth - Math.min(switchHeight, 2 * buttonRadius);
  const rowTitle = useContext(RowTitle);

  const [isOn, setIsOn] = useState(value);
  const [isPressed, setIsPressed] = useState(false);
  const position = useRef(new Animated.Value(value ? travel : 0)).current;
  /** What the owner knows, what the switch goes to, and whether it is still on its way. */
  const course = useRef({ known: value, target: value, isMoving: false, isUsers: false }).current;
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const latest = useRef(props);
  latest.current = props;

  const goTo = (next: boolean, isUsers: boolean) => {
    Object.assign(course, { target: next, isMoving: true, isUsers });
    if (!isUsers) course.known = next;
    Animated.timing(position, {
      toValue: next ? travel : 0,
      duration: switchAnimationTime,
      useNativeDriver: nativeDriver,
    }).start();
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      course.isMoving = false;
      setIsOn(next);
      if (next === course.known) return;
      course.known = next;
      const { onActivate, onDeactivate, onValueChange } = latest.current;
      if (next) onActivate?.();
      else onDeactivate?.();
      onValueChange?.(next);
    }, switchAnimationTime);
  };

  const toggle = () => {
    if (!disabled) goTo(!course.target, true);
  };

  // New props come with every drawing of the owner, also those that only repeat the old value: so an owner
  // takes a change back.
  // biome-ignore lint/correctness/useExhaustiveDependencies: an unchanged value counts too
  useEffect(() => {
    const isUsersMove = isPressed || (course.isMoving && course.isUsers);
    if (!isUsersMove && value !== course.target) goTo(value, false);
  }, [props]);

  const hand = useRef({ start: 0, offset: 0, reach: 0, canDrag: false });
  const isOnAt = (offset: number) => (hand.current.start === 0 ? offset > travel / 2 : offset >= travel / 2);

  const touch = useRef({ grant() {}, move(_dx: number) {}, release() {}, cancel() {} });
  touch.current = {
    grant: () => {
      const start = course.target ? travel : 0;
      hand.current = { start, offset: start, reach: 0, canDrag: !course.isMoving };
      setIsPressed(true);
    },
    move: (dx) => {
      if (!hand.current.canDrag) return;
      const { start, reach } = hand.current;
      const offset = Math.min(Math.max(start + dx, 0), travel);
      Object.assign(hand.current, { offset, reach: Math.max(reach, Math.abs(offset - start)) });
      position.setValue(offset);
      setIsOn(isOnAt(offset));
    },
    release: () => {
      if (disabled) return touch.current.cancel();
      setIsPressed(false);
      if (hand.current.reach < TAP_REACH) toggle();
      else goTo(isOnAt(hand.current.offset), true);
    },
    cancel: () => {
      setIsPressed(false);
      if (hand.current.canDrag) goTo(course.target, true);
    },
  };

  const isEnabled = () => !latest.current.disabled;
  const responder = useRef(
    PanResponder.create({
      onStartShouldSetPanResponder: isEnabled,
      onStartShouldSetPanResponderCapture: isEnabled,
      onMoveShouldSetPanResponder: isEnabled,
      onMoveShouldSetPanResponderCapture: isEnabled,
      onPanResponderTerminationRequest: () => true,
      onShouldBlockNativeResponder: () => true,
      onPanResponderGrant: () => touch.current.grant(),
      onPanResponderMove: (_, { dx }) => touch.current.move(dx),
      onPanResponderRelease: () => touch.current.release(),
      onPanResponderTerminate: () => touch.current.cancel(),
    }),
  ).current;

  const extra = 2 * padding - 2;
  const diameter = 2 * buttonRadius;
  const trackColor = isOn ? activeBackgroundColor : inactiveBackgroundColor;
  const knobColors = isOn
    ? [activeButtonColor, activeButtonPressedColor]
    : [inactiveButtonColor, inactiveButtonPressedColor];

  return (
    <View
      accessible
      role="switch"
      aria-checked={isOn}
      aria-disabled={disabled}
      aria-label={accessibilityLabel ?? rowTitle}
      tabIndex={disabled ? -1 : 0}
      accessibilityActions={[{ name: 'activate' }]}
      onAccessibilityAction={toggle}
      {...keyHandlers({ ' ': toggle, Enter: toggle })}
      {...responder.panHandlers}
      style={{ padding, borderRadius: buttonRadius, outlineOffset: 5 }}
    >
      <View style={styles.touchArea} />
      <View
        style={{
          width: switchWidth,
          height: switchHeight,
          borderRadius: switchHeight / 2,
          borderWidth,
          borderColor: trackColor,
          backgroundColor: trackColor,
          // Not the knob's: white on white, it shows by its shadow alone.
          opacity: disabled ? 0.4 : 1,
        }}
      />
      <View
        testID={testID}
        style={{
          position: 'absolute',
          top: -buttonRadius / 2 + 1,
          left: -buttonRadius / 2,
          width: switchWidth + extra + buttonRadius,
          height: Math.max(diameter, switchHeight) + extra,
        }}
      >
        <Animated.View
          style={[
            {
              position: 'absolute',
              top: 0,
              left: buttonRadius / 2 + extra / 2 + Math.min(switchHeight / 2 - buttonRadius, 0),
              width: diameter,
              height: diameter,
              borderRadius: buttonRadius,
              alignItems: 'center',
              justifyContent: 'center',
              backgroundColor: knobColors[isPressed ? 1 : 0],
              transform: [{ translateX: position }],
            },
            buttonShadow,
          ]}
        >
          {buttonContent}
        </Animated.View>
      </View>
    </View>
  );
}

const styles = {
  // The knob alone is hard to hit.
  touchArea: { position: 'absolute', top: -16, bottom: -16, left: -10, right: -10 },
} satisfies Record<string, ViewStyle>;
