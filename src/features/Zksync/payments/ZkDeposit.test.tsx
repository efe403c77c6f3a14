import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useImperativeHandle, useRef } from 'react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { AlertButton } from '@/platform/alertTypes';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import type { Tx } from '@/store/transactions/txRecord';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { keepRefused } from '@/wallet/senders/refusedPayments';
import { ZkDeposit } from './ZkDeposit';

const ETHER = `1${'0'.repeat(18)}`;
const deposit = { to: BOB, value: ETHER, data: '0x2d2da806' };

const prepareDeposit = vi.hoisted(() => vi.fn(async (_deposit: object) => ({ signParams: deposit })));
const app = vi.hoisted(() => ({ show: vi.fn(), showAlert: vi.fn(), nonce: 7, refusal: '' }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));
vi.mock('@/chains/ethereum/client', async (load) => ({
  ...(await load<object>()),
  createEthereumClient: () => ({ getNonce: async () => app.nonce, getTransaction: async () => null }),
}));
vi.mock('@/features/Transfer/useTransferWarning', () => ({
  useTransferWarning: () => ({ warning: null, checkWarningOnFirstTransaction: async () => true }),
}));
vi.mock('@/features/Transfer/fee/gearPreviews', () => ({
  FeePreviewEthereum({ ref }: { ref: React.Ref<object> }) {
    const fee = useRef({ followsEstimate: true, currentGas: 100_000, currentGasPrice: 5 }).current;
    const refresh = async () => void Object.assign(fee, { currentGasPrice: 10 });
    useImperativeHandle(ref, () => ({ feeOptions: () => fee, refresh }));
    return null;
  },
}));
vi.mock('@/wallet/signer/facts/readFacts', () => ({ readFacts: async () => ({ deeds: [] }) }));
vi.mock('./useZksyncPayment', () => ({ useZksyncPayment: () => ({ show: app.show }) }));
vi.mock('@/features/Zksync/SyncWalletWrapper', () => ({
  SyncWalletWrapper: {
    at: async () => ({
      getEthereumBalance: async () => `5${'0'.repeat(18)}`,
      async estimateDepositGas() {
        if (app.refusal) throw new Error(app.refusal);
        return '100000';
      },
      prepareDeposit,
    }),
  },
}));

/** The form takes no press while it is busy with the last one. */
async function press(): Promise<void> {
  const button = screen.getByTestId('deposit');
  await waitFor(() => expect(button.getAttribute('aria-busy')).not.toBe('true'));
  fireEvent.mouseDown(button);
  fireEvent.mouseUp(button);
  fireEvent.click(button);
}

function openForm(): void {
  startWalletStore();
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const payParams = {
    selectedWallet: selectWalletById(`ETHEREUM-${ALICE}`),
    selectedAssetToken: { id: 0, address: ADDRESS_ETH, symbol: 'ETH', decimal: 18 },
  };
  render(
    <Provider store={{ ...storeAccessor, subscribe: () => () => {} } as never}>
      <ZkDeposit {...({ payParams } as object)} />
    </Provider>,
  );
}

beforeEach(() => {
  for (const spy of [app.show, app.showAlert]) spy.mockReset();
  app.refusal = '';
});

test('what the contract refuses is told before the password, after what the form itself finds', async () => {
  app.refusal = 'execution reverted: paused';
  openForm();
  for (const [amount, problem] of [
    ['6', '$symbol_insufficient_balance ETH'],
    ['1', 'execution reverted: paused'],
  ] as const) {
    app.showAlert.mockReset();
    fireEvent.change(screen.getByTestId('amount'), { target: { value: amount } });
    await press();
    await waitFor(() => expect(app.showAlert).toHaveBeenCalledExactlyOnceWith(null, problem));
  }
  expect(app.show).not.toHaveBeenCalled();
});

test('a deposit pays the gas price of when Next is pressed', async () => {
  openForm();
  fireEvent.change(screen.getByTestId('amount'), { target: { value: '1' } });
  await press();
  await waitFor(() => expect(app.show).toHaveBeenCalledOnce());
  expect(prepareDeposit.mock.lastCall?.[0]).toMatchObject({ ethTxOptions: { gasPrice: '10' } });
});

test('a deposit that a node has refused, and may have made nonetheless, is made again only when the user wants it', async () => {
  openForm();
  fireEvent.change(screen.getByTestId('amount'), { target: { value: '1' } });

  const timestamp = Date.now() / 1000;
  const refused = { txHash: '0x1', address: ALICE, chainId: 1, nonce: 7, timestamp, rawSignParams: deposit };
  await keepRefused(refused as Tx);
  await press();
  await waitFor(() => expect(app.show).toHaveBeenCalledOnce());
  expect(app.showAlert).not.toHaveBeenCalled();

  app.nonce = 8;
  await press();
  await waitFor(() => expect(app.showAlert).toHaveBeenCalledOnce());
  expect(app.showAlert.mock.lastCall?.[1]).toBe('exist_the_same_transaction');
  expect(app.show).toHaveBeenCalledOnce();
  const buttons: AlertButton[] = app.showAlert.mock.lastCall?.[2] ?? [];
  buttons.at(-1)?.onPress?.();
  await waitFor(() => expect(app.show).toHaveBeenCalledTimes(2));
});
