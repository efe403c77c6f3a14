import { Transaction } from 'ethers';
import { beforeEach, expect, it, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import { createIdentity } from '@/store/identityActions';
import type { FeeGear } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectWalletWithRelatedAddress } from '@/store/wallets/walletSelectors';
import { MAINNET_CONTRACT_ADDRESS } from './depositData';
import { sealDeposit, sign } from './depositSigning';
import { getPubkey, verifyIdentityWallet } from './eth2Wallet';

const app = vi.hoisted(() => ({
  parts: {} as Record<string, unknown>,
  gears: [] as Partial<FeeGear>[],
  askedPrice: 30e9,
}));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/chains/fees/feeGears', () => ({ getFeeGears: async () => ({ gears: app.gears }) }));
vi.mock('@/chains/ethereum/client', async (load) => ({
  ...(await load<object>()),
  createEthereumClient: () => ({
    getNonce: async () => 7,
    getEstimateGas: async () => 100001,
    getGasPrice: async () => toBN(app.askedPrice),
  }),
}));

let address = '';

beforeEach(async () => {
  Object.assign(app.parts, testKeyStore());
  startWalletStore();
  const spec = { chainType: 'ETHEREUM', network: 'MAINNET', mnemonic: PHRASE, path: "m/44'/60'/0'/0/0" };
  const labels = { name: '', password: PASSWORD, source: 'MNEMONIC', overwrite: false };
  const { id, ...wallet } = await legacyKeyStore.importWalletFromMnemonic({ ...spec, ...labels, segWit: '' });
  dispatch(createWallet({ wallet: { ...wallet, fileId: id }, network: mainnet }));
  address = selectAllWallets()[0]?.address ?? '';
});

it('makes the withdrawal key once, and again when its wallet was stored without it', async () => {
  await expect(getPubkey(address, 'wrong')).rejects.toThrow('password_incorrect');
  const key = await getPubkey(address, PASSWORD);
  expect(key).toMatch(/^[\da-f]{96}$/);
  expect(await getPubkey(address, 'not asked for')).toBe(key);

  for (const publicKey of ['', '0x']) {
    const [stored] = selectWalletWithRelatedAddress();
    if (!stored) throw new Error('no staking wallet');
    dispatch(createWallet({ wallet: { ...stored, publicKey }, network: mainnet }));
    expect(await getPubkey(address, PASSWORD)).toBe(key);
    expect(selectWalletWithRelatedAddress().map(({ publicKey }) => publicKey)).toEqual([key]);
  }
});

it('signs a deposit at the fastest fee, behind the payments that wait', async () => {
  app.gears = [
    { wait: 3, maxFeePerGas: '10', maxPriorityFeePerGas: '1' },
    { wait: 1, maxFeePerGas: '30000000000', maxPriorityFeePerGas: '2000000000' },
    { wait: 1, maxFeePerGas: '40', maxPriorityFeePerGas: '4' },
  ];
  const value = '1024000000000000000000';
  const bill = { address, amount: '1024', fee: '0.0017' };
  const request = {
    ...{ address: address.toLowerCase(), password: PASSWORD, data: '0xabcd', value, chainId: 1 },
    shown: sealDeposit(bill, 1),
  };
  const waiting = (nonce: number) =>
    createTx({
      ...{ chainType: 'ETHEREUM', chainId: 1, address, contractAddress: ADDRESS_ETH },
      ...{ direction: 'SEND', status: 'PENDING', txHash: `tx ${nonce}`, nonce },
    });

  dispatch(waiting(9));
  expect((await sign(request)).nonce).toBe(7);
  dispatch(waiting(7));
  const signed = await sign(request);
  expect(signed).toMatchObject({ nonce: 10, gas: '110002', fee: '3300060000000000', type: 2 });

  const tx = Transaction.from(`0x${signed.sign.replace(/^0x/, '')}`);
  expect(tx).toMatchObject({
    ...{ from: address, to: MAINNET_CONTRACT_ADDRESS, value: BigInt(value), data: '0xabcd', nonce: 10 },
    ...{ chainId: 1n, gasLimit: 110002n, maxFeePerGas: 30000000000n, maxPriorityFeePerGas: 2000000000n },
  });
  expect(signed.hash).toBe(tx.hash);

  const refuse = async (shown: Partial<typeof bill>, message: string) =>
    expect(sign({ ...request, shown: sealDeposit({ ...bill, ...shown }, 1) })).rejects.toThrow(message);
  app.askedPrice = 2e9;
  await refuse({}, 'excessive_feeData');
  app.askedPrice = 30e9;
  await refuse({ amount: '32' }, 'invalid_tx');
  await refuse({ fee: '0.0016' }, 'excessive_feeData');
  const { shown } = request;
  const elsewhere = { ...shown, input: { ...shown.input, chainId: '5' } };
  await expect(sign({ ...request, shown: elsewhere })).rejects.toThrow('invalid_tx');
});

it('asks for a backup before the wallet of an identity may stake', () => {
  const [imported] = selectAllWallets();
  if (!imported) throw new Error('no wallet');
  const own = { ...imported, source: 'NEW_IDENTITY' };
  const identity = { identifier: 'im', ipfsId: 'ipfs', name: 'Anna', email: '', quizPassed: false };
  dispatch(createIdentity({ ...identity, isBackup: false }));
  expect(() => verifyIdentityWallet(imported)).not.toThrow();

  dispatch(createWallet({ wallet: own, network: mainnet }));
  expect(() => verifyIdentityWallet(own)).toThrow();
  dispatch(createIdentity({ ...identity, isBackup: true }));
  expect(() => verifyIdentityWallet(own)).not.toThrow();
});
