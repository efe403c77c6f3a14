/*
 * Checks what a press on a function bar entry sets off, and in which order. Navigation, links, web
 * pages and analytics are replaced by mocks that append to one shared list, so a test renders a
 * sheet, clicks a row and compares that list. The sheets, the body and the action handlers
 * themselves run for real.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { showEnglish } from '@/i18n/testTexts';
import type { NetworkRecord } from '@/store/models/types';
import type { FunctionBarItem } from '@/store/remoteConfig/types';
import { FunctionBarModal } from './FunctionBarModal';
import { SubFunctionBarModal } from './SubFunctionBarModal';

/**
 * Vitest moves the mock calls above the imports, so what their factories use has to be hoisted
 * too.
 */
const steps = vi.hoisted(() => [] as unknown[]);
/**
 * The screen that navigation reports as open, which decides between navigating and pushing.
 */
const screens = vi.hoisted(() => ({ current: 'FunctionBarModal' }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    getCurrentScreenName: () => screens.current,
    // The extra first element tells a push from a navigation in the recorded steps.
    push: ({ screen, passProps }: Record<string, unknown>) => steps.push(['one more', screen, passProps]),
    // Records the name of the sheet itself where it is nested in a modal stack, and the plain
    // screen name otherwise.
    navigate: ({ screen, childScreen, passProps }: Record<string, unknown>) =>
      steps.push([childScreen ?? screen, passProps]),
  },
}));
vi.mock('@/ui/navigation/links', () => ({ openLink: (url: string) => steps.push(url) }));
// An empty wallet is enough: the handlers only read optional fields for the analytics event.
vi.mock('@/store/wallets/walletSelectors', () => ({ selectCurrentWallet: () => ({}) }));
vi.mock('@/store/networks/networkSelectors', () => ({ selectNetworkById: () => ({}) }));
vi.mock('@/services/support/pages', () => ({
  toPostView: (url: string, title: string) => steps.push([url, title]),
}));
// Keeps only the event name, so the tests do not depend on its properties.
vi.mock('@/services/analytics/analytics', () => ({ track: (name: string) => steps.push(name) }));

const network = { chainType: 'ETHEREUM', caip2: 'eip155:1' } as NetworkRecord;
const items: FunctionBarItem[] = [{ text: 'deeper' }];

showEnglish();
beforeEach(() => {
  // Empties the list in place, because the mocks hold on to this very array.
  steps.length = 0;
});

// Each row gives the end of the test name, the fields added to the entry and the exact steps
// expected. An entry without any target must leave the list empty, without even an analytics
// event.
it.each<[string, Partial<FunctionBarItem>, unknown[]]>([
  ['nothing', {}, []],
  [
    'a web page',
    { url: 'https://a.b', title: 'help_center' },
    ['wallet_functionbar_convert', ['https://a.b', 'Support Center']],
  ],
  [
    'all it names, in this order',
    {
      extra: { title: 'more', items },
      url: 'velmorav2://navigate/Scanner',
      modal: 'TokenSelectorWithoutContext',
    },
    [
      'wallet_functionbar_next',
      ['SubFunctionBarModal', { network, title: 'more', subFunctionBars: items }],
      'wallet_functionbar_convert',
      'velmorav2://navigate/Scanner',
      ['TokenSelectorWithoutContext', {}],
    ],
  ],
])('an entry opens %s', (_, item, expected) => {
  // The description differs from the text, so "Receive" appears once and the click finds a single
  // element.
  const params = { network, title: 'more', subFunctionBars: [{ text: 'receive', desc: 'about', ...item }] };
  render(<FunctionBarModal route={{ key: 'own', params }} />);
  fireEvent.click(screen.getByText('Receive'));
  expect(steps).toEqual(expected);
});

// "more" has a translation and shows as "More"; "Plain title" has none and must appear unchanged.
it('a deeper level looks up its title where that is a text key', () => {
  const { unmount } = render(
    <SubFunctionBarModal
      route={{ key: 'own', params: { network, title: 'more', subFunctionBars: items } }}
    />,
  );
  expect(screen.getByText('More')).toBeTruthy();
  unmount();
  render(
    <SubFunctionBarModal
      route={{ key: 'own', params: { network, title: 'Plain title', subFunctionBars: items } }}
    />,
  );
  expect(screen.getByText('Plain title')).toBeTruthy();
});

it('each deeper level is one more sheet', () => {
  // With the sub sheet already open, the next level has to be pushed. The value is not reset
  // between tests, so a test added below starts with it.
  screens.current = 'SubFunctionBarModal';
  const subFunctionBars = [{ text: 'receive', extra: { title: 'deepest', items } }];
  render(<SubFunctionBarModal route={{ key: 'own', params: { network, title: 'more', subFunctionBars } }} />);
  // Without a description the row shows "Receive" twice, as title and as text; a click on either
  // reaches the row.
  fireEvent.click(screen.getAllByText('Receive')[0] as HTMLElement);
  // Only the last step counts here, since the analytics event is recorded before the push.
  expect(steps.at(-1)).toEqual([
    'one more',
    'SubFunctionBarModal',
    { network, title: 'deepest', subFunctionBars: items },
  ]);
});
