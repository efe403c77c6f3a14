import { describe, expect, it } from 'vitest';
import { isPrivateKey } from '@/base/chains';
import { isBtcPrivateKey, isEthPrivateKey } from '@/base/privateKeys';
import {
  compareSemver,
  decodeIbanScheme,
  hasDiffIds,
  isColdWalletMeetVersion,
  isContractTx,
  isHexMessage,
  isIbanScheme,
  isKeystore,
  isMnemonic,
  isOffline,
  isOrder,
  isStrongPassword,
  isValidDomain,
  isValidEmail,
  isValidMnemonicWord,
  isValidPath,
  isValidURL,
  lte,
  validatePrecision,
} from '@/base/validators';

const words = (count: number) => Array(count).fill('word').join(' ');

const predicates: [string, (value: unknown) => boolean, unknown[], unknown[]][] = [
  ['isValidURL', isValidURL, ['https://a', 'http://a b', 'HTTPS://a'], ['https:// a', 'a.com', undefined]],
  ['isValidDomain', isValidDomain, ['a.b', 'My-site.co.uk'], ['a_b.com', 'localhost', 'a..b', 'a.b/']],
  ['isValidEmail', isValidEmail, ['write to me@mail.example.com now'], ['me@host', '@a.com', 'me@a.c']],
  ['isHexMessage', isHexMessage, ['0XAB', 'ab'], ['0x', '', '0xg']],
  ['isStrongPassword', isStrongPassword, ['12345678'], ['1234567', '', undefined]],
  ['isValidMnemonicWord', isValidMnemonicWord, ['one two'], ['one', 'one tw0', '']],
  [
    'isMnemonic',
    isMnemonic,
    [words(12), ` ${words(11)}  \n word `, words(24)],
    [words(13), `${words(11)} w0rd`],
  ],
  [
    'isKeystore',
    (text) => isKeystore(text),
    ['{"Crypto":{}}', ' {"crypto":{}} '],
    ['{"encoded":"x"}', '{', 'null'],
  ],
  ['isKeystore of Polkadot', (text) => isKeystore(text, 'POLKADOT'), ['{"encoded":"x"}'], ['{"crypto":{}}']],
  ['isOrder', isOrder, ['{"maker":{},"signature":"s","exchangeContract":"c"}'], ['{"maker":{}}', '"text"']],
  [
    'isEthPrivateKey',
    isEthPrivateKey,
    ['z'.repeat(64)],
    [`0x${'a'.repeat(64)}`, 'a'.repeat(63), 'é'.repeat(64)],
  ],
  ['isValidPath', isValidPath, ["m/44'/60'/0'/0/0"], ["m/44'/60'/0'/0/0/0", 'm', 'm/a', 'm/0/0']],
  ['isOffline', isOffline, ['none', undefined], ['WiFi', 'cellular']],
];

it.each(predicates)('%s', (_, test, accepted, refused) => {
  expect(accepted.filter((value) => !test(value))).toEqual([]);
  expect(refused.filter((value) => test(value))).toEqual([]);
});

it('compares versions as numbers', () => {
  const cases: [string, string, number][] = [
    ['1.10.0', '1.9.9', 1],
    ['1.2', '1.2.0', -1],
    ['1.2.3.4', '1.2.3.9', 0],
    ['2.9.8-beta', '2.9.8', -1],
    ['2.9.8', '2.9.8', 0],
    ['2.9.8', 3 as never, -1],
  ];
  for (const [a, b, expected] of cases) expect(compareSemver(a, b)).toBe(expected);
  expect(['2.9.8', '2.9.7', ''].map((version) => isColdWalletMeetVersion(version, '2.9.8'))).toEqual([
    true,
    false,
    false,
  ]);
});

describe('amounts', () => {
  it.each([
    ['1.23', 2, true],
    ['1.230', 2, false],
    ['-1', 2, false],
    [5, 0, true],
    [1.5e-7, 7, false],
    [1.5e-7, 8, true],
    ['1e-7', 4, false],
    ['', 4, false],
  ])('%s has at most %i decimals: %s', (value, decimals, expected) => {
    expect(validatePrecision(value, decimals)).toBe(expected);
  });
});

describe('private keys', () => {
  const bitcoin = '5HueCGU8rMjxEXxiPuD5BDku4MkFqeZyd4dZ1jvhTVqvbTLvyTJ';
  const testnet = 'cVt4o7BGAig1UXywgGSmARhxMdzP5qvQsxKkSsc1XEkw3tDTQFpy';

  it('belong to the network of their version', () => {
    expect([
      isBtcPrivateKey(` ${bitcoin} `, 0),
      isBtcPrivateKey(bitcoin, 1),
      isBtcPrivateKey(testnet, '1'),
    ]).toEqual([true, false, true]);
    expect([isBtcPrivateKey(bitcoin, 7), isBtcPrivateKey(bitcoin.replace('yTJ', 'yTK'), 0)]).toEqual([
      false,
      false,
    ]);
  });

  it.each([
    ['EOS', bitcoin, true],
    ['EOS', bitcoin.replace('yTJ', 'yTK'), false],
    ['BITCOINCASH', 'a'.repeat(64), true],
    ['COSMOS', 'a'.repeat(22), true],
    ['TEZOS', 'edsk3gUfUPyBSfrS9CCgmCiQsTCHGkviBDusMxDJstFtojtc1zcpsh', true],
    ['TEZOS', 'edsk0', false],
    ['KUSAMA', 'a'.repeat(64), false],
  ] as const)('of %s: %s', (chainType, key, expected) => {
    expect(isPrivateKey(key, chainType)).toBe(expected);
  });
});

describe('IBAN payment URIs', () => {
  const iban = 'XE7338O073KYGTWWZN0F2WZ0R8PX5ZPPZS';
  const address = '0x00c5496aEe77C1bA1f0854206A26DdA82a81D6D8';

  it('pay the address of the IBAN, whatever the query says', () => {
    expect(decodeIbanScheme(`iban:${iban}?amount=1&to=0xdead`)).toEqual({ to: address, amount: '1' });
    expect(isIbanScheme(`iban:${iban}`)).toBe(true);
  });

  it('give no address for an invalid IBAN', () => {
    const wrong = `iban:${iban.replace('73', '74')}?amount=1&to=${address}`;
    expect([decodeIbanScheme(wrong), isIbanScheme(wrong)]).toEqual([{ to: '', amount: '1' }, false]);
    expect(decodeIbanScheme(`iban:${address}`)).toEqual({ to: '' });
    expect(decodeIbanScheme(`IBAN:${iban}`)).toBe(false);
  });
});

it('judges records and widths', () => {
  const [one, two] = [[{ id: 1 }], [{ id: 1 }, { id: 2 }]];
  expect([hasDiffIds(one, one), hasDiffIds(one, two), hasDiffIds(two, one)]).toEqual([false, true, true]);
  const call = { address: 'a', counterparty: 'b', amount: '0.0', contractAddress: `0x${'0'.repeat(40)}` };
  expect([isContractTx(call), isContractTx({ ...call, amount: '1' })]).toEqual([true, false]);
  expect([lte('ab', 2), lte('a中', 2), lte('a中', 3)]).toEqual([true, false, true]);
});
