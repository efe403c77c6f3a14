import { expect, test } from 'vitest';
import { toFailureText } from './failureText';

test.each([
  ["CONNECTION ERROR: Couldn't connect to node rpc.example.", 'invalid_connection'],
  ['CONNECTION TIMEOUT: timeout of 60000 ms reached', 'connection_timeout'],
  ['Provider not set or invalid', 'invalid_provider'],
  ['Network Error', 'network_error'],
  ['Request failed with status code 502', 'request failed with status $code 502'],
  // What a contract says about its refusal is more than the app could.
  ['execution reverted: not the owner', 'execution reverted: not the owner'],
  ['insufficient funds for transfer', 'insufficient funds for transfer'],
])('"%s" is told as "%s"', (message, text) => {
  expect(toFailureText(new Error(message))).toBe(text);
});

test('the endless words of a broken node are cut before the app looks into them', () => {
  expect(toFailureText(new Error('gas beyond '.repeat(1e5))).length).toBeLessThan(5000);
});
