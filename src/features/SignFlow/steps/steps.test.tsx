import { act, fireEvent, render, screen } from '@testing-library/react';
import { View } from 'react-native';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { DECREASE_ALLOWANCE_METHOD_ID, INCREASE_ALLOWANCE_METHOD_ID } from '@/base/constants';
import { toBN } from '@/base/math';
import { decodeApproveData, encodeApproveData } from '@/chains/ethereum/callData';
import { storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import type { PromptOptions } from '@/ui/dialog/showPrompt';
import { UnexpectedSheet } from '@/ui/modal/TouchPause';
import { ApproveDetail } from './ApproveDetail';
import { handleBiometryAuthError } from './biometryErrors';
import { OnlineQRCode } from './OnlineQRCode';
import { PendingSelector } from './PendingSelector';
import { SignFlowConfirmButton } from './SignFlowConfirmButton';
import { StepFrame } from './StepFrame';
import { WalletPickList } from './WalletPickList';

type Buttons = { text: string; onPress?: () => void }[];

const { showPrompt, showAlert, info } = vi.hoisted(() => ({
  showPrompt: vi.fn<(options: PromptOptions) => void>(),
  showAlert: vi.fn<(title: null, text: string, buttons: Buttons) => void>(),
  info: vi.fn(),
}));
vi.mock('@/ui/dialog/showPrompt', () => ({ showPrompt }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { info } }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));

beforeEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
  startWalletStore();
});

test('on a sheet that opened unasked only the cross works before the user has seen what is new', async () => {
  vi.useFakeTimers();
  const pressed: string[] = [];
  const side = (content: string) => ({ content, action: () => pressed.push(content) });
  const step = (title: string) => (
    <UnexpectedSheet>
      <StepFrame key={title} header={{ title, left: side('close'), right: side('fingerprint') }} />
    </UnexpectedSheet>
  );
  const press = () => {
    for (const name of ['close', 'fingerprint']) fireEvent.click(screen.getByText(name));
    return [pressed.splice(0), screen.queryByTestId('touchPause') !== null];
  };
  const pass = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds));
  const { rerender } = render(step('loading'));
  await pass(700);
  expect(press()).toEqual([['close'], true]);
  await pass(100);
  expect(press()).toEqual([['close', 'fingerprint'], false]);
  rerender(step('payment'));
  await pass(400);
  expect(press()).toEqual([['close'], true]);
  await pass(100);
  expect(press()).toEqual([['close', 'fingerprint'], false]);
  vi.useRealTimers();
});

test('nothing is confirmed before its end has been on the screen, and what has been seen stays seen', () => {
  vi.useFakeTimers();
  const view = { height: 400, content: 1000 };
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return this.querySelector(':scope > [data-testid=deeds]') ? view.content : view.height;
  });
  const confirmed: string[] = [];
  const add = (name: string) => () => void confirmed.push(name);
  const step = (deeds: string) => (
    <StepFrame
      deeds={deeds}
      header={{ right: { content: 'password', action: add('password'), isConfirming: true } }}
      footer={<SignFlowConfirmButton title="next" onPress={add('next')} />}
    >
      <View testID="deeds" />
    </StepFrame>
  );
  const { rerender } = render(step('seven payments'));
  const list = screen.getByTestId('deeds').parentElement?.parentElement?.parentElement as HTMLElement;
  const press = (name: string) => {
    fireEvent.click(screen.getByText(name));
    fireEvent.scroll(list);
    return confirmed.splice(0);
  };
  const pause = () => act(() => vi.advanceTimersByTime(600));
  pause();

  expect([press('next'), list.scrollTop]).toEqual([[], 360]);
  // A double tap doesn't get past what comes up.
  expect([press('password'), list.scrollTop]).toEqual([[], 360]);
  pause();
  expect([press('password'), list.scrollTop]).toEqual([[], 720]);
  pause();
  expect([...press('password'), ...press('next')]).toEqual(['password', 'next']);

  // A longer fee, and a step that has covered this one.
  Object.assign(view, { content: 1300 });
  rerender(step('seven payments'));
  expect(press('next')).toEqual(['next']);
  rerender(step('another payment'));
  expect(press('next')).toEqual([]);
  Object.assign(view, { height: 0, content: 0 });
  rerender(step('another payment'));
  pause();
  Object.assign(view, { height: 400, content: 1600 });
  expect(press('next')).toEqual([]);

  // Of a payment that fits, only the room below the last line is missing.
  pause();
  list.scrollTop = 0;
  fireEvent.scroll(list);
  Object.assign(view, { content: 418 });
  rerender(step('one payment'));
  expect(press('next')).toEqual(['next']);
  vi.useRealTimers();
});

const approval = encodeApproveData(BOB, toBN(1));
const renderApproval = (methodId: string, decimal?: number) => {
  const data = approval.replace(/^0x.{8}/, methodId);
  const onChangeData = vi.fn<(data: string) => void>();
  const props = { data, originData: data, symbol: 'USDC', decimal, onChangeData, handleCancel: () => {} };
  render(<ApproveDetail {...props} />);
  return onChangeData;
};

test('a changed allowance is an approval in whole base units, or refused', () => {
  const onChangeData = renderApproval(INCREASE_ALLOWANCE_METHOD_ID, 6);
  fireEvent.click(screen.getByRole('button', { name: /change_allowance_amount/ }));
  const enter = (text: string) => showPrompt.mock.lastCall?.[0].onConfirm?.(text);

  for (const text of ['abc', '-1', '', '1e75', '9'.repeat(30), '1,234']) enter(text);
  expect(info).toHaveBeenCalledTimes(6);
  expect(info).toHaveBeenLastCalledWith('ambiguous_$amount 1,234');
  expect(onChangeData).not.toHaveBeenCalled();

  for (const text of ['5', '12.5', '0.0000019']) enter(text);
  expect(onChangeData.mock.calls.map(([data]) => Number(decodeApproveData(data)?.value))).toEqual([
    5_000_000, 12_500_000, 1,
  ]);
  expect(onChangeData.mock.lastCall?.[0]).toBe(encodeApproveData(BOB, toBN(1)));
});

test.each([
  ['a decrease, which would become a grant', DECREASE_ALLOWANCE_METHOD_ID, 6],
  ['an amount without known decimals', INCREASE_ALLOWANCE_METHOD_ID, undefined],
])('%s can not be changed', (_case, methodId, decimal) => {
  renderApproval(methodId, decimal);
  expect(screen.queryByRole('button', { name: /change_allowance_amount/ })).toBeNull();
});

test('a pending transaction is sped up unless the user chooses to queue', () => {
  const choices = { onSpeedTx: vi.fn(), onIncreaseNonce: vi.fn(), handleCancel: () => {} };
  render(<PendingSelector nonce={0} {...choices} />);
  fireEvent.click(screen.getByText('next'));
  fireEvent.click(screen.getByText('continue_send'));
  fireEvent.click(screen.getByText('next'));
  expect(choices.onSpeedTx).toHaveBeenCalledOnce();
  expect(choices.onIncreaseNonce).toHaveBeenCalledOnce();
});

test('wallets without the token come last and can not be chosen', () => {
  for (const [name, address] of [['empty', ALICE] as const, ['full', BOB] as const]) {
    storeAccessor.dispatch(
      createWallet({ wallet: { chainType: 'ETHEREUM', address, name }, network: mainnet }),
    );
  }
  const token = { chainType: 'ETHEREUM', chainId: 1, address: USDC, symbol: 'USDC', decimal: 6 } as const;
  storeAccessor.dispatch(createAssetToken({ ...token, walletAddress: BOB, balance: '2500000' }));
  const onSwitch = vi.fn();
  const store = { ...storeAccessor, subscribe: () => () => {} } as unknown as Store;
  render(
    <Provider store={store}>
      <WalletPickList data={selectAllWallets()} tokenAddress={USDC} chainId={1} onSwitch={onSwitch} />
    </Provider>,
  );
  expect(screen.getAllByText(/^(full|empty|amount|no_asset)/).map(({ textContent }) => textContent)).toEqual([
    'full',
    'amount: 2.5 USDC',
    'empty',
    'no_asset',
  ]);
  fireEvent.click(screen.getByText('empty'));
  expect(onSwitch).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('full'));
  expect(onSwitch.mock.lastCall).toMatchObject([{ name: 'full' }, { symbol: 'USDC' }]);
});

test('a request too long for a QR code tells so in place of the code', () => {
  render(<OnlineQRCode schemeString={'x'.repeat(5000)} handleConfirm={() => {}} handleCancel={() => {}} />);
  expect(screen.getByText(/^generating_qrcode_error ./)).toBeTruthy();
  expect(screen.queryByText('open_offline_wallet_to_sign')).toBeNull();
});

test.each([
  ['biometrics_auth_failed', 'ETHEREUM', 'biometrics_auth_failed_pls_use_password', ['cancel', 'password']],
  ['biometrics_cancel', 'ETHEREUM', 'confirm_to_exit', ['password', 'close']],
  ['biometrics_timeout', 'EOS', 'biometrics_timeout_pls_restart', ['close']],
  ['biometrics_timeout', 'ETHEREUM', 'biometrics_timeout', ['cancel', 'password']],
] as const)('%s on %s asks "%s"', async (message, chainType, text, answers) => {
  const calls: string[] = [];
  const wallet = { id: 'x', chainType, address: ALICE, networkConfig: { currentId: null } };
  const note = (call: string) => () => void calls.push(call);
  handleBiometryAuthError(new Error(message), note('password'), note('close'), wallet);
  const [, shown, buttons = []] = showAlert.mock.lastCall ?? [];
  expect(shown).toBe(text);
  await act(async () => {
    for (const { onPress = note('cancel') } of buttons) onPress();
  });
  expect(calls).toEqual(answers);
});
