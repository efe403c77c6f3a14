import { decodeRlp, Interface } from 'ethers';
import { expect, it } from 'vitest';
import { startServer } from '@/services/http/testServer';
import { calcTotalFee, getL1Fee, getL1FeeWithBuffer, isOptimistic } from './optimism';

it('knows the networks by chain type and id', () => {
  const known = ['0xa', 420, '0x2105', 84532, 11155420, 130, 480, 1868, 34443, 57073, 81457, 7777777];
  expect(known.filter((chainId) => !isOptimistic('ETHEREUM', chainId))).toEqual([]);
  expect([isOptimistic('ETHEREUM', 1), isOptimistic('BITCOIN', 10)]).toEqual([false, false]);
});

it('asks the oracle about the unsigned transaction and adds up the fees exactly', async () => {
  const node = await startServer(() => ({ body: { id: 1, result: `0x${'b'.padStart(64, '0')}` } }));
  const to = '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';
  const tx = { nonce: 0, gasPrice: '0x3', gasLimit: '21000', value: '10', data: '0xff', to };
  expect(await getL1Fee(tx, node.url)).toBe('11');
  expect(await getL1FeeWithBuffer(tx, node.url)).toBe('13.2');

  const request = node.received[0]?.body as { params: [{ to: string; data: string }] } | undefined;
  const { to: oracleAddress, data = '' } = request?.params[0] ?? {};
  expect(oracleAddress).toBe('0x420000000000000000000000000000000000000F');
  const oracle = new Interface(['function getL1Fee(bytes) view returns (uint256)']);
  const [bytes] = oracle.decodeFunctionData('getL1Fee', data);
  expect(decodeRlp(bytes)).toEqual(['0x', '0x03', '0x5208', to, '0x0a', '0xff']);
  await node.stop();

  expect(calcTotalFee(2, '3', '5')).toBe('11');
  await expect(getL1Fee({ ...tx, gasPrice: undefined }, node.url)).rejects.toThrow('invalid_number');
});
