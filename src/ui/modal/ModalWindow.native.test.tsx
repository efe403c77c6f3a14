import { render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { expect, test, vi } from 'vitest';
import { AboveSystemButtons } from '@/ui/AboveSystemButtons';
import { ModalWindow } from './ModalWindow.native';
import { useBottomInset } from './useBottomInset';

const insets = vi.hoisted(() => ({ top: 24, left: 0, right: 0, bottom: 0 }));
vi.mock('react-native-safe-area-context', async (load) => {
  const library = await load<typeof import('react-native-safe-area-context')>();
  return {
    ...library,
    SafeAreaProvider: ({ children }: { children: ReactNode }) => (
      <library.SafeAreaInsetsContext.Provider value={insets}>
        {children}
      </library.SafeAreaInsetsContext.Provider>
    ),
  };
});

/** As most dialogs: it asks for the inset outside the window that it opens. */
function Dialog() {
  const paddingBottom = useBottomInset();
  return (
    <ModalWindow isOpen>
      <Text style={{ paddingBottom }}>Cancel</Text>
    </ModalWindow>
  );
}

test.each([
  ["Android's buttons", 48],
  ['a gesture bar', 24],
])('a dialog in a window of its own ends above %s', (_, bottom) => {
  insets.bottom = bottom;
  render(
    <SafeAreaInsetsContext.Provider value={insets}>
      <AboveSystemButtons>
        <Dialog />
      </AboveSystemButtons>
    </SafeAreaInsetsContext.Provider>,
  );
  let free = Number.parseFloat(getComputedStyle(screen.getByText('Cancel')).paddingBottom) || 0;
  for (let view = screen.getByText('Cancel').parentElement; view; view = view.parentElement)
    free += Number.parseFloat(getComputedStyle(view).marginBottom) || 0;
  expect(free).toBe(bottom);
});
