/*
 * Tests the key store calls against a mocked native function that takes and returns messages as
 * hex. Answers are encoded and requests decoded with the same message definitions that the bridge
 * uses, so the checks cover the whole path from parameters to bytes and back.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { beforeEach, expect, test, vi } from 'vitest';
import { decodeMessage, encodeMessage } from '@/native/keyStore/kpx/messages';
import { signWithKeyStore } from '@/wallet/signer/signingCalls';
import { callKeyStore, scanKeystores } from './kpx';

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory needs this function.
 */
const callKpxApi = vi.hoisted(() => vi.fn());
vi.mock('@/native', () => ({ nativeModule: () => ({ callKpxApi }) }));

beforeEach(() => {
  callKpxApi.mockReset();
});

/**
 * Decodes the last request sent, also when the native call then failed.
 */
const sentAction = () => decodeMessage('api.KpxAction', Buffer.from(callKpxApi.mock.lastCall?.[0], 'hex'));

test("a signature's input travels inside its request", async () => {
  callKpxApi.mockResolvedValue(
    bytesToHex(encodeMessage('transaction.SignedMessage', { cid: 'bafy', signature: { type: 1 } })),
  );
  // `more` is no field of the message and must get lost on the way; `password` and `address` are
  // left out and must arrive as empty strings.
  const request = { id: 'a', derivedKey: 'd', input: { to: 'f1', value: '7' }, more: 'x' };
  const answer = await signWithKeyStore('sign_tx', { ...request, chainType: 'FILECOIN' });
  expect(answer).toMatchObject({ cid: 'bafy', signature: { type: 1, data: '' } });
  expect(callKpxApi.mock.lastCall?.[0]).toMatch(/^[\da-f]+$/);

  const { method, param } = sentAction();
  expect([method, param?.type_url]).toEqual(['sign_tx', 'api.SignParam']);
  const { input, ...fields } = decodeMessage('api.SignParam', param?.value ?? new Uint8Array());
  expect(fields).toEqual({ id: 'a', password: '', derivedKey: 'd', chainType: 'FILECOIN', address: '' });
  // The input is wrapped together with its type's name, which has to be the one listed for the
  // chain.
  expect(input?.type_url).toBe('transaction.UnsignedMessage');
  expect(decodeMessage('transaction.UnsignedMessage', input?.value ?? new Uint8Array())).toMatchObject({
    to: 'f1',
    value: '7',
  });
});

// `constructor` stands for the names that every object inherits: the lookup by chain type must not
// accept them.
test.each(['ETHEREUM', 'EOS', 'COSMOS', 'constructor'])(
  '%s transactions are refused here',
  async (chainType) => {
    await expect(signWithKeyStore('sign_tx', { chainType, input: {} } as never)).rejects.toThrow(
      'velmora_does_not_support_this_method',
    );
    // The refusal comes before anything is encoded or sent.
    expect(callKpxApi).not.toHaveBeenCalled();
  },
);

test('an empty answer means that nothing is held', async () => {
  // No bytes at all decode to a message in which each field has its default.
  callKpxApi.mockResolvedValue('');
  expect(await callKeyStore('keystore_common_exists', { type: 0, value: 'x' })).toEqual({
    isExists: false,
    id: '',
  });
});

test("a failure has the key store's text, and never repeats what was sent", async () => {
  // The native side rejects with an encoded response as the error's message, and its `error` field
  // becomes the text of the new error.
  const refusal = bytesToHex(encodeMessage('api.Response', { isSuccess: false, error: 'biometrics_cancel' }));
  callKpxApi.mockRejectedValueOnce(new Error(refusal));
  await expect(callKeyStore('get_derived_key', { id: 'a' })).rejects.toThrow(/^biometrics_cancel$/);

  // This message is not an encoded response, so the general text replaces it and the request it
  // quotes stays out.
  callKpxApi.mockImplementationOnce(async (sent: string) => {
    throw new Error(`bad call ${sent}`);
  });
  await expect(callKeyStore('get_derived_key', { id: 'a' })).rejects.toThrow(/^unexpected_error_occurred$/);

  // The same refusal that makes `callKeyStore` reject is swallowed here, as the scan reports no
  // outcome.
  callKpxApi.mockRejectedValueOnce(new Error(refusal));
  await expect(scanKeystores()).resolves.toBeUndefined();
  expect(sentAction()).toMatchObject({ method: 'scan_keystores', param: { type_url: '' } });
});
