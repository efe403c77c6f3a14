import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ReceiverAddressInput, type ReceiverInputHandle } from './ReceiverAddressInput';

const app = vi.hoisted(() => ({
  toasts: [] as string[],
  asked: [] as string[],
  resolve: async (_name: string): Promise<string> => '',
}));
vi.mock('@/chains/eos/accounts', () => ({ hasAccount: async (name: string) => name === 'shop.x' }));
vi.mock('@/ui', () => ({ Toast: { info: (text: string) => app.toasts.push(text) } }));
vi.mock('@/services/api/address', () => ({
  addressApi: {
    getInfo: async (queries: { address: string }[]) => {
      const address = queries[0]?.address ?? '';
      app.asked.push(address);
      return [{ type: address === 'quiet1234512' ? 'nowatch' : 'warning', message: 'Take care' }];
    },
  },
}));
vi.mock('@/features/Transfer/receiver/resolveName', () => ({
  COIN_TYPES: { EOS: {} },
  getAddressFromDomain: async (name: string) => ({ address: await app.resolve(name), serviceName: 'NS' }),
}));

const mappings: [address: string, mappingAddress: string][] = [];
const categories: string[] = [];
const handle = createRef<ReceiverInputHandle>();
const show = (address: string) => (
  <ReceiverAddressInput
    ref={handle}
    chainType="EOS"
    address={address}
    testID="field"
    onMappingAddress={(mapping) => mappings.push([mapping.address, mapping.mappingAddress])}
    onMappingCategory={({ category }) => categories.push(category)}
  />
);
const type = (value: string) => fireEvent.change(screen.getByTestId('field'), { target: { value } });
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  vi.useFakeTimers();
  app.resolve = async () => {
    throw new Error('cant_resolve_address');
  };
  for (const list of [mappings, categories, app.toasts, app.asked]) list.length = 0;
});
afterEach(() => vi.useRealTimers());

it('reports the text once the user pauses, and at once when it is needed', async () => {
  render(show('alice1234512'));
  await wait(0);
  type(' bo ');
  await wait(999);
  type(' bob123451234 ');
  await wait(999);
  expect(mappings).toEqual([['alice1234512', 'alice1234512']]);
  await wait(1);
  expect(mappings[1]).toEqual([' bob123451234 ', 'bob123451234']);

  type('carol1234512');
  await act(async () => expect(await handle.current?.settle()).toBe('carol1234512'));
  await wait(2000);
  expect(mappings.slice(2)).toEqual([['carol1234512', 'carol1234512']]);
  expect(await handle.current?.settle()).toBe('carol1234512');
});

it('keeps what is typed while the owner hands back the former text', async () => {
  const { rerender } = render(show(''));
  type('alice');
  await wait(1000);
  type('alice1234512');
  rerender(show('alice'));
  expect(screen.getByTestId<HTMLInputElement>('field').value).toBe('alice1234512');
  rerender(show('bob123451234'));
  await wait(0);
  expect(mappings.at(-1)).toEqual(['bob123451234', 'bob123451234']);
});

it('looks names up, and drops the answer for a name that has been replaced', async () => {
  render(show('no.name'));
  await wait(0);
  expect(mappings).toEqual([['no.name', '']]);
  expect(app.toasts).toEqual(['cant_resolve_address']);

  let answer = (_address: string) => {};
  app.resolve = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  type('slow.name');
  await wait(1000);
  type('alice1234512');
  await wait(1000);
  answer('thief1234512');
  await wait(0);
  expect(mappings.at(-1)).toEqual(['alice1234512', 'alice1234512']);
});

it('answers what is typed while it looks a name up', async () => {
  render(show(''));
  let answer = (_address: string) => {};
  app.resolve = () => new Promise((resolve) => (answer = resolve));
  type('slow.name');
  const meant = handle.current?.settle();
  await wait(0);
  type('alice1234512');
  answer('thief1234512');
  await act(async () => expect(await meant).toBe('alice1234512'));
  expect(mappings.at(-1)).toEqual(['alice1234512', 'alice1234512']);
});

it('takes an account that exists for itself, whoever owns the name of the same spelling', async () => {
  app.resolve = async () => 'thief1234512';
  render(show('shop.x'));
  await wait(0);
  expect(mappings).toEqual([['shop.x', 'shop.x']]);
});

it('asks for the risk of addresses only', async () => {
  render(show('not an address'));
  await wait(0);
  type('quiet1234512');
  await wait(1000);
  type('alice1234512');
  await wait(1000);
  expect(categories).toEqual(['', '', 'warning']);
  expect(app.asked).toEqual(['quiet1234512', 'alice1234512']);
});
