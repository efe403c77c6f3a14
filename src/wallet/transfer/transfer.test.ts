import { beforeEach, expect, test, vi } from 'vitest';
import { genAccountId } from '@/base/caip2';
import { ADDRESS_BTC, ADDRESS_ETH } from '@/base/constants';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { providerRegistry } from '@/chains/providers/providers';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateSourceData } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, bitcoin, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { sendSignedTx } from '@/wallet/senders/SendDispatcher';
import type { SendParams } from '@/wallet/senders/sendParams';
import { transferSend } from '@/wallet/transfer/transferSend';
import { getWalletAndAssetToken, handleTransferSend } from './transfer';

const { alerts, events, steps, visited } = vi.hoisted(() => ({
  alerts: [] as unknown[],
  events: {} as Record<string, Record<string, unknown> | undefined>,
  steps: [] as string[],
  visited: [] as { screen: string; passProps: { payParams: object } }[],
}));

vi.mock('@/wallet/senders/SendDispatcher', () => ({ sendSignedTx: vi.fn() }));
vi.mock('@/wallet/transfer/accountHistoryToast', () => ({
  navigate2EthAccountHistory: () => steps.push('history toast'),
}));
vi.mock('@/ui/toast/Toast', () => ({
  Toast: {
    loading(text: string) {
      steps.push(text);
      return { hide: async () => void steps.push('hidden') };
    },
  },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: (...alert: unknown[]) => alerts.push(alert) }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigate: (target: never) => visited.push(target) },
}));
vi.mock('@/services/analytics/analytics', () => ({
  track: (name: string, params: Record<string, unknown>) => {
    events[name] = params;
  },
}));

const SATOSHI = '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu';

beforeEach(() => {
  startWalletStore();
  for (const list of [alerts, steps, visited]) list.length = 0;
  for (const name of Object.keys(events)) delete events[name];
  dispatch(
    createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE, source: 'MNEMONIC' }, network: mainnet }),
  );
  dispatch(createWallet({ wallet: { chainType: 'BITCOIN', address: SATOSHI }, network: bitcoin }));
  const token = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  dispatch(createAssetToken({ ...token, address: USDC, symbol: 'USDC', decimal: 6 }));
  for (const address of [ADDRESS_BTC, 'omni_31']) {
    const coin = { chainType: 'BITCOIN', chainId: 0, walletAddress: SATOSHI } as const;
    dispatch(createAssetToken({ ...coin, address, symbol: 'X', decimal: 8 }));
  }
});

const request = {
  chainType: 'ETHEREUM',
  chainId: 1,
  contractAddress: USDC,
  from: ALICE,
  pageFrom: 'Token',
} as const;

test.each([
  ['TransferEthereum', { decimal: 18, from: ALICE.toLowerCase() }, { decimal: 6, from: ALICE }],
  ['TransferBitcoin', { chainType: 'BITCOIN', chainId: 0, contractAddress: ADDRESS_BTC, from: SATOSHI }, {}],
  [
    'TransferBitcoinOmni',
    { chainType: 'BITCOIN', chainId: 0, contractAddress: 'omni_31', from: SATOSHI },
    {},
  ],
] as const)('a request opens %s with what the wallet knows', (screen, fields, payParams) => {
  handleTransferSend({ ...request, to: BOB, ...fields });
  expect(visited).toMatchObject([{ screen, passProps: { payParams: { to: BOB, ...payParams } } }]);
  expect(visited[0]?.passProps.payParams).not.toHaveProperty('pageFrom');
  expect(events.transfer_send_form).toMatchObject({ from: 'Token', actionType: 'view' });
});

test('a wallet of another chain type than the current one pays on its own network', () => {
  handleTransferSend({
    ...request,
    chainType: 'BITCOIN',
    chainId: 0,
    contractAddress: ADDRESS_BTC,
    from: SATOSHI,
  });
  expect(providerRegistry.btc.rpcUrl).toBe(bitcoin.selectedRpc);
});

test.each([
  ['can_not_find_wallet', { from: BOB }],
  ['can_not_find_asset', { contractAddress: BOB }],
  ['network_not_match', { chainId: 137, contractAddress: ADDRESS_ETH }],
])('a request that cannot be met ends with "%s"', (text, fields) => {
  const coin = { chainType: 'ETHEREUM', chainId: 137, walletAddress: ALICE, address: ADDRESS_ETH } as const;
  dispatch(createAssetToken({ ...coin, symbol: 'MATIC', decimal: 18 }));
  handleTransferSend({ ...request, ...fields });
  expect([alerts, visited]).toEqual([[['', text]], []]);
});

test('the backend’s list stands in for a token that the wallet does not hold, where that is enough', () => {
  const listed = { address: BOB.toLowerCase(), symbol: 'DAI' };
  dispatch(updateSourceData(genAccountId('eip155:1', ALICE), [listed] as never[]));
  expect(() => getWalletAndAssetToken(1, 'ETHEREUM', BOB, ALICE)).toThrow('can_not_find_asset');
  expect(getWalletAndAssetToken(1, 'ETHEREUM', BOB, ALICE, true).selectedAssetToken).toMatchObject(listed);
});

const payment: SendParams = {
  chainType: 'ETHEREUM',
  from: ALICE,
  value: '1500000',
  decimal: 6,
  gas: 21000,
  gasPrice: 1e9,
  mode: 'dapp',
  dappUrl: 'https://dapp.example',
};

test('a sent payment is reported in whole units, after the loading toast is gone', async () => {
  vi.mocked(sendSignedTx).mockResolvedValueOnce('0xhash');
  expect(await transferSend({ sign: '0x', hash: '0xhash' }, payment)).toBe('0xhash');
  expect(steps).toEqual(['sending', 'hidden', 'history toast']);
  const report = {
    amount: 1.5,
    gasfee: '0.000021',
    source: 'MNEMONIC',
    referrer: 'app',
    mode: 'dapp',
    is_speed: 0,
  };
  expect(events.transfer_send_success).toMatchObject({ ...report, caip2: 'eip155:1' });
  expect(events.approve_modal_click).toBeUndefined();
});

test('a sent approval stays sent, also when it cannot be reported', async () => {
  vi.mocked(sendSignedTx).mockResolvedValueOnce('0xhash');
  const approval = { ...payment, data: encodeApproveData(BOB, '0x1'), decimal: Number.NaN };
  expect(await transferSend({ sign: '0x' }, approval)).toBe('0xhash');
  expect([events.transfer_send_success, events.transfer_send_fail]).toMatchObject([
    { mode: 'allowance' },
    undefined,
  ]);
});

test('a failed approval is reported with its reason, and reaches the caller as it is', async () => {
  const error = { message: 'server: nonce too low', key: 'nonce_too_low', isUnknown: false };
  vi.mocked(sendSignedTx).mockRejectedValueOnce(error);
  const approval = { ...payment, data: encodeApproveData(BOB, '0x1e8480') };
  await expect(transferSend({ sign: '0x' }, approval)).rejects.toBe(error);
  expect(steps).toEqual(['sending', 'hidden']);
  expect(events.transfer_send_fail).toMatchObject({ mode: 'allowance', message: 'nonce_too_low' });
  expect(events.approve_modal_click).toMatchObject({
    requester: 'https://dapp.example',
    spender: BOB,
    allowance: 2,
    message: 'nonce_too_low',
  });
});

test.each([
  ['BITCOIN', '150000000', 1.5],
  ['COSMOS', '1500000', 1.5],
  ['TEZOS', 'all', 0],
  ['TRON', '1.5', 1.5],
] as const)('on %s an amount of %s counts as %d', async (chainType, amount, number) => {
  vi.mocked(sendSignedTx).mockResolvedValueOnce('hash');
  await transferSend({ sign: '' }, { chainType, from: 'nobody', amount });
  expect(events.transfer_send_success).toMatchObject({ amount: number, source: '', gasfee: '0' });
});
