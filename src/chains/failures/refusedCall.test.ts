import { expect, test } from 'vitest';
import { toApiError } from '@/services/http/apiError';
import { isRefusedByChain } from './refusedCall';

test.each([
  [true, { code: 3, message: 'execution reverted: less than the minimum', data: '0x08c379a0' }],
  [true, { code: 3, message: 'The call failed' }],
  [true, { code: -32000, message: 'execution reverted' }],
  [true, { code: -32015, message: 'VM execution error.', data: 'Reverted 0x' }],
  [true, { code: -32015, message: 'Transaction execution error.', data: 'Reverted 0x08c379a0' }],
  [true, { code: -32000, message: 'The call failed', data: { '0xab': { error: 'revert' } } }],
  [true, { code: -32000, message: 'invalid opcode: INVALID' }],
  [true, { code: -32000, message: 'gas required exceeds allowance (30000000)' }],
  [false, { code: -32005, message: 'daily request count exceeded, request rate limited' }],
  [false, { code: -32000, message: 'execution timeout' }],
  [false, { code: -32000, message: 'header not found' }],
  [false, { message: 'CONNECTION TIMEOUT: timeout of 60000 ms reached' }],
  [false, { message: 'Invalid JSON RPC response: the reverted proxy' }],
])('refused by the chain: %s, for %j', (isRefused, error) => {
  expect(isRefusedByChain(toApiError(error))).toBe(isRefused);
});

test('a failure that is no error of a node is no refusal', () => {
  expect([undefined, null, 'offline', new TypeError('x')].map(isRefusedByChain)).toEqual([
    false,
    false,
    false,
    false,
  ]);
});
