import { useRef } from 'react';
import { type Animated, type GestureResponderHandlers, PanResponder } from 'react-native';
import { moveTo } from './slides';

const START = 12;
/** Points by which a slide has to be drawn aside for the next one to come. */
const LEAST_DRAG = 40;

interface Options {
  isEnabled: boolean;
  /** In slides, as the target at which they rest. */
  position: Animated.Value;
  target: number;
  /** Of a slide. */
  width: number;
  onSwiped: (target: number) => void;
}

/** Lets slides follow a finger that moves aside; up and down it belongs to the page. */
export function useSwipeAside(options: Options): GestureResponderHandlers {
  const latest = useRef(options);
  latest.current = options;
  const rest = () => moveTo(latest.current.position, latest.current.target);

  return useRef(
    PanResponder.create({
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        latest.current.isEnabled && Math.abs(dx) > START && Math.abs(dx) > Math.abs(dy),
      onPanResponderMove: (_, { dx }) => {
        const { position, target, width } = latest.current;
        position.setValue(target - dx / (width || 1));
      },
      onPanResponderRelease: (_, { dx }) => {
        if (Math.abs(dx) < LEAST_DRAG) rest();
        else latest.current.onSwiped(latest.current.target - Math.sign(dx));
      },
      onPanResponderTerminationRequest: () => false,
      onPanResponderTerminate: rest,
    }),
  ).current.panHandlers;
}
