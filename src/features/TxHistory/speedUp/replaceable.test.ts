/*
 * Checks which records toReplaceable accepts while the current network is Ethereum's chain 1, and
 * which chain id the accepted ones carry.
 */
import { expect, test } from 'vitest';
import type { NetworkRecord } from '@/store/models/types';
import type { Tx } from '@/store/transactions/txRecord';
import { toReplaceable } from './replaceable';

const network = { chainType: 'ETHEREUM', chainId: 1, caip2: 'eip155:1' } as NetworkRecord;
/**
 * The id is text here and a number in the network, so the first case also needs both forms to
 * count as the same chain.
 */
const tx: Tx = { txHash: '0x1', chainType: 'ETHEREUM', chainId: '1', rawSignParams: { gasPrice: '1' } };

test.each([
  ['of the current network', {}, 1],
  ['that names its chain in another way', { chainId: undefined, caip2: 'eip155:1' }, 1],
  ['of another network', { chainId: 10 }, undefined],
  ['of another network by its name', { chainId: undefined, caip2: 'eip155:10' }, undefined],
  ['without the parameters it was signed with', { rawSignParams: null }, undefined],
  ['of a chain that replaces nothing', { chainType: 'BITCOIN' }, undefined],
] as const)('a payment %s can be replaced: %o', (_case, fields, chainId) => {
  // Frozen, so a write to the record would throw.
  const record = Object.freeze({ ...tx, ...fields }) as Tx;
  const found = toReplaceable(record, network)?.chainId;
  expect(found === undefined ? undefined : Number(found)).toBe(chainId);
});
