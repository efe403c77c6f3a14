/*
 * Tests which payee address the input hands to its screen, and when. The receiver check is
 * replaced by promises that stay open until a test answers them, so that an answer can be placed
 * before or after the user leaves the field. Every committed payee is collected in a list, and the
 * tests judge the last entry. Warnings and the props passed to the contact list are captured the
 * same way.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { PayeeAddressInput } from './PayeeAddressInput';

/**
 * Forty digits after the prefix, the full length of an Ethereum address.
 */
const ALICE = `0x${'a'.repeat(40)}`;
const BOB = `0x${'b'.repeat(40)}`;

type Tips = { risk?: { type: string }; nameService?: { address: string } };

/**
 * Vitest moves vi.mock calls above the imports, so the state that their factories use has to be
 * hoisted as well.
 */
const app = vi.hoisted(() => ({
  /** The checks under way, by the text that they are for. */
  checks: {} as Record<string, (tips: object) => void>,
  warnings: [] as string[],
  contacts: undefined as undefined | { handleContactSelect: (contact?: { address?: string }) => void },
}));
vi.mock('@/features/Transfer/receiver/receiverTips', () => ({
  listDisplayTips: () => [],
  checkReceiver: ({ text }: { text: string }) =>
    new Promise((resolve) => {
      // Keeps the answer for later instead of resolving now; a second check of the same text
      // replaces the first.
      app.checks[text] = (tips) => resolve({ tips });
    }),
}));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { warning: (text: string) => app.warnings.push(text) } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    back() {},
    // Keeps the props so that a test can choose a contact without rendering the list.
    navigate: ({ passProps }: { passProps: typeof app.contacts }) => {
      app.contacts = passProps;
    },
  },
}));

const payees: string[] = [];
/**
 * Does nothing until the rendered input hands over its own function.
 */
let fillIn = (_address: string) => {};
const field = () => screen.getByTestId('payee');
const type = (value: string) => fireEvent.change(field(), { target: { value } });
/**
 * The async act lets the promise settle and React render before the test goes on. Without a check
 * for that text nothing happens.
 */
const answer = (text: string, tips: Tips = {}) => act(async () => app.checks[text]?.(tips));
/** What the screen would pay to, if the user confirmed now. */
const payee = () => payees.at(-1);

beforeEach(async () => {
  payees.length = 0;
  app.warnings.length = 0;
  render(
    <PayeeAddressInput
      handleSetPayeeAddress={(address) => payees.push(address)}
      handleAddressFocus={() => {}}
      setShortcutFn={(fill) => {
        fillIn = fill;
      }}
    />,
  );
  await answer('');
});

it('pays nobody while the text means nothing yet, least of all the payee before', async () => {
  type(ALICE);
  await answer(ALICE);
  expect(payee()).toBe('');
  fireEvent.blur(field());
  expect(payee()).toBe(ALICE);

  type('bob.eth');
  expect(payee()).toBe('');
  fireEvent.blur(field());
  expect(payee()).toBe('');
  await answer('bob.eth', { nameService: { address: BOB } });
  expect(payee()).toBe(BOB);
  expect(app.warnings).toEqual([]);
});

// The second row has no second value, so isEarly falls back to false and the blur comes before the
// answer.
it.each([['before', true], ['after']])(
  'holds a blocked address back that was found %s the user left the field',
  async (_, isEarly = false) => {
    type(ALICE);
    if (!isEarly) fireEvent.blur(field());
    await answer(ALICE, { risk: { type: 'block' } });
    if (isEarly) fireEvent.blur(field());
    expect(payee()).toBe('BLOCKED_ADDRESS');
  },
);

it('completes an address without its prefix, and warns of what is none', async () => {
  // Forty digits between two spaces: the input has to trim the text before it counts the length
  // and adds the prefix.
  const typed = ` ${ALICE.slice(2)} `;
  type(typed);
  await answer(typed);
  fireEvent.blur(field());
  expect([payee(), app.warnings]).toEqual([ALICE, []]);
  type('alice');
  await answer('alice');
  fireEvent.blur(field());
  expect([payee(), app.warnings]).toEqual(['alice', ['quandrel_check_address_tips']]);
});

it('takes an address that is filled in', async () => {
  type('bo');
  // Blur commits the filled-in address although its check was not answered.
  act(() => fillIn(ALICE));
  fireEvent.blur(field());
  expect(payee()).toBe(ALICE);

  fireEvent.click(screen.getByTestId('payeeContacts'));
  act(() => app.contacts?.handleContactSelect({ address: BOB }));
  expect(payee()).toBe(BOB);
  // The contact was already committed when this answer comes, so the risk has to replace the payee
  // without another blur.
  await answer(BOB, { risk: { type: 'block' } });
  expect(payee()).toBe('BLOCKED_ADDRESS');
});
