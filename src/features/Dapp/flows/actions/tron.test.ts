import { expect, test, vi } from 'vitest';
import type { DAppFlowBase } from '@/features/Dapp/flows/DAppFlowBase';
import { tronActions } from './tron';

vi.mock('@/wallet/decoding/tronPacking', () => ({ validRawTx: () => true }));

test('the page gets the transaction that was signed, also when the user has changed its amount', async () => {
  const changed = { txID: 'b', raw_data: { contract: [{}] } };
  const flow = {
    sign: async () => ({ signResult: { sign: 'signature' }, signParams: { rawTx: changed } }),
  } as unknown as DAppFlowBase;
  const payload = { from: 'T1', tx: { ...changed, txID: 'a' } };
  expect(await tronActions.signTransaction?.(flow, payload)).toEqual({
    ...changed,
    signature: ['signature'],
  });
});
