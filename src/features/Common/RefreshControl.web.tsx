import { useEffect, useRef, useState } from 'react';
import { View, type ViewStyle } from 'react-native';
import { Loading } from '@/ui';
import type { RefreshControlProps } from './refreshControlProps';

/** The pull that starts a refresh, and the place of the mark while it runs, in points. */
const TRIGGER = 56;
const LONGEST = 96;
/** The content follows the finger at half its way. */
const DAMPING = 0.5;

interface Pull {
  x: number;
  y: number;
  /** Undecided until the finger has moved. */
  isOurs?: boolean;
}

/** Follows a finger that pulls the content down from its top. */
function usePull(isEnabled: boolean, onRefresh: () => void) {
  const box = useRef<View>(null);
  const [distance, setDistance] = useState(0);
  const latest = useRef({ isEnabled, onRefresh });
  latest.current = { isEnabled, onRefresh };

  useEffect(() => {
    const element = box.current as unknown as HTMLElement;
    let pull: Pull | undefined;
    let way = 0;

    const move = (to: number) => {
      way = to;
      setDistance(to);
    };
    /** Not from what is scrolled down, nor from what keeps every finger, as a chart does. */
    const canPullFrom = (target: EventTarget | null) => {
      for (let node = target as HTMLElement | null; node && node !== element; node = node.parentElement) {
        if (node.scrollTop > 0 || getComputedStyle(node).touchAction === 'none') return false;
      }
      return true;
    };
    const start = ({ touches, target }: TouchEvent) => {
      const [touch] = touches;
      const canPull = latest.current.isEnabled && touches.length === 1 && canPullFrom(target);
      pull = touch && canPull ? { x: touch.clientX, y: touch.clientY } : undefined;
    };
    const follow = (event: TouchEvent) => {
      const [touch] = event.touches;
      if (!pull || !touch) return;
      const down = touch.clientY - pull.y;
      pull.isOurs ??= down > Math.abs(touch.clientX - pull.x);
      if (!pull.isOurs) return;
      if (event.cancelable) event.preventDefault();
      move(Math.min(Math.max(down, 0) * DAMPING, LONGEST));
    };
    const end = () => {
      const isFarEnough = way >= TRIGGER;
      pull = undefined;
      if (way > 0) move(0);
      if (isFarEnough) latest.current.onRefresh();
    };

    element.addEventListener('touchstart', start, { passive: true });
    element.addEventListener('touchmove', follow, { passive: false });
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', end);
    return () => {
      element.removeEventListener('touchstart', start);
      element.removeEventListener('touchmove', follow);
      element.removeEventListener('touchend', end);
      element.removeEventListener('touchcancel', end);
    };
  }, []);

  return { box, distance };
}

/** Browsers have no pull-to-refresh for a part of a page. */
export function RefreshControl({
  refreshing,
  onRefresh,
  enabled = true,
  style,
  children,
}: RefreshControlProps) {
  const { box, distance } = usePull(enabled && !refreshing, onRefresh);
  const isPulled = distance > 0;
  const offset = isPulled ? distance : refreshing ? TRIGGER : 0;
  const motion = {
    transform: [{ translateY: offset }],
    transitionProperty: isPulled ? 'none' : 'transform',
    transitionDuration: '200ms',
  };

  return (
    <View ref={box} style={[styles.box, style]}>
      {offset > 0 && (
        <View aria-hidden={!refreshing} style={[styles.mark, { opacity: Math.min(offset / TRIGGER, 1) }]}>
          <Loading animating={refreshing || offset >= TRIGGER} hidesWhenStopped={false} />
        </View>
      )}
      <View style={[styles.content, motion]}>{children}</View>
    </View>
  );
}

const styles = {
  box: { flex: 1, overflow: 'hidden' },
  content: { flex: 1 },
  mark: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: TRIGGER,
    alignItems: 'center',
    justifyContent: 'center',
  },
} satisfies Record<string, ViewStyle>;
