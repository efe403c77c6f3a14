import { networks, payments, Transaction } from 'bitcoinjs-lib';
import { expect, it } from 'vitest';
import { getBitcoinNetwork, isValidWIF } from '@/base/addresses/bitcoinFormat';
import {
  bitcoinToSatoshis,
  generateTxHashBySignature,
  getEstimateTxSize,
  mnemonic2Address,
  satoshisToBitcoin,
} from './helpers';

it('converts amounts and estimates sizes', () => {
  expect([bitcoinToSatoshis('0.00000001'), satoshisToBitcoin(150000000)].map(String)).toEqual(['1', '1.5']);
  expect([getEstimateTxSize(1), getEstimateTxSize(2, 1)]).toEqual([226, 340]);
});

it.each([
  ['legacy', []],
  ['SegWit', [Buffer.from('01', 'hex'), Buffer.alloc(33, 2)]],
])('tells the id of a %s transaction', (_name, witness) => {
  const { output = new Uint8Array() } = payments.p2pkh({
    hash: Buffer.alloc(20, 7),
    network: networks.bitcoin,
  });
  const transaction = new Transaction();
  transaction.version = 2;
  transaction.addInput(Buffer.alloc(32, 9), 1, 0xfffffffd, Buffer.from('0151', 'hex'));
  transaction.addOutput(output, 1234567n);
  transaction.setWitness(0, witness);
  expect(generateTxHashBySignature(transaction.toHex())).toBe(transaction.getId());
});

it('reads keys in wallet import format and mnemonics', () => {
  const key = '  KwDiBf89QgGbjEhKnhXJuH7LrciVrZi3qYjgd9M7rFU73sVHnoWn ';
  expect([isValidWIF(key, 128), isValidWIF(key, 239), isValidWIF('a key', 128)]).toEqual([
    true,
    false,
    false,
  ]);
  expect(getBitcoinNetwork('testnet').bech32).toBe('tb');
  const mnemonic = `${'test '.repeat(11)}junk`;
  expect(mnemonic2Address(mnemonic)).toBe('0xf39fd6e51aad88f6f4ce6ab8827279cfffb92266');
  expect(() => mnemonic2Address('test '.repeat(12).trim())).toThrow('mnemonic_word_invalid');
});
