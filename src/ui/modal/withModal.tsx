import { type ComponentType, memo, type ReactNode, useContext, useLayoutEffect, useMemo } from 'react';
import { Pressable, useWindowDimensions, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import type { SheetParams } from '@/ui/navigation/navTarget';
import { SystemButtonsContext } from '@/ui/SystemButtonsContext';
import { size } from '@/ui/theme/size';
import { Overlay } from './Backdrops';
import { makeModalOptions, makeParentFullModalOptions, makeParentModalOptions } from './cardOptions';
import { MODAL_CONSTANTS } from './constants';
import { type ModalConfig, ModalContext } from './context';
import { FocusTrap } from './FocusTrap';
import { getOffset, toDesignHeight, toDeviceHeight } from './geometry';
import { SheetSwipe } from './SheetSwipe';
import { type SheetScreenProps, useSheetPlace } from './sheetPlace';
import { useEscapeKey } from './useEscapeKey';

export interface WithModalOptions {
  /** The visible height in design points; without one the sheet fills the screen. */
  height?: number | null;
  /** The backdrop behind the sheet stack. */
  overlay?: ReactNode;
  disableGesture?: boolean;
  /** A full-screen sheet on iOS keeps the swipe zone that the stack's card already has. */
  disableGestureOffsetInFullScreen?: boolean;
}

/** Route parameters that count for one opening of a sheet. */
export interface ModalOverrides {
  overrideModalHeight?: number | null;
  overrideOverlay?: ReactNode;
}

type Given<Params> = object extends Params ? [params?: Params] : [params: Params];

/** The navigation target that opens a registered sheet. */
export const withModalName = <Name extends keyof SheetParams>(
  childScreen: Name,
  ...[params]: Given<SheetParams[Name]>
) => ({
  screen: MODAL_CONSTANTS.STACK_NAME,
  childScreen,
  // Only a sheet that needs none comes without.
  passProps: (params ?? {}) as SheetParams[Name],
});

const FULL_SCREEN: ModalConfig = { height: null, offset: 0, offsetPX: 0, isFullModal: true };

const presetOverlay = <Overlay.Preset />;

/** Makes a component a sheet of the sheet stack. */
export function withModal<P extends object>(Content: ComponentType<P>, options: WithModalOptions = {}) {
  const { disableGesture = false, disableGestureOffsetInFullScreen = false } = options;

  function Sheet(props: P & SheetScreenProps) {
    useWindowDimensions();
    const { navigation, route, isOnTop, isFocused } = useSheetPlace(props);
    const top = useContext(SafeAreaInsetsContext)?.top ?? 0;
    const bottom = useContext(SystemButtonsContext);
    const { overrideModalHeight, overrideOverlay }: ModalOverrides = route?.params ?? {};

    const visibleHeight = overrideModalHeight || options.height;
    const overlay = overrideOverlay || (options.overlay ?? presetOverlay);
    const height = toDeviceHeight(visibleHeight && visibleHeight + size.safeAreaBottomHeight) || 0;
    const isHalf = height > 0;
    const offset = getOffset({ height, top, bottom, navigation, routeKey: route?.key });

    const context = useMemo<ModalConfig>(
      () => (isHalf ? { height, offset, offsetPX: toDesignHeight(offset), isFullModal: false } : FULL_SCREEN),
      [isHalf, height, offset],
    );

    // The card that holds the stack is shared by its sheets: the top one says how it looks.
    useLayoutEffect(() => {
      if (isHalf) navigation?.setOptions(makeModalOptions({ offset }));
      if (!isOnTop) return;
      navigation
        ?.getParent()
        ?.setOptions(
          isHalf
            ? makeParentModalOptions({ offset, disableGesture, overlay })
            : makeParentFullModalOptions(disableGesture, disableGestureOffsetInFullScreen),
        );
    }, [navigation, isOnTop, isHalf, offset, overlay]);

    const close = () => navigation?.goBack();
    useEscapeKey(isFocused, close);

    return (
      <ModalContext.Provider value={context}>
        {isHalf && !disableGesture && (
          <Pressable
            testID="sheetBackdrop"
            accessible={false}
            aria-hidden
            tabIndex={-1}
            onPress={close}
            style={[styles.above, { top: -offset, height: offset }]}
          />
        )}
        <SheetSwipe
          isEnabled={isFocused && !disableGesture}
          height={height || size.windowHeight}
          onSwiped={close}
        >
          <FocusTrap
            isActive={isFocused}
            style={isHalf ? styles.half : styles.full}
            onAccessibilityEscape={close}
          >
            <Content {...props} />
          </FocusTrap>
        </SheetSwipe>
      </ModalContext.Provider>
    );
  }

  const { navigationOptions } = Content as { navigationOptions?: object };
  return Object.assign(memo(Sheet), navigationOptions && { navigationOptions });
}

const styles = {
  above: { position: 'absolute', left: 0, right: 0 },
  full: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 },
  half: {
    flex: 1,
    outlineStyle: 'solid',
    outlineWidth: 0,
    overflow: 'hidden',
    borderTopLeftRadius: MODAL_CONSTANTS.CARD_RADIUS,
    borderTopRightRadius: MODAL_CONSTANTS.CARD_RADIUS,
  },
} satisfies Record<string, ViewStyle>;
