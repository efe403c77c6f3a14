import { expect, test } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { parseScheme } from '@/base/codes/offlineSigning';
import { toBN } from '@/base/math';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { type CompletedFields, getOnlineUrlScheme, getSignParams } from './signParameters';

const address = 'sender';
const rebuilt = { txID: 'rebuilt' } as TronTransaction;

function make(chainType: ChainType, signParams: object, fields: CompletedFields = {}, previewParams = {}) {
  const request = { signParams: { chainType, ...signParams } as TransactionParams, previewParams };
  const wallet = { chainType, address, fileId: 'key' } as WalletRecord;
  return { request, wallet, network: { chainId: 'network' } as unknown as NetworkRecord, fields };
}

test.each<[ChainType, object, CompletedFields, object]>([
  ['BITCOIN', { fee: toBN(2260), amount: '5' }, {}, { fee: '2260', outputs: [], chainId: 'network' }],
  ['LITECOIN', { fee: 1 }, {}, { segWit: 'NONE', changeAddress: address, address, fee: '1' }],
  ['BITCOINCASH', { fee: 1, extra: { opReturn: '0x01' } }, {}, { extra: { opReturn: '0x01' } }],
  ['EOS', { txHex: 'ab', publicKeys: ['k'] }, {}, { transactions: [{ txHex: 'ab', publicKeys: ['k'] }] }],
  ['COSMOS', { sequence: 1, memo: 'm' }, { sequence: '7' }, { sequence: '7', memo: 'm', chainId: 'network' }],
  ['TRON', { rawTx: 'asked' }, {}, { rawTx: 'asked', address }],
  ['TRON', { rawTx: 'asked' }, { tronRawTx: rebuilt }, { rawTx: rebuilt }],
  ['NERVOS', { inputTx: 't', fee: '9' }, {}, { inputTx: 't', fee: '9', changeAddress: address }],
  ['KUSAMA', { amount: '1', era: 'e' }, { rawData: 'raw' }, { input: { rawData: 'raw' }, era: 'e', address }],
  ['FILECOIN', { value: '3', nonce: 4 }, { nonce: 5 }, { input: { value: '3', nonce: 5, from: address } }],
  ['TEZOS', { operationBytes: 'bytes', from: 'x' }, {}, { operationBytes: 'bytes', address }],
])('%s is signed for the wallet that the sheet shows', (chainType, signParams, fields, expected) => {
  const built = getSignParams(make(chainType, signParams, fields));
  expect(built).toMatchObject({ chainType, fileId: 'key', ...expected });
});

test('a chain without transactions has nothing to sign', () => {
  expect(getSignParams(make('ETHEREUM2', {}))).toBeUndefined();
});

test('a cold device reads every field back as it was', () => {
  const accessList = [{ address: '0x1', storageKeys: [] }];
  const signParams = { to: '0x2', value: toBN('1e21'), chainId: 137, type: 2, accessList };
  const fields = { nonce: 0, gas: '21000', maxFeePerGas: '5', maxPriorityFeePerGas: '1', data: '0x' };
  const preview = { memo: 'a&b=c ü', feeToken: { symbol: 'MATIC' } };
  const transaction = make('ETHEREUM', signParams, fields, preview);
  const { params } = parseScheme(getOnlineUrlScheme(transaction)) ?? {};
  expect(params).toEqual({
    ...{ to: '0x2', value: `1${'0'.repeat(21)}`, chainId: '137', type: '2', from: address },
    ...{ nonce: '0', gas: '21000', maxFeePerGas: '5', maxPriorityFeePerGas: '1', data: '0x' },
    ...{ memo: 'a&b=c ü', feeSymbol: 'MATIC', chainType: 'ETHEREUM', minVersion: '2.9.8' },
    accessList: JSON.stringify(accessList),
  });
  const network = {
    ...transaction.network,
    nativeCurrency: { symbol: 'POL', decimals: 18 },
  } as NetworkRecord;
  const ofNetwork = parseScheme(getOnlineUrlScheme({ ...transaction, network }));
  expect(ofNetwork?.params).toMatchObject({ feeSymbol: 'POL' });
  expect(getOnlineUrlScheme(make('BITCOIN', {}))).toBeUndefined();
});
