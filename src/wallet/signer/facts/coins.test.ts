import { beforeEach, expect, test } from 'vitest';
import { startWalletStore } from '@/store/wallets/testStore';
import { readTestFacts } from './testFacts';

beforeEach(() => void startWalletStore());

test.each<[string, object]>([
  [
    '6f6d6e69000000000000001f000000003b9aca00',
    { kind: 'payment', asset: { symbol: 'OMNI #31' }, amount: '1000000000', to: 'eve' },
  ],
  ['6f6d6e690000000401', { kind: 'blind', data: '6f6d6e690000000401' }],
  ['6f6d6e69', { kind: 'action', name: 'OP_RETURN' }],
  [Buffer.from('omnibus fare').toString('hex'), { kind: 'action', name: 'OP_RETURN' }],
  ['cafe', { kind: 'action', rows: [['data', 'cafe']] }],
])('data on Bitcoin that are an Omni payment are told as one: %s', (opReturn, deed) => {
  const coins = { to: 'eve', amount: 546, fee: 1, outputs: [], internalUsed: 0, extra: { opReturn } };
  const facts = readTestFacts({ chainType: 'BITCOIN', chainId: 0, address: 'me', ...coins });
  expect(facts.deeds).toMatchObject([{ asset: { symbol: 'BTC' }, amount: '546' }, deed]);
});
