/*
 * Helpers for component tests that mount an element under a Redux provider and then drive it by
 * test id. The render helper builds a store of its own for each call and returns it, so a test can
 * dispatch to the same state that the element reads.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { Provider } from 'react-redux';
import { startStore } from '@/app/start/testStore';
import type { NetworkRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';

/** A store with the networks of a fresh start. */
export const startScreenStore = () =>
  startStore(networks.map((network) => ({ ...network, id: network.caip2 }) as NetworkRecord));

export function renderScreen(element: ReactElement) {
  const store = startScreenStore();
  render(<Provider store={store}>{element}</Provider>);
  return store;
}

export const type = (testId: string, text: string) =>
  fireEvent.change(screen.getByTestId(testId), { target: { value: text } });

export const press = (testId: string) => fireEvent.click(screen.getByTestId(testId));

/**
 * An element without the attribute counts as enabled; a missing element throws.
 */
export const isDisabled = (testId: string) =>
  screen.getByTestId(testId).getAttribute('aria-disabled') === 'true';
