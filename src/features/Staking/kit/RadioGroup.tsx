/*
 * Lets one button out of several be chosen. The group keeps the choice in its state and hands it
 * down through a context, together with a function that changes it. A button compares its own
 * value with that choice and draws itself through renderComponent. A press runs focus, which tells
 * the button's own onChange first and then the group, which stores the choice and reports it to
 * its onChange.
 */
import {
  Children,
  cloneElement,
  createContext,
  isValidElement,
  type ReactNode,
  useContext,
  useState,
} from 'react';
import { Pressable, type StyleProp, type ViewStyle } from 'react-native';

type Value = number | string;

interface Selection {
  selectedRadio: Value | undefined;
  changeRadio: (value: Value) => void;
}

/**
 * A button outside a group gets these defaults: it is not selected, and choosing it changes
 * nothing.
 */
const RadioContext = createContext<Selection>({ selectedRadio: undefined, changeRadio: () => {} });

export const useRadioContext = (): Selection => useContext(RadioContext);

interface GroupProps {
  /** Direct children are numbered from 0; buttons deeper inside name their own values. */
  children: ReactNode;
  onChange?: (value: Value) => void;
  /** The choice follows it whenever it changes. */
  value?: Value;
  defaultRadio?: Value;
}

/** Buttons of which one is chosen. */
export function RadioGroup({ children, onChange, value, defaultRadio = 0 }: GroupProps) {
  // A value of 0 counts as given, since ?? passes over just null and undefined.
  const [selectedRadio, setSelectedRadio] = useState(value ?? defaultRadio);
  const [lastValue, setLastValue] = useState(value);
  // Setting state while rendering makes React render again before the children, so they don't show
  // a stale choice. lastValue must be set as well, or this would repeat without end. When value
  // goes from 0 to 1 the choice moves to 1; from 1 to undefined it stays. No onChange is called
  // here.
  if (value !== lastValue) {
    setLastValue(value);
    if (value !== undefined) setSelectedRadio(value);
  }
  const changeRadio = (chosen: Value) => {
    setSelectedRadio(chosen);
    onChange?.(chosen);
  };
  // The number replaces a value the child had itself. An empty child still uses one up: of a, null
  // and b, a gets 0 and b gets 2.
  return (
    <RadioContext.Provider value={{ selectedRadio, changeRadio }}>
      {Children.map(children, (child, index) =>
        isValidElement<{ value?: Value }>(child) ? cloneElement(child, { value: index }) : child,
      )}
    </RadioContext.Provider>
  );
}

export interface RadioState {
  selected: boolean;
  /** Chooses the button. */
  focus: () => void;
}

interface ButtonProps {
  renderComponent: (state: RadioState) => ReactNode;
  value?: Value;
  onChange?: (value: Value) => void;
  /** A press anywhere on it chooses it. */
  isTouchable?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function RadioButton({
  renderComponent,
  value = 0,
  onChange,
  isTouchable = false,
  style,
}: ButtonProps) {
  const { selectedRadio, changeRadio } = useRadioContext();
  const selected = selectedRadio === value;
  const focus = () => {
    onChange?.(value);
    changeRadio(value);
  };
  const content = renderComponent({ selected, focus });
  if (!isTouchable) return content;
  return (
    <Pressable accessibilityRole="radio" aria-checked={selected} onPress={focus} style={style}>
      {content}
    </Pressable>
  );
}
