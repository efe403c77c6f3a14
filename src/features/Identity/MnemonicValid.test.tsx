/*
 * Tests the confirmation of the phrase by tapping the words as a user would, with the real store
 * but with navigation and analytics mocked. The phrase holds one word twice, so the cases also
 * cover picks that share a text. One test follows the crosses and the button, the others check
 * where each origin ends and whether the backup is recorded.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { createIdentity } from '@/store/identityActions';
import { dispatch } from '@/store/storeAccessor';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { MnemonicValid } from './MnemonicValid';
import type { BackupOrigin } from './mnemonicBackup';
import { isDisabled, press, renderScreen } from './testScreen';

/**
 * Mock factories are lifted above the imports, so what they use has to be lifted with them.
 */
const app = vi.hoisted(() => ({
  enterMainStack: vi.fn(),
  navigation: { pop: vi.fn(), popToTop: vi.fn() },
  track: vi.fn(),
}));
vi.mock('./enterMainStack', () => ({ enterMainStack: app.enterMainStack }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app.navigation }));
vi.mock('@/services/analytics/analytics', () => ({ track: app.track }));

const WORDS = ['zoo', 'able', 'acid', 'able'];

/**
 * Leaves out used words, so that picking 'able' a second time finds the other 'able'.
 */
const wordsIn = (area: string) =>
  [...screen.getByTestId(area).children].filter((word) => word.getAttribute('aria-disabled') !== 'true');
const pressWord = (area: string, text: string) =>
  fireEvent.click(wordsIn(area).find((word) => word.textContent === text) as Element);
const pick = (word: string) => pressWord('options', word);
const takeBack = (word: string) => pressWord('picked', word);
const countCrosses = () => screen.queryAllByTestId('wrong').length;

function open(comeFrom: BackupOrigin, { isBackup = false, callback = () => {} } = {}) {
  renderScreen(<MnemonicValid mnemonic={WORDS.join(' ')} comeFrom={comeFrom} callback={callback} />);
  dispatch(createIdentity({ ...selectIdentity(), identifier: 'me', isBackup }));
}

/**
 * Two presses show that the second has no effect; the clock then runs past the success message,
 * after which the screen moves on.
 */
async function confirm() {
  for (const word of WORDS) pick(word);
  press('next');
  press('next');
  await act(() => vi.advanceTimersByTimeAsync(2000));
}

beforeEach(() => {
  // The function returned below is run by Vitest after each test and brings the real clock back.
  vi.useFakeTimers();
  vi.clearAllMocks();
  return () => vi.useRealTimers();
});

it('goes on only with every word in its place, and marks the picks from the first wrong one on', () => {
  open('identityBackup');
  for (const word of ['zoo', 'acid', 'able']) pick(word);
  expect(countCrosses()).toBe(2);
  // All four words are placed, but the second place holds 'acid' instead of 'able', so the count
  // alone must not open the button.
  pick('able');
  expect(isDisabled('next')).toBe(true);

  // The later picks move up: zoo, able, able is wrong only in its third place.
  takeBack('acid');
  expect(countCrosses()).toBe(1);
  takeBack('able');
  expect(countCrosses()).toBe(0);
  pick('acid');
  expect(isDisabled('next')).toBe(true);
  pick('able');
  expect(isDisabled('next')).toBe(false);

  press('next');
  press('next');
  // The order is right by now, yet the earlier mistake still counts, and two presses send one
  // event.
  expect(app.track.mock.calls).toEqual([['mnemonic_backup_confirm$next', { is_success: false }]]);
});

it.each<[BackupOrigin, boolean, boolean, () => void]>([
  ['identityBackup', false, true, () => expect(app.enterMainStack).toHaveBeenCalledOnce()],
  ['identityBackup', true, true, () => expect(app.navigation.popToTop).toHaveBeenCalledOnce()],
  ['identityDetail', false, true, () => expect(app.navigation.pop).toHaveBeenCalledWith(2)],
  // The phrase of another wallet says nothing about that of the identity.
  ['WalletManage', false, false, () => expect(app.navigation.popToTop).toHaveBeenCalledOnce()],
])('after %s with isBackup %s leaves isBackup %s', async (origin, before, after, expectWay) => {
  open(origin, { isBackup: before });
  await confirm();
  expect(selectIdentity().isBackup).toBe(after);
  expectWay();
});

// Here the callback is the whole ending, and the identity's own backup mark stays as it was.
it('hands a new wallet over to the screen that creates it', async () => {
  const callback = vi.fn();
  open('WalletCreateStep', { callback });
  await confirm();
  expect(callback).toHaveBeenCalledOnce();
  expect(selectIdentity().isBackup).toBe(false);
});
