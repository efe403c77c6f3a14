import { beforeEach, expect, test } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { buildTransferData } from '@/chains/ethereum/client';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, polygon, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions, SignMode } from '@/wallet/signRequest/signRequest';
import { normalizeEthereumSignParams } from './ethereumParams';

const coin = { symbol: 'MATIC', decimals: 18 };

beforeEach(() => {
  startWalletStore([mainnet, { ...polygon, nativeCurrency: coin } as NetworkRecord]);
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const owner = { chainType: 'ETHEREUM' as const, chainId: 1, walletAddress: ALICE };
  dispatch(
    createAssetToken([
      { ...owner, address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, isMain: true },
      { ...owner, address: USDC, symbol: 'USDC', decimal: 6 },
    ]),
  );
});

function normalize(fields: object, preview: object = {}, mode: SignMode = 'onlineTransaction') {
  const signParams = { chainType: 'ETHEREUM', chainId: 1, ...fields } as TransactionParams<'ETHEREUM'>;
  const previewParams: PreviewParams = { from: ALICE, ...preview };
  const options: SignFlowOptions = { skipValidFields: ['memo'] };
  normalizeEthereumSignParams(mode, signParams, previewParams, options);
  return { signParams, previewParams, skipped: options.skipValidFields };
}

const transfer = buildTransferData(BOB, '5', 6);

test.each([transfer, transfer.toUpperCase().replace('0X', '0x')])(
  'a token transfer shows its receiver and amount and signs the call',
  (data) => {
    const { signParams, previewParams, skipped } = normalize({ to: USDC.slice(2), data });
    expect(previewParams).toMatchObject({
      to: BOB.toLowerCase(),
      value: '5000000',
      contractAddress: USDC,
      decimal: 6,
      symbol: 'USDC',
      feeToken: { symbol: 'ETH' },
    });
    expect(signParams).toMatchObject({ to: USDC, value: '0', gas: '0', gasPrice: '0' });
    expect(skipped).toEqual(['memo']);
  },
);

test('coins are sent, or create a contract, without a receiver to check', () => {
  const sent = normalize({ to: BOB, value: '7' });
  expect(sent.previewParams).toMatchObject({ contractAddress: ADDRESS_ETH, value: '7', symbol: 'ETH' });
  const { signParams, previewParams, skipped } = normalize({ data: '0x6000' });
  expect([signParams.value, previewParams.value, skipped]).toEqual(['0', '0', ['memo', 'to']]);
});

test.each<[string, SignMode, object, object]>([
  ['a page', 'onlineTransaction', { to: BOB, data: transfer }, { decimal: 0, symbol: 'UNKNOWN' }],
  ['the watching device', 'offlineTransaction', { to: BOB, data: transfer }, { decimal: 2, symbol: 'X' }],
  ['the network', 'onlineTransaction', { to: BOB, chainId: 137 }, { decimal: 18, symbol: 'MATIC' }],
])('an asset that the wallet does not hold is read by the word of %s', (_name, mode, fields, expected) => {
  const { previewParams } = normalize(fields, { decimal: 2, symbol: 'X' }, mode);
  expect(previewParams).toMatchObject(expected);
  expect(previewParams._noLocalAssetToken).toBe('data' in fields || undefined);
});

test('priority fees take the place of a gas price', () => {
  const fees = { gasPrice: '9', maxFeePerGas: '3', maxPriorityFeePerGas: '1' };
  const { signParams } = normalize({ to: BOB, ...fees, gas: '21000' });
  expect(signParams).toMatchObject({ type: 2, gas: '21000' });
  expect(signParams).not.toHaveProperty('gasPrice');
});

test('broken token calls are refused and other requests left alone', () => {
  expect(() => normalize({ to: 'nobody', data: transfer })).toThrow('invalid_address');
  expect(() => normalize({ to: USDC, data: transfer.slice(0, 80) })).toThrow('invalid_data');
  expect(normalize({ chainType: 'BITCOIN' }).signParams).toEqual({ chainType: 'BITCOIN', chainId: 1 });
  expect(normalize({}, {}, 'onlinePersonalSign').previewParams).toEqual({ from: ALICE });
});
