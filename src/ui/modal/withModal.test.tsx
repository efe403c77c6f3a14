import { act, fireEvent, render, screen } from '@testing-library/react';
import { Dimensions, Text } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { Overlay } from '@/ui/modal/Backdrops';
import { useModalContext } from '@/ui/modal/context';
import { getOffset, toDeviceHeight } from '@/ui/modal/geometry';
import { withModal, withModalName } from './withModal';

beforeEach(() => {
  vi.spyOn(Dimensions, 'get').mockReturnValue({ width: 375, height: 812, scale: 2, fontScale: 1 });
});

const route = { key: 'own', params: {} };

function makeNavigation(routes = [route], index = 0) {
  const parentOptions: object[] = [];
  const listeners = new Map<string, () => void>();
  const navigation = {
    getState: () => ({ index, routes }),
    getParent: () => ({ setOptions: (options: object) => void parentOptions.push(options) }),
    setOptions: vi.fn(),
    addListener: (event: string, listener: () => void) => {
      listeners.set(event, listener);
      return () => void listeners.delete(event);
    },
    isFocused: () => routes[index] === route,
    goBack: vi.fn(),
    moveTo: (next: number) => {
      index = next;
      act(() => listeners.get('focus')?.());
    },
  };
  return { navigation, parentOptions };
}

function Content() {
  const { height, offset, isFullModal } = useModalContext();
  return <Text>{JSON.stringify({ height, offset, isFullModal })}</Text>;
}

const open = (Sheet: ReturnType<typeof withModal>, props: object) =>
  render(
    <SafeAreaInsetsContext.Provider value={{ top: 44, bottom: 0, left: 0, right: 0 }}>
      <Sheet {...props} />
    </SafeAreaInsetsContext.Provider>,
  );
const geometry = () => JSON.parse(screen.getByText(/isFullModal/).textContent ?? '');

describe('the place of a sheet', () => {
  it.each([
    ['first sheet', { height: 434, top: 44 }, 0, 334],
    ['above the buttons of the system', { height: 434, top: 44, bottom: 48 }, 0, 286],
    ['sheet over a sheet', { height: 434, top: 44 }, 1, 290],
    ['stack without a current route', { height: 434, top: 44 }, -1, 334],
    ['full screen', { height: null, top: 44 }, 1, 0],
  ])('%s', (_, place, index, expected) => {
    expect(getOffset({ ...place, navigation: { getState: () => ({ index }) } })).toBe(expected);
  });

  it('leaves heights alone that are none', () => {
    expect([null, 0, -5, 100].map((height) => toDeviceHeight(height))).toEqual([null, 0, -5, 100]);
  });
});

describe('withModal', () => {
  it('shows a half sheet and gives the stack its swipe zone', () => {
    const { navigation, parentOptions } = makeNavigation();
    open(withModal(Content, { height: 400 }), { navigation, route });
    expect(geometry()).toEqual({ height: 400, offset: 368, isFullModal: false });
    expect(parentOptions.at(-1)).toMatchObject({ gestureEnabled: true, gestureResponseDistance: 368 + 115 });
  });

  it('fills the screen without a height, unless one opening asks for less', () => {
    const Sheet = withModal(Content);
    const { navigation, parentOptions } = makeNavigation();
    const { unmount } = open(Sheet, { navigation, route });
    expect(geometry()).toEqual({ height: null, offset: 0, isFullModal: true });
    unmount();

    const overrideOverlay = <Overlay.Secondary />;
    open(Sheet, { navigation, route: { ...route, params: { overrideModalHeight: 300, overrideOverlay } } });
    expect(geometry()).toMatchObject({ height: 300, isFullModal: false });
    const { cardOverlay } = parentOptions.at(-1) as { cardOverlay: () => unknown };
    expect(cardOverlay()).toBe(overrideOverlay);
  });

  it('leaves the stack to the sheet on top and takes it back afterwards', () => {
    const { navigation, parentOptions } = makeNavigation([route, { key: 'above', params: {} }], 1);
    open(withModal(Content, { height: 400 }), { navigation, route });
    expect(parentOptions).toEqual([]);
    expect(geometry().offset).toBe(368);
    navigation.moveTo(0);
    expect(parentOptions).toHaveLength(1);
  });

  it.each([
    ['a press above it', { height: 400 }, () => fireEvent.click(screen.getByTestId('sheetBackdrop')), 1],
    [
      'Escape',
      { height: 400, disableGesture: true },
      () => fireEvent.keyDown(document, { key: 'Escape' }),
      1,
    ],
  ])('closes by %s', (_, options, leave, times) => {
    const { navigation } = makeNavigation();
    open(withModal(Content, options), { navigation, route });
    leave();
    expect(navigation.goBack).toHaveBeenCalledTimes(times);
    expect(screen.queryAllByTestId('sheetBackdrop')).toHaveLength('disableGesture' in options ? 0 : 1);
  });

  it('names the target that opens a sheet', () => {
    expect(withModalName('TermsModal')).toEqual({
      screen: 'NavModalStack',
      childScreen: 'TermsModal',
      passProps: {},
    });
  });
});
