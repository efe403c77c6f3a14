/*
 * Drives the whole receive screen through its controls and checks what the user gets: the text
 * shown, the text copied and the content of the QR code. Clipboard, prompt, token selector, alert
 * and navigation share one object of mocks, and a test plays the user's part by calling the
 * callbacks that the screen handed to the latest mock call. Time is faked, because the amount
 * prompt opens only after a delay.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { readQRCode } from '@/features/Common/testQRCode';
import type { TokenSelectorParams } from '@/features/sheets/tokenSelector/TokenSelectorModal';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { startWalletStore, USDC } from '@/store/wallets/testStore';
import type { PromptOptions } from '@/ui/dialog/showPrompt';
import { WalletReceive } from './WalletReceive';

/**
 * Hoisted, because `vi.mock` calls are moved above the imports and their factories need this
 * object by then. It stands in for several modules at once, each of which finds its exported names
 * in it.
 */
const app = vi.hoisted(() => ({
  setString: vi.fn(),
  showPrompt: vi.fn<(options: PromptOptions) => void>(),
  showTokenSelector: vi.fn<(params: TokenSelectorParams) => void>(),
  pop: vi.fn(),
  replace: vi.fn(),
  // Answers as if the token sheet were on top, so a confirmed amount takes the branch that pops
  // it.
  getCurrentScreenName: () => 'TokenSelectorModal',
  showAlert: vi.fn(),
}));
vi.mock('@/platform/clipboard', () => app);
vi.mock('@/ui/dialog/showPrompt', () => app);
vi.mock('@/features/sheets/tokenSelector/TokenSelectorModal', () => app);
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/ui/dialog/showAlert', () => app);

beforeEach(() => {
  vi.useFakeTimers();
  // Forgets earlier calls, so that `lastCall` and `toHaveBeenCalledOnce` see the current test
  // alone.
  vi.clearAllMocks();
  startWalletStore();
});

const ADDRESS = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
const SEGWIT = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';
const SUB_ADDRESS = '3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy';
/**
 * The prefix with its colon has 12 characters, so `CASH.slice(12)` is the same address without it.
 */
const CASH = 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
/**
 * The same address as `CASH`, in the legacy form.
 */
const LEGACY = '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu';

/**
 * The cast lets a test name just the fields it depends on; the others are undefined at run time.
 */
const token = (fields: Partial<AssetTokenRecord>) => fields as AssetTokenRecord;
const ether = token({ address: '0x', chainId: 1, decimal: 18, isMain: true, symbol: 'ETH' });
const usdc = token({ address: USDC, chainId: 1, decimal: 6, symbol: 'USDC' });
const bitcoin = token({ address: 'BTC', chainId: 0, decimal: 8, isMain: true, symbol: 'BTC' });

/**
 * `more` is spread last, so it can replace the default `source` as well as add fields.
 */
const walletOf = (chainType: ChainType, address: string, more = {}) =>
  ({ id: `${chainType}-${address}`, chainType, address, source: 'MNEMONIC', ...more }) as WalletRecord;

const makeScreen = (params: object) => (
  <WalletReceive route={{ key: 'own', name: 'WalletReceive', params }} />
);
const open = (params: object) => render(makeScreen(params));

/**
 * `copyText` itself runs; the mock sits below it, at the clipboard. The result is read straight
 * after the click with nothing awaited, so `setString` has to be reached synchronously.
 */
const copy = () => {
  fireEvent.click(screen.getByLabelText('copy'));
  return app.setString.mock.lastCall?.[0];
};

/**
 * One second covers the 300 ms before the prompt, and `act` applies the state changes that the
 * timers cause.
 */
const wait = () => act(() => vi.advanceTimersByTime(1000));

function choose(option: string) {
  fireEvent.click(screen.getByTestId('showMore'));
  fireEvent.click(screen.getByLabelText(option));
  wait();
}

/**
 * Stands for a tap in the token selector, then lets the delay pass so that `enter` finds the new
 * prompt.
 */
function pick(picked: AssetTokenRecord) {
  app.showTokenSelector.mock.lastCall?.[0].onSelected(picked);
  wait();
}

const enter = (amount: string) => act(() => app.showPrompt.mock.lastCall?.[0].onConfirm?.(amount));

test.each<[ChainType, string, string?]>([
  ['ETHEREUM', ADDRESS.toLowerCase(), ADDRESS],
  ['BITCOIN', SEGWIT],
  ['LITECOIN', 'ltc1qg42tkwuuxefutzxezdkdel39gfstuap288mfea'],
  ['BITCOINCASH', CASH.slice(12), CASH],
  ['EOS', 'velmora12345'],
  ['TRON', 'TJRabPrwbZy45sbavfcjinPJC18kjpRTv8'],
  ['COSMOS', 'cosmos19rl4cm2hmr8afy4kldpxz3fka4jguq0auqdal4'],
  [
    'NERVOS',
    'ckb1qzda0cr08m85hc8jlnfp3zer7xulejywt49kt2rr0vthywaa50xwsqdnnw7qkdnnclfkg59uzn8umtfd2kwxceqxwquc4',
  ],
  ['KUSAMA', 'HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74F'],
  ['POLKADOT', '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5'],
  ['FILECOIN', 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za'],
  ['TEZOS', 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb'],
])('an address of %s is shown, copied and coded in full', (chainType, address, text = address) => {
  open({ selectedWallet: walletOf(chainType, address) });
  expect(screen.getByText(text)).toBeTruthy();
  expect(copy()).toBe(text);
  // The Ethereum code carries the address as stored, here in lower case, while the text has
  // checksum casing. The other chains have the same text in both places, including the prefix that
  // Bitcoin Cash gains.
  expect(readQRCode()).toBe(chainType === 'ETHEREUM' ? address : text);
});

// The value counts the token's smallest unit: 1.5 with 18 decimals becomes 1500000000000000000,
// and 0.000001 with 6 becomes 1. Zero still makes a request, since the text "0" is truthy.
test.each([
  [ether, '1.5', `ethereum:${ADDRESS}@1?decimal=18&value=1500000000000000000`],
  [usdc, '0.000001', `ethereum:${ADDRESS}@1?contractAddress=${USDC}&decimal=6&value=1`],
  [ether, '0', `ethereum:${ADDRESS}@1?decimal=18&value=0`],
])('on Ethereum a token is picked together with its amount: %o, %s', (picked, amount, code) => {
  open({ selectedWallet: walletOf('ETHEREUM', ADDRESS) });
  choose('select_token_amount');
  pick(picked);
  // A picked token alone changes nothing: the code stays the bare address until an amount is
  // confirmed.
  expect(readQRCode()).toBe(ADDRESS);
  enter(amount);
  expect(readQRCode()).toBe(code);
  expect(screen.getByTestId('askedAmount').textContent).toBe(`receive ${amount} ${picked.symbol}`);
  expect(app.pop).toHaveBeenCalledOnce();

  // Neither a token without an amount nor a wrong amount changes the request.
  pick(picked === ether ? usdc : ether);
  expect(readQRCode()).toBe(code);
  enter('5 apples');
  expect(app.showAlert).toHaveBeenCalledWith(null, 'invalid_receive_amount');
  expect(readQRCode()).toBe(code);
});

test('the request of a Bitcoin wallet goes to the address in view', () => {
  const selectedWallet = walletOf('BITCOIN', SEGWIT, { externalAddress: { address: SUB_ADDRESS } });
  // The token is known from the start, so the sheet offers `receive_amount` and no selector comes
  // in between.
  open({ selectedWallet, selectedAssetToken: bitcoin, receivedToken: bitcoin });
  choose('receive_amount');
  enter('0.5');
  expect(readQRCode()).toBe(`bitcoin:${SEGWIT}?amount=0.5`);
  choose('sub_address');
  // Address and amount are separate states, so the 0.5 survives the switch and only the target
  // moves. The copied text is the address without the amount.
  expect([readQRCode(), copy()]).toEqual([`bitcoin:${SUB_ADDRESS}?amount=0.5`, SUB_ADDRESS]);
  choose('main_address');
  expect([readQRCode(), copy()]).toEqual([`bitcoin:${SEGWIT}?amount=0.5`, SEGWIT]);
});

test('the code and the copy follow the form of a Bitcoin Cash address in view', () => {
  open({ selectedWallet: walletOf('BITCOINCASH', CASH) });
  // Climbs from the text to the scrolling element around the pages, so another level of nesting in
  // the tabs needs another step here.
  const pages = screen.getByText(LEGACY).parentElement?.parentElement?.parentElement?.parentElement;
  Object.defineProperty(pages, 'scrollLeft', { value: 375 });
  fireEvent.scroll(pages as Element);
  wait();
  expect([readQRCode(), copy()]).toEqual([LEGACY, LEGACY]);
});

test('a screen that is opened again for another wallet forgets the first one', () => {
  const first = { selectedWallet: walletOf('ETHEREUM', ADDRESS), receivedToken: ether };
  const { rerender } = open(first);
  choose('receive_amount');
  enter('3');
  // The route key stays the same, so the new params alone have to make the screen start over.
  // Otherwise the first address and the 3 ETH would live on in its state.
  rerender(makeScreen({ selectedWallet: walletOf('BITCOIN', SEGWIT), selectedAssetToken: bitcoin }));
  expect([readQRCode(), copy()]).toEqual([SEGWIT, SEGWIT]);
});

test.each([
  [
    'an Omni token',
    { selectedWallet: walletOf('BITCOIN', SEGWIT), selectedAssetToken: { address: 'omni_31' } },
  ],
  ['a zkSync account', { selectedWallet: walletOf('ETHEREUM', ADDRESS), isZkSync: true }],
])('no amount can be asked for %s', (_, params) => {
  open(params);
  expect(screen.queryByTestId('showMore')).toBeNull();
});

test('an identity that is not backed up is asked to do so before it is paid', () => {
  open({ selectedWallet: walletOf('ETHEREUM', ADDRESS, { source: 'NEW_IDENTITY' }) });
  // The text on the page is shortened until the wallet is backed up, so a search for the full
  // address finds nothing.
  expect(screen.queryByText(ADDRESS)).toBeNull();
  fireEvent.click(screen.getByText('backup_now'));
  expect(app.replace).toHaveBeenCalledWith({ screen: 'IdentityWalletManage' });
  expect(app.pop).not.toHaveBeenCalled();
});
