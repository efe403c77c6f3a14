import type { ViewProps } from 'react-native';

interface Frame {
  opacity?: number;
  transform?: string;
}

/** The names and meanings are those of CSS. */
export interface Movement {
  transitionProperty?: 'height' | 'transform' | 'width';
  transitionDuration?: `${number}ms`;
  /** The states on the way, by "from", "to" or a part in percent. */
  animationName?: Record<string, Frame>;
  animationDuration?: `${number}ms`;
  animationDelay?: `${number}ms`;
  animationDirection?: 'alternate';
  animationFillMode?: 'forwards';
  animationIterationCount?: 'infinite';
  animationTimingFunction?: 'ease-in-out' | 'linear';
}

export interface MovingViewProps extends ViewProps {
  movement: Movement;
}
