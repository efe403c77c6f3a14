import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Text } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { SignFlowHandle } from '@/features/SignFlow/flowTypes';
import { typedDataHash } from '@/native/keyStore/chains/typedData';
import { analytics } from '@/services/analytics/analytics';
import { addressApi } from '@/services/api/address';
import { ALICE, BOB, bitcoin, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import type { Deed, Facts, Right } from '@/wallet/signer/facts/facts';
import { readMessageFacts } from '@/wallet/signer/facts/testFacts';
import type { Asker } from '@/wallet/signRequest/signRequest';
import { useSecurityGate } from './useSecurityGate';

const { isPersonalAddress } = vi.hoisted(() => ({
  isPersonalAddress: vi.fn<(address: string) => Promise<boolean>>(),
}));
vi.mock('@/chains/ethereum/client', async (load) => ({
  ...(await load<object>()),
  createEthereumClient: () => ({ isPersonalAddress }),
}));

const close = vi.fn();
const track = vi.spyOn(analytics, 'track').mockReturnValue();
const getInfo = vi.spyOn(addressApi, 'getInfo');
const checkWhitelist = vi.spyOn(addressApi, 'whitelistCheck');
beforeEach(() => {
  vi.clearAllMocks();
  getInfo.mockResolvedValue([]);
  checkWhitelist.mockResolvedValue([]);
  isPersonalAddress.mockResolvedValue(false);
  startWalletStore();
});

interface Props extends Facts {
  asker?: Asker;
  network?: typeof mainnet;
}

function Sheet({ asker, network = mainnet, ...facts }: Props) {
  const flow = { request: { options: { asker } }, network, close } as unknown as SignFlowHandle;
  return useSecurityGate(flow, facts) ?? <Text>preview</Text>;
}

const coin = { symbol: 'ETH', decimal: 18 };
const token = { symbol: 'USDC', decimal: 6, contract: USDC };
const pay = (to: string): Deed => ({ kind: 'payment', asset: coin, amount: '1', to });
const allow = (holder: string, more: Partial<Right> = {}): Deed => ({
  ...{ kind: 'right', holder, asset: token, amount: '5' },
  ...more,
});
const page = { host: 'shop.example' };
const press = (text: string) => act(async () => fireEvent.click(screen.getByText(text)));

test.each<[string, object[] | null, string, string?]>([
  ['an unlisted address', [], 'preview'],
  ['a failed look-up', null, 'preview'],
  ['a cleared address', [{ type: 'normal' }], 'address_is_reverted', 'confirm'],
  ['a risky address', [{ type: 'warning' }], 'address_need_confirm', 'confirm'],
  ['an unknown address', [{ type: 'unknown' }], 'lookup_security_recommend', 'confirm'],
  ['a blocked address', [{ type: 'block' }], 'address_is_block', 'understood'],
  [
    'several addresses, of which the worst counts,',
    [{ type: 'normal' }, { type: 'block' }, { type: 'warning' }],
    ...(['address_is_block', 'understood'] as const),
  ],
])('somebody has %s paid', async (_name, infos, text, button) => {
  if (infos) getInfo.mockResolvedValue(infos as never);
  else getInfo.mockRejectedValue(new Error('offline'));
  const view = render(<Sheet asker={{ host: '' }} deeds={[pay(BOB)]} />);
  expect(screen.queryByText('preview')).toBeNull();
  expect(await screen.findByText(text)).toBeTruthy();
  expect(track).toHaveBeenCalledTimes(button ? 1 : 0);
  expect(checkWhitelist).not.toHaveBeenCalled();
  if (!button) return;
  await press(button);
  const isBlocked = text === 'address_is_block';
  expect(screen.queryByText('preview') === null).toBe(isBlocked);
  expect(close).toHaveBeenCalledTimes(isBlocked ? 1 : 0);
  // A new fee asks nobody again.
  view.rerender(<Sheet asker={{ host: '' }} deeds={[pay(BOB)]} fee={{ amount: '2', asset: coin }} />);
  expect(screen.queryByText('preview') === null).toBe(isBlocked);
  expect(getInfo).toHaveBeenCalledTimes(1);
});

test('a warning names nobody but whom it is about', async () => {
  getInfo.mockImplementation(async (queries) =>
    queries.flatMap(({ address }) => (address === BOB ? { type: 'block' } : [])),
  );
  render(<Sheet asker={page} deeds={[pay(BOB), { kind: 'call', contract: USDC, data: '0x01' }]} />);
  expect(await screen.findByText(BOB)).toBeTruthy();
});

test('hundreds of addresses are looked up at once, and never one by one', async () => {
  getInfo.mockResolvedValue([{ type: 'warning' }]);
  const deeds = Array.from({ length: 300 }, (_, index) => pay(`0x${String(index).padStart(40, '0')}`));
  render(<Sheet asker={page} deeds={deeds} />);
  expect(await screen.findByText('address_need_confirm')).toBeTruthy();
  expect(getInfo).toHaveBeenCalledTimes(1);
});

test.each<[string, Props, string[], string[]]>([
  ['a payment of the own app', { deeds: [pay(BOB)] }, [], []],
  ['a message', { asker: page, deeds: [{ kind: 'message', text: 'hi' }] }, [], []],
  ['a form', { asker: page, deeds: [{ kind: 'message', text: 'to: Bob', named: [BOB] }] }, [BOB], []],
  [
    'an allowance together with a payment and a call',
    { asker: page, deeds: [pay(ALICE), allow(BOB), { kind: 'call', contract: USDC, data: '0x01' }] },
    [ALICE, BOB, USDC],
    [BOB],
  ],
  ['the end of an allowance', { asker: page, deeds: [allow(BOB, { amount: '0', isEnd: true })] }, [], []],
  [
    'an allowance that grows by nothing',
    { asker: page, deeds: [allow(BOB, { amount: '0', change: 'raise' })] },
    [BOB],
    [],
  ],
  [
    'the first piece of a collection',
    { asker: page, deeds: [allow(BOB, { amount: '0', asset: { ...token, decimal: null } })] },
    [BOB],
    [BOB],
  ],
  ['a right on another chain', { asker: page, deeds: [allow('1B')], network: bitcoin }, ['1B'], []],
  [
    'a new owner of the account',
    { asker: page, deeds: [{ kind: 'action', name: 'updateauth', rows: [], holders: [BOB] }] },
    [BOB],
    [],
  ],
])('who is looked up for %s', async (_name, props, addresses, spenders) => {
  render(<Sheet {...props} />);
  expect(await screen.findByText('preview')).toBeTruthy();
  const { caip2 } = props.network ?? mainnet;
  const toCalls = (list: string[]) =>
    list.length > 0 ? [[list.map((address) => ({ address, caip2 }))]] : [];
  expect(getInfo.mock.calls).toEqual(toCalls(addresses));
  expect(checkWhitelist.mock.calls).toEqual(toCalls(spenders));
});

test('a signed permit is looked up on the network that it names, wherever the wallet is', async () => {
  const typedData = {
    types: {
      EIP712Domain: [{ name: 'chainId', type: 'uint256' }],
      Permit: [
        { name: 'spender', type: 'address' },
        { name: 'value', type: 'uint256' },
      ],
    },
    primaryType: 'Permit',
    domain: { chainId: 424242 },
    message: { spender: BOB, value: '5' },
  };
  const message = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  const signParams = { chainType: 'ETHEREUM', address: ALICE, message, isHex: true };
  render(<Sheet asker={page} {...readMessageFacts(signParams, { typedData }, 'eth_signTypedData_v4')} />);
  expect(await screen.findByText('preview')).toBeTruthy();
  const queries = [{ address: BOB, caip2: 'eip155:424242' }];
  expect([getInfo, checkWhitelist].map(({ mock }) => mock.calls)).toEqual([[[queries]], [[queries]]]);
});

test.each([
  ['a contract', false, 2],
  ['a plain account', true, 3],
])('an allowance for %s that nobody knows needs all boxes ticked', async (_name, isPlain, boxCount) => {
  // A known spender beside it vouches for nobody, and nobody holds address 0.
  checkWhitelist.mockResolvedValue([true, false, false].map((inWhitelist) => ({ inWhitelist })));
  isPersonalAddress.mockImplementation(async (address) => isPlain || address !== BOB);
  render(<Sheet asker={page} deeds={[allow(ALICE), allow(BOB), allow(ADDRESS_ETH)]} />);

  const boxes = await screen.findAllByRole('checkbox');
  expect(boxes).toHaveLength(boxCount);
  expect(screen.queryAllByText(BOB)).toHaveLength(isPlain ? 1 : 0);
  for (const box of boxes) {
    await press('next');
    expect(screen.queryByText('preview')).toBeNull();
    await act(async () => fireEvent.click(box));
  }
  await press('next');
  if (isPlain) {
    expect(screen.queryByText('preview')).toBeNull();
    await waitFor(() => screen.getByText('terminate'));
    await act(async () => fireEvent.keyDown(document, { key: 'Escape' }));
    expect(screen.queryByText('preview')).toBeNull();
    expect(close).not.toHaveBeenCalled();
    await press('next');
    await waitFor(() => screen.getByText('terminate'));
    await press('terminate');
  }
  expect(close).toHaveBeenCalledTimes(isPlain ? 1 : 0);
  expect(screen.queryByText('preview') === null).toBe(isPlain);
});
