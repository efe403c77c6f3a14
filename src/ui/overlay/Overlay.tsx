import { type ReactNode, useEffect } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { eventBus } from '@/base/eventBus';
import { size } from '@/ui/theme/size';
import { afterHiding } from './afterHiding';
import { useIsRootLayer, useLayerContent } from './layers';
import { TipLayer } from './Tip';

const SHOW = 'OverlayShow';
const CLOSE = 'OverlayClose';

interface OverlayOptions {
  children?: ReactNode;
  containerStyle?: StyleProp<ViewStyle>;
  /** Called once when this content is closed or replaced. */
  onGone?: () => void;
}

let onShownGone: (() => void) | undefined;
let shownCount = 0;

function change(emit: () => void, onGone?: () => void) {
  const onPreviousGone = onShownGone;
  onShownGone = onGone;
  emit();
  onPreviousGone?.();
}

const hide = () => change(() => eventBus.emit(CLOSE));

function show({ children, containerStyle, onGone }: OverlayOptions = {}) {
  // The key keeps a dialog from taking over what was typed into the one before.
  shownCount += 1;
  const content = (
    <View key={shownCount} style={[styles.content, containerStyle]}>
      {children}
    </View>
  );
  change(() => eventBus.emit(SHOW, { content }), onGone);
  return { close: hide };
}

/** May serve as a button's handler itself: the press event is no callback. */
function close(callback?: unknown): Promise<void> {
  hide();
  return afterHiding(callback);
}

/** One element over the whole app, for as long as nobody closes or replaces it. */
export const Overlay = { show, close };

export function OverlayContainer() {
  const content = useLayerContent(SHOW, CLOSE);
  const isRoot = useIsRootLayer();
  // A restart of the app takes the container away, and the caller still waits for its answer.
  useEffect(() => (isRoot ? hide : undefined), [isRoot]);
  return (
    <>
      {content ? <View style={size.absoluteFillObject}>{content}</View> : null}
      <TipLayer />
    </>
  );
}

const styles = {
  content: {
    ...size.absoluteFillObject,
    zIndex: 100,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
} satisfies Record<string, ViewStyle>;
