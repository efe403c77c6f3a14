import { beforeEach, expect, it, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { fromUnitToDecimal } from '@/base/format/numbers';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { getEOSCreation, registerEosAccountByEth } from './registration';

const app = vi.hoisted(() => ({
  ULMET_ADDRESS: 'ulmet',
  getCreationByEth: vi.fn(),
  sign: vi.fn(),
  transferSend: vi.fn(),
  info: vi.fn(),
  refresh: vi.fn((_tokens: { id: string }[]) => async () => {}),
}));
vi.mock('@/base/buildConfig', async (load) => ({ ...(await load<object>()), ULMET_ADDRESS: 'ulmet' }));
vi.mock('@/services/api/eos', () => ({ eosApi: app }));
vi.mock('@/ui', () => ({ Toast: { info: app.info } }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignTransaction: app.sign, holdSheet: () => async () => {} },
}));
vi.mock('@/wallet/tokens/tokenActions', () => ({ updateBatchAssetTokenBalanceChunk: app.refresh }));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: app.transferSend }));

const payer = { chainType: 'ETHEREUM', address: ALICE } as WalletRecord;
const creation = {
  address: payer.address,
  receiverAddress: '0x00000000000000000000000000000000000e0511',
  needEth: 0.01,
  gas: 60_000,
  quota: 1000,
  freeCreation: false,
};

beforeEach(() => {
  vi.clearAllMocks();
  app.sign.mockResolvedValue(undefined);
  startWalletStore();
  dispatch(createWallet({ wallet: payer, network: mainnet }));
});

async function register({
  wallet = payer,
  chainId = 1 as string | number,
  terms = {},
  balances = {} as Record<string, string>,
} = {}) {
  for (const [address, units] of Object.entries(balances)) {
    const token = { address, symbol: 'ETH', decimal: 18, balance: fromUnitToDecimal(units, 18).toFixed() };
    dispatch(createAssetToken({ chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE, ...token }));
  }
  const [onError, onSuccess] = [vi.fn(), vi.fn()];
  const account = { accountName: 'alice1234512', ownerKey: 'EOS7', activeKey: 'EOS7' };
  await registerEosAccountByEth(wallet, chainId, {
    ...account,
    creation: { ...creation, ...terms },
    onError,
    onSuccess,
  });
  const [signParams, , options] = (app.sign.mock.lastCall ?? []) as [object?, object?, SignFlowOptions?];
  return { signParams, options, onSuccess, problem: onError.mock.lastCall?.[0].message };
}

it.each([
  ['more ether than the price', { [ADDRESS_ETH]: '0.02' }, {}, '10000000000000000'],
  ['enough ULMET', { [ADDRESS_ETH]: '0.001', ulmet: '1000' }, {}, '0'],
  ['too little ULMET', { [ADDRESS_ETH]: '0.02', ulmet: '999' }, {}, '10000000000000000'],
  [
    'ULMET that counts for nothing',
    { [ADDRESS_ETH]: '1', ulmet: '5000' },
    { freeCreation: true },
    '10000000000000000',
  ],
])('pays for an account with %s', async (_, balances, terms, value) => {
  const { signParams, problem } = await register({ balances, terms });
  expect(problem).toBeUndefined();
  const data = `0x${Buffer.from('alice1234512-EOS7-EOS7').toString('hex')}`;
  expect(signParams).toMatchObject({ chainId: 1, to: creation.receiverAddress, value, data, gas: 60_000 });
});

it.each([
  ['need_switch_wallet_because_of_balance', { balances: { [ADDRESS_ETH]: '0.01' } }],
  ['need_switch_wallet_because_of_balance', { balances: { ulmet: '5000' } }],
  ['wrong_chainid_switch_to_mainnet', { chainId: 5 }],
  ['need_to_switch_to_eth_wallet_to_register', { wallet: { ...payer, chainType: 'TRON' } as WalletRecord }],
])('refuses with %s', async (problem, circumstances) => {
  expect(await register(circumstances)).toMatchObject({ problem, signParams: undefined });
});

it('looks at the balance again before it calls anybody too poor', async () => {
  app.refresh.mockImplementationOnce((tokens: { id: string }[]) => async () => {
    for (const { id } of tokens) dispatch(updateAssetToken([{ id, balance: '20000000000000000' }]));
  });
  const { problem, signParams } = await register({ balances: { [ADDRESS_ETH]: '0.01' } });
  expect(problem).toBeUndefined();
  expect(signParams).toMatchObject({ value: '10000000000000000' });
});

it('counts a payment as made that may have arrived, and no other failed one', async () => {
  const { options, onSuccess } = await register({ balances: { [ADDRESS_ETH]: '1' } });
  const signed = { chainType: 'ETHEREUM' } as const;
  app.transferSend.mockRejectedValueOnce({ message: 'refused' });
  await options?.onSignComplete?.({}, signed);
  expect(onSuccess).not.toHaveBeenCalled();
  expect(app.info).toHaveBeenCalledWith('refused');

  app.transferSend.mockRejectedValueOnce({ message: 'no answer', isUnknown: true });
  await options?.onSignComplete?.({ hash: '0xsigned' }, { ...signed, nonce: 7 });
  await options?.onSignComplete?.({}, signed);
  expect(onSuccess.mock.calls).toEqual([[{ payer: payer.address, nonce: 7, txHash: '0xsigned' }]]);
  expect(app.transferSend).toHaveBeenCalledTimes(2);
});

it('takes only terms that can be paid', async () => {
  const ask = () => getEOSCreation({ address: payer.address });
  app.getCreationByEth.mockResolvedValue({ ...creation, address: '0xother' });
  expect(await ask()).toEqual(creation);
  for (const wrong of [{ needEth: -1 }, { receiverAddress: 'alice' }, { gas: 'all' }]) {
    app.getCreationByEth.mockResolvedValue({ ...creation, ...wrong });
    expect(await ask()).toBeUndefined();
  }
  app.getCreationByEth.mockRejectedValue(new Error('network_request_failed'));
  expect(await ask()).toBeUndefined();
});
