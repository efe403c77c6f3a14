import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import type { NetworkRecord } from '@/store/models/types';
import { NewFormReceiver } from './NewFormReceiver';
import { ENSResolveError } from './nameErrors';
import type { ResolvedName } from './resolveName';

const { getInfo, isPersonalAddress, isEOA, getAddressFromDomain, hasAccount, info, showTip } = vi.hoisted(
  () => ({
    isEOA: vi.fn<(address: string) => Promise<boolean>>(),
    hasAccount: vi.fn<(name: string) => Promise<boolean>>(),
    getInfo: vi.fn<(query: { address: string }[]) => Promise<{ type: string; message?: string }[]>>(),
    isPersonalAddress: vi.fn<(address: string) => Promise<boolean>>(),
    getAddressFromDomain: vi.fn<(domain: string) => Promise<ResolvedName>>(),
    info: vi.fn(),
    showTip: vi.fn(),
  }),
);
vi.mock('@/services/api/api', () => ({ api: { address: { getInfo } } }));
vi.mock('@/chains/ethereum/client', () => ({ createEthereumClient: () => ({ isPersonalAddress }) }));
vi.mock('@/chains/eos/accounts', () => ({ hasAccount }));
vi.mock('@/chains/tron/client', () => ({ isEOA }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { info } }));
vi.mock('@/ui/overlay/Tip', () => ({ Tip: { show: showTip, hide: () => {} } }));
vi.mock('./resolveName', () => ({ COIN_TYPES: { ETHEREUM: {}, EOS: {} }, getAddressFromDomain }));

const ALICE = '0xd8dA6BF26964aF9D7eEd9e03E53415D37aA96045';
const BOB = '0x231b0Ee14048e9dCcD1d247744d114a4EB5E8E63';
const network = { caip2: 'eip155:1', chainType: 'ETHEREUM', chainId: 1, selectedRpc: '' } as NetworkRecord;

/** Hears of the receivers in the order "category address". */
const heard = vi.fn<(line: string) => void>();

/** As careless a form as there may be: every draw hands over new functions. */
function Form({ chainType = 'ETHEREUM' }: { chainType?: ChainType }) {
  const [address, setAddress] = useState('');
  const [category, setCategory] = useState<string>();
  const [, setTo] = useState('');
  return (
    <NewFormReceiver
      testID="receiver"
      chainType={chainType}
      chainId={1}
      network={network}
      address={address}
      onChangeText={setAddress}
      onMappingCategory={(type) => setCategory(type ?? 'none')}
      handleAddressChange={(to) => {
        setTo(to);
        heard(to);
      }}
      placeholder={category}
    />
  );
}

const settle = () => act(async () => void (await new Promise((resolve) => setTimeout(resolve, 5))));

async function type(text: string) {
  fireEvent.change(screen.getByTestId('receiver'), { target: { value: text } });
  await settle();
}

const category = () => screen.getByTestId('receiver').getAttribute('placeholder');
const label = () => screen.queryByTestId('addressTips');

function makeDeferred<Value>() {
  let resolve = (_value: Value) => {};
  const promise = new Promise<Value>((settlePromise) => {
    resolve = settlePromise;
  });
  return { promise, resolve };
}

const ens = (address: string): ResolvedName => ({
  address,
  serviceName: 'ENS',
  labelName: 'ENS',
  backgroundColor: '#5E7EFF',
});

beforeEach(async () => {
  vi.resetAllMocks();
  getInfo.mockResolvedValue([]);
  isPersonalAddress.mockResolvedValue(true);
  render(<Form />);
  await settle();
});

test.each([
  ['a plain address', [], true, 'none', undefined, undefined],
  ['a blocked one', [{ type: 'block', message: 'fraud' }], true, 'block', 'blocked', 'rgb(244, 93, 93)'],
  ['a doubtful one', [{ type: 'warning' }], true, 'warning', 'warning', 'rgb(255, 190, 84)'],
  ['a contract', [], false, 'none', 'contract', 'rgb(71, 159, 244)'],
  ['a blocked contract', [{ type: 'block' }], false, 'block', 'blocked', 'rgb(244, 93, 93)'],
  ['an unknown word', [{ type: 'mixer' }], true, 'mixer', 'mixer', 'rgb(107, 199, 161)'],
])('%s is labelled', async (_case, answer, isPersonal, expectedCategory, word, color) => {
  getInfo.mockResolvedValue(answer);
  isPersonalAddress.mockResolvedValue(isPersonal);
  await type(`  ${ALICE}\n`);
  expect(heard).toHaveBeenLastCalledWith(ALICE);
  expect(category()).toBe(expectedCategory);
  expect(label()?.textContent).toBe(word);
  if (color) expect(getComputedStyle(label()?.firstElementChild as Element).backgroundColor).toBe(color);
  expect(getInfo).toHaveBeenCalledExactlyOnceWith([{ address: ALICE, caip2: 'eip155:1' }]);
});

test.each([
  [true, undefined],
  [false, 'contract'],
])('a contract on Tron is labelled, too', async (isPersonal, word) => {
  cleanup();
  render(<Form chainType="TRON" />);
  isEOA.mockResolvedValue(isPersonal);
  await type('TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t');
  expect(label()?.textContent).toBe(word);
});

test('an address without "0x" is known to the backend, and paid, as the same one', async () => {
  getInfo.mockImplementation(async ([query]) => (query?.address === ALICE ? [{ type: 'block' }] : []));
  await type(ALICE.slice(2));
  expect([category(), heard.mock.lastCall]).toEqual(['block', [ALICE]]);
  expect(isPersonalAddress).toHaveBeenCalledExactlyOnceWith(ALICE);
});

test('a name that resolves late does not replace what was typed meanwhile', async () => {
  const late = makeDeferred<ResolvedName>();
  getAddressFromDomain.mockReturnValueOnce(late.promise);
  await type('alice.eth');
  await type(BOB);
  expect(heard).toHaveBeenLastCalledWith(BOB);

  late.resolve(ens(ALICE));
  await settle();
  expect(heard).toHaveBeenLastCalledWith(BOB);
  expect(heard).not.toHaveBeenCalledWith(ALICE);
  expect(screen.queryByTestId('resolvedAddress')).toBeNull();
});

test('the answer about an earlier address says nothing about the present one', async () => {
  const late = makeDeferred<{ type: string }[]>();
  getInfo.mockReturnValueOnce(late.promise).mockResolvedValueOnce([{ type: 'block' }]);
  await type(ALICE);
  await type(BOB);
  late.resolve([{ type: 'normal' }]);
  await settle();
  expect(category()).toBe('block');
  expect(heard.mock.calls.flat()).toEqual(['', BOB]);
});

test('a resolved name shows its address in full, and the checks are about that address', async () => {
  getAddressFromDomain.mockResolvedValue(ens(ALICE));
  getInfo.mockResolvedValue([{ type: 'normal', message: 'known' }]);
  await type('alice.eth');
  expect(heard).toHaveBeenLastCalledWith(ALICE);
  expect(screen.getByTestId('resolvedAddress').textContent).toBe(ALICE);
  expect(getInfo).toHaveBeenCalledExactlyOnceWith([{ address: ALICE, caip2: 'eip155:1' }]);
  expect(isPersonalAddress).toHaveBeenCalledExactlyOnceWith(ALICE);
});

test('a name without address is told once and stays as it was typed', async () => {
  getAddressFromDomain.mockRejectedValue(new ENSResolveError());
  await type('nobody.eth');
  expect(info).toHaveBeenCalledExactlyOnceWith('cant_resolve_address');
  expect(heard).toHaveBeenLastCalledWith('nobody.eth');
  expect(getInfo).not.toHaveBeenCalled();
});

test('while a name is being written nothing is said against it', async () => {
  getAddressFromDomain.mockRejectedValue(new ENSResolveError());
  const field = screen.getByTestId('receiver');
  fireEvent.focus(field);
  for (const text of ['a.e', 'a.et']) await type(text);
  expect(info).not.toHaveBeenCalled();
  fireEvent.blur(field);
  expect(info).toHaveBeenCalledOnce();
  fireEvent.focus(field);
  await type('a.e');
  await vi.waitFor(() => expect(info).toHaveBeenCalledTimes(2));
});

test.each([
  { found: 'that exists gets it itself', answer: async () => true, to: 'shop.x' },
  {
    found: 'gets it while no node answers',
    answer: () => Promise.reject(new Error('offline')),
    to: 'shop.x',
  },
  { found: 'that nobody has may be a name', answer: async () => false, to: 'owner1234512' },
])('what is meant for an EOS account with a dot: one $found', async ({ answer, to }) => {
  cleanup();
  render(<Form chainType="EOS" />);
  hasAccount.mockImplementation(answer);
  getAddressFromDomain.mockResolvedValue(ens('owner1234512'));
  await type('shop.x');
  expect(heard).toHaveBeenLastCalledWith(to);
  expect(getAddressFromDomain).toHaveBeenCalledTimes(to === 'shop.x' ? 0 : 1);
  expect(info).not.toHaveBeenCalled();
});

test('an EOS account with a dot may be unknown to chain and services', async () => {
  cleanup();
  render(<Form chainType="EOS" />);
  hasAccount.mockResolvedValue(false);
  getAddressFromDomain.mockRejectedValue(new ENSResolveError());
  await type('team.alice');
  expect(heard).toHaveBeenLastCalledWith('team.alice');
  expect(info).not.toHaveBeenCalled();
});

test('what was found before a failure counts', async () => {
  getAddressFromDomain.mockResolvedValue(ens(ALICE));
  getInfo.mockRejectedValue(new Error('offline'));
  await type('alice.eth');
  expect(heard).toHaveBeenLastCalledWith(ALICE);
  expect(label()?.textContent).toBe('ENS');
  expect(info).not.toHaveBeenCalled();
});

test.each([
  ['a risk alone', 'alice.eth', [{ type: 'warning', message: 'careful' }], 'careful'],
  ['a name', 'alice.eth', [], `domainalice.ethaddress${ALICE}`],
  ['a name with hidden characters', 'ali\u200Bce.eth', [], `domainalice.ethaddress${ALICE}zwsp_text`],
  [
    'such a name with a risk',
    'ali\u200Bce.eth',
    [{ type: 'normal', message: 'known' }],
    `normalknownENSalice.eth${ALICE}zwsp_text`,
  ],
])('the bubble tells of %s', async (_case, text, risk, expected) => {
  getAddressFromDomain.mockResolvedValue(ens(ALICE));
  getInfo.mockResolvedValue(risk);
  await type(text);
  await waitFor(() => expect(showTip).toHaveBeenCalledOnce());
  const { container } = render(showTip.mock.lastCall?.[0].title);
  expect(container.textContent).toBe(expected);
});
