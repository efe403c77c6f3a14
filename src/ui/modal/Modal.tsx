import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  KeyboardAvoidingView,
  Platform,
  Pressable,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { eventBus } from '@/base/eventBus';
import { nativeDriver } from '@/ui/nativeDriver';
import { LayerContext, useIsCovered, useOwnLayer } from '@/ui/overlay/layers';
import { OverlayContainer } from '@/ui/overlay/Overlay';
import { size } from '@/ui/theme/size';
import { ToastContainer } from '@/ui/toast/ToastContainer';
import { FocusTrap } from './FocusTrap';
import { toDeviceHeight } from './geometry';
import { ModalWindow } from './ModalWindow';
import { useBackAction } from './useBackAction';
import { useSwipeDown } from './useSwipeDown';

declare module '@/base/eventBus' {
  interface AppEvents {
    'Modal/visibleChanged': [isOpen: boolean];
  }
}

export interface ModalProps {
  isVisible?: boolean;
  position?: 'bottom' | 'center';
  /** Drawn over the whole app, or within the view that holds the modal. */
  coverScreen?: boolean;
  backdropPressToClose?: boolean;
  swipeToClose?: boolean;
  backButtonClose?: boolean;
  /** Called on the back button in place of closing. */
  onBackButtonPress?: () => void;
  /** The answer "no" of a question: what the Escape key, the back button and a press outside mean. */
  onDecline?: () => void;
  onModalWillHide?: () => void;
  onModalHide?: () => void;
  onDismiss?: () => void;
  animationInTiming?: number;
  animationOutTiming?: number;
  backdropOpacity?: number;
  hasBackdrop?: boolean;
  /** Ends where the keyboard begins; content at the bottom shrinks where it would leave the screen. */
  avoidKeyboard?: boolean;
  /** By which it rises less than the keyboard. */
  keyboardOverlap?: number;
  /** Mount the content after the frame that opens the modal. */
  runAfterInteractionsWhenMount?: boolean;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  testID?: string;
  children?: ReactNode;
  // The animations always run natively and nothing of the content outlives them.
  useNativeDriver?: boolean;
  useNativeDriverForBackdrop?: boolean;
  hideModalContentWhileAnimating?: boolean;
}

const VISIBLE_CHANGED = 'Modal/visibleChanged' as const;

/**
 * Holds content above the screen. It can close itself (backdrop, swipe, back button); it then stays
 * closed until its owner turns `isVisible` off and on again.
 */
export function Modal(props: ModalProps) {
  const { isVisible = false, coverScreen = true, animationInTiming = 250, animationOutTiming = 250 } = props;
  const [closedItself, setClosedItself] = useState(false);
  const [isMounted, setIsMounted] = useState(isVisible);
  const isCovered = useIsCovered();
  const wasCovered = useRef(isCovered);
  wasCovered.current = isCovered;
  const progress = useRef(new Animated.Value(0)).current;
  const latest = useRef(props);
  latest.current = props;

  if (!isVisible && closedItself) setClosedItself(false);
  const isOpen = isVisible && !closedItself;
  if (isOpen && !isMounted) setIsMounted(true);
  const layer = useOwnLayer(isOpen && coverScreen);

  const wasOpen = useRef(false);
  // The lock may have taken the modal away before it had risen.
  useEffect(() => {
    if (!isCovered && wasOpen.current) progress.setValue(1);
  }, [isCovered, progress]);

  useEffect(() => {
    if (isOpen) {
      wasOpen.current = true;
      eventBus.emit(VISIBLE_CHANGED, true);
      Animated.timing(progress, {
        toValue: 1,
        duration: latest.current.animationInTiming ?? animationInTiming,
        easing: Easing.out(Easing.cubic),
        useNativeDriver: nativeDriver,
      }).start();
      return;
    }
    if (!wasOpen.current) return;
    wasOpen.current = false;
    eventBus.emit(VISIBLE_CHANGED, false);
    latest.current.onModalWillHide?.();
    Animated.timing(progress, {
      toValue: 0,
      duration: latest.current.animationOutTiming ?? animationOutTiming,
      easing: Easing.in(Easing.quad),
      useNativeDriver: nativeDriver,
    }).start(({ finished }) => {
      // The lock takes a modal away in mid-air; else it has been opened again.
      if (!finished && !wasCovered.current) return;
      setIsMounted(false);
      latest.current.onModalHide?.();
      latest.current.onDismiss?.();
    });
  }, [isOpen, progress, animationInTiming, animationOutTiming]);

  useEffect(
    () => () => {
      if (wasOpen.current) eventBus.emit(VISIBLE_CHANGED, false);
    },
    [],
  );

  if (!isMounted || isCovered) return null;
  return (
    <OpenModal
      {...props}
      isOpen={isOpen}
      layer={layer}
      progress={progress}
      close={() => setClosedItself(true)}
    />
  );
}

/** The event bus tells with it when a modal opens (true) and closes (false). */
Modal.MODAL_VISIBLE_CHANGED_EVENT = VISIBLE_CHANGED;

interface OpenModalProps extends ModalProps {
  isOpen: boolean;
  layer: symbol;
  progress: Animated.Value;
  close: () => void;
}

interface BodyProps extends OpenModalProps {
  onAccessibilityEscape: () => void;
}

function OpenModal(props: OpenModalProps) {
  const { coverScreen = true, backButtonClose = true, onBackButtonPress, onDecline } = props;
  const { isOpen, layer, close } = props;

  const handleBack = () => {
    if (onDecline) onDecline();
    else if (onBackButtonPress) onBackButtonPress();
    else if (backButtonClose) close();
  };
  useBackAction(isOpen, handleBack);

  const body = <ModalBody {...props} onAccessibilityEscape={handleBack} />;
  if (!coverScreen) return body;
  return (
    <ModalWindow isOpen={isOpen}>
      <LayerContext.Provider value={layer}>
        {body}
        <OverlayContainer />
        <ToastContainer />
      </LayerContext.Provider>
    </ModalWindow>
  );
}

function ModalBody({
  position = 'center',
  backdropPressToClose = true,
  onDecline,
  swipeToClose = true,
  hasBackdrop = true,
  backdropOpacity = 1,
  avoidKeyboard = false,
  keyboardOverlap = 0,
  runAfterInteractionsWhenMount = false,
  style,
  accessibilityLabel,
  testID,
  children,
  isOpen,
  progress,
  close,
  onAccessibilityEscape,
}: BodyProps) {
  const [hasContent, setHasContent] = useState(!runAfterInteractionsWhenMount);
  const [height, setHeight] = useState(size.windowHeight);
  const { drag, handlers } = useSwipeDown({
    isEnabled: swipeToClose && isOpen,
    height,
    isCentered: position === 'center',
    onSwiped: close,
  });

  useEffect(() => {
    if (hasContent) return;
    const timer = setTimeout(() => setHasContent(true), 0);
    return () => clearTimeout(timer);
  }, [hasContent]);

  const isAtBottom = position === 'bottom';
  const rise = isAtBottom
    ? {
        transform: [
          {
            translateY: Animated.add(
              progress.interpolate({ inputRange: [0, 1], outputRange: [height, 0] }),
              drag,
            ),
          },
        ],
      }
    : {
        opacity: progress,
        transform: [
          { translateY: drag },
          { scale: progress.interpolate({ inputRange: [0, 1], outputRange: [0.92, 1] }) },
        ],
      };

  return (
    <FocusTrap
      aria-label={accessibilityLabel}
      style={styles.fill}
      pointerEvents={isOpen ? 'auto' : 'none'}
      onAccessibilityEscape={onAccessibilityEscape}
    >
      {hasBackdrop && (
        <Animated.View
          style={[
            styles.backdrop,
            { opacity: progress.interpolate({ inputRange: [0, 1], outputRange: [0, backdropOpacity] }) },
          ]}
        />
      )}
      <Pressable
        accessible={false}
        aria-hidden
        tabIndex={-1}
        testID="modalBackdrop"
        style={styles.fill}
        onPress={backdropPressToClose ? (onDecline ?? close) : undefined}
      />
      <KeyboardAvoidingView
        enabled={avoidKeyboard}
        behavior={Platform.OS === 'ios' ? 'padding' : 'height'}
        keyboardVerticalOffset={-keyboardOverlap}
        pointerEvents="box-none"
        style={[styles.place, isAtBottom ? styles.atBottom : styles.atCenter]}
      >
        <Animated.View
          testID={testID}
          pointerEvents="box-none"
          style={[isAtBottom && styles.wide, isAtBottom && avoidKeyboard && styles.flexible, style, rise]}
          onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height || size.windowHeight)}
          {...handlers}
        >
          {hasContent ? children : null}
        </Animated.View>
      </KeyboardAvoidingView>
    </FocusTrap>
  );
}

const styles = {
  fill: { ...size.absoluteFillObject, outlineStyle: 'solid', outlineWidth: 0 },
  backdrop: { ...size.absoluteFillObject, backgroundColor: 'rgba(16, 20, 24, 0.5)' },
  place: { flex: 1, width: '100%', maxWidth: size.windowWidth, alignSelf: 'center' },
  atBottom: { justifyContent: 'flex-end' },
  atCenter: { justifyContent: 'center', alignItems: 'center' },
  wide: { width: '100%' },
  flexible: { flexShrink: 1, marginTop: toDeviceHeight(size.statusBarHeight) },
} satisfies Record<string, ViewStyle>;
