import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createTx, deleteTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, SWITCH_CURRENT_WALLET } from '@/store/wallets/walletActions';
import { SpeedUpActionBar } from './SpeedUpActionBar';

const app = vi.hoisted(() => ({ sign: vi.fn() }));
vi.mock('@/chains/fees/feeGears', () => ({ feeGearsHub: { getFeeGears: () => Promise.reject() } }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignTransaction: app.sign },
}));

const send = (id: string, gwei: number, fields: Partial<Tx> = {}): Tx => ({
  id,
  txHash: `0x${id}`,
  chainType: 'ETHEREUM',
  chainId: 1,
  address: ALICE,
  counterparty: BOB,
  direction: 'SEND',
  status: 'PENDING',
  nonce: 7,
  timestamp: Date.now() / 1000 - 300,
  rawSignParams: { to: BOB, value: '5', nonce: 7, gas: '21000', gasPrice: `${gwei}000000000` },
  ...fields,
});
const payment = send('payment', 10, { speedTo: 'cancellation' });
const cancellation = send('cancellation', 20, { speedFrom: 'payment', counterparty: ALICE });
cancellation.rawSignParams = { ...cancellation.rawSignParams, to: ALICE, value: 0 };

beforeEach(() => {
  app.sign.mockReset();
  startWalletStore();
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  dispatch({ type: SWITCH_CURRENT_WALLET, payload: `ETHEREUM-${ALICE}` });
  dispatch(createTx([payment, cancellation]));
});

const makePage = () => (
  <Provider store={{ ...storeAccessor, subscribe: () => () => {} } as never}>
    <SpeedUpActionBar tx={payment} nonce={7} />
  </Provider>
);
const press = (testID: string) => {
  fireEvent.mouseDown(screen.getByTestId(testID));
  fireEvent.mouseUp(screen.getByTestId(testID));
  fireEvent.click(screen.getByTestId(testID));
};

test('what a cancelled payment offers to speed up is its cancellation', async () => {
  render(makePage());
  expect(screen.queryByTestId('cancelTx')).toBeNull();
  press('speedUpTx');
  expect(await screen.findByText('20 GWEI')).toBeTruthy();
  expect(screen.getByText('22.2 GWEI')).toBeTruthy();
  press('confirmSpeedUp');
  await waitFor(() => expect(app.sign).toHaveBeenCalled());
  expect(app.sign.mock.calls.map(([signParams]) => signParams)).toEqual([
    expect.objectContaining({ to: ALICE, value: 0, nonce: 7, gasPrice: '22200000000' }),
  ]);
});

test('a payment whose replacement has gone from the device offers nothing', () => {
  const { rerender } = render(makePage());
  expect(screen.getByTestId('speedUpTx')).toBeTruthy();
  dispatch(deleteTx('cancellation'));
  rerender(makePage());
  expect(screen.queryByTestId('speedUpTx')).toBeNull();
});

test('no signing sheet opens when the user leaves right after the answer', async () => {
  const { unmount } = render(makePage());
  press('speedUpTx');
  await screen.findByText('20 GWEI');
  press('confirmSpeedUp');
  unmount();
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(app.sign).not.toHaveBeenCalled();
});
