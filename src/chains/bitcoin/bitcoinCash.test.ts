import { expect, it } from 'vitest';
import {
  cashPrefix,
  isAddressMatchNetwork,
  isCashAddress,
  isValidAddress,
  toCashAddress,
  toLegacyAddress,
} from '@/base/addresses/cashAddress';
import { addressToScript } from '@/native/keyStore/chains/bitcoinAddress';

it.each([
  ['1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu', 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', 'mainnet'],
  ['3CWFddi6m4ndiGyKqzYvsFYagqDLPVMTzC', 'bitcoincash:ppm2qsznhks23z7629mms6s4cwef74vcwvn0h829pq', 'mainnet'],
  ['mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn', 'bchtest:qqjr7yu573z4faxw8ltgvjwpntwys08fysk07zmvce', 'testnet'],
] as const)('writes %s in both forms', (legacy, cash, network) => {
  const plain = cash.slice(cash.indexOf(':') + 1);
  expect([legacy, cash, plain, cash.toUpperCase()].map(toCashAddress)).toEqual([cash, cash, cash, cash]);
  expect([legacy, cash, plain].map(toLegacyAddress)).toEqual([legacy, legacy, legacy]);
  expect([legacy, cash, plain].map(isCashAddress)).toEqual([false, true, true]);
  expect([isAddressMatchNetwork(plain, { network }), isAddressMatchNetwork(plain)]).toEqual([
    true,
    network === 'mainnet',
  ]);
});

it('pays who takes tokens as well like anybody else, and shows the address as it was given', () => {
  const [plain, withTokens] = [
    'bitcoincash:qr7fzmep8g7h7ymfxy74lgc0v950j3r2959lhtxxsl',
    'bitcoincash:zr7fzmep8g7h7ymfxy74lgc0v950j3r295z4y4gq0v',
  ];
  expect(toCashAddress(withTokens)).toBe(plain);
  const given = [plain, withTokens, withTokens.slice('bitcoincash:'.length), withTokens.toUpperCase()];
  expect(given.map(cashPrefix)).toEqual([plain, withTokens, withTokens, withTokens]);
  const [script, other] = [plain, withTokens].map((to) => addressToScript('BITCOINCASH', 'MAINNET', to));
  expect(other).toEqual(script);
});

it.each([
  ['another checksum', 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6q'],
  ['the prefix of another network', 'bchtest:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a'],
  ['mixed letter case', 'bitcoincash:Qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a'],
  ['an address of another chain', 'LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc1'],
  ['nothing', ''],
])('refuses %s and leaves the text as it is', (_, address) => {
  expect(isValidAddress(address)).toBe(false);
  expect([toCashAddress(address), toLegacyAddress(address)]).toEqual([address, address]);
});
