import { expect, it, vi } from 'vitest';
import { type ImportScreenMode, readScan } from './scanRules';

vi.mock('@/app/links/userCases', () => ({ userCaseTask: {} }));

const ADDRESS = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
const PHRASE = 'test test test test test test test test test test test junk';
const HEX = 'ab'.repeat(32);

it.each<[ImportScreenMode, 'ETHEREUM' | 'BITCOIN', string, string]>([
  ['WATCHING', 'ETHEREUM', `ethereum:${ADDRESS.toLowerCase()}@1`, ADDRESS],
  ['WATCHING', 'ETHEREUM', ADDRESS, ADDRESS],
  ['MNEMONIC', 'ETHEREUM', PHRASE, PHRASE],
  ['PRIVATE', 'ETHEREUM', HEX, HEX],
  ['PRIVATE', 'ETHEREUM', `0x${HEX}`, `0x${HEX}`],
  ['PRIVATE_ETH', 'ETHEREUM', HEX, HEX],
  ['KEYSTORE', 'ETHEREUM', '{"crypto":{}}', '{"crypto":{}}'],
])('%s on %s takes %s', (mode, chainType, text, content) => {
  expect(readScan(text, { mode, chainType, chainId: 1 })).toBe(content);
});

it.each<[ImportScreenMode, 'ETHEREUM' | 'BITCOIN', string, string]>([
  ['WATCHING', 'BITCOIN', 'bitcoin:1BgGZ9tcN4rm9KBzDn7KprQz87SZ26SAMH', 'scan_right_address'],
  ['MNEMONIC', 'ETHEREUM', HEX, 'invalid_qrcode_$type mnemonic'],
  ['PRIVATE', 'ETHEREUM', PHRASE, 'invalid_qrcode_$type privatekey'],
  ['PRIVATE', 'BITCOIN', HEX, 'invalid_qrcode_$type privatekey'],
  ['KEYSTORE', 'ETHEREUM', HEX, 'invalid_qrcode_$type Keystore'],
])('%s on %s refuses %s', (mode, chainType, text, message) => {
  expect(() => readScan(text, { mode, chainType, chainId: 0 })).toThrow(message);
});
