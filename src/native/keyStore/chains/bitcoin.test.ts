import { createVirtualMachineBCH2023, decodeTransactionBCH } from '@bitauth/libauth';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { crypto, payments, script as scripts, Transaction } from 'bitcoinjs-lib';
import { beforeAll, describe, expect, test } from 'vitest';
import type { Account, AccountSpec, BitcoinTxInput, KeySource, Utxo } from '@/native/keyStore/chains/types';
import { deriveAccount, openMnemonic, readPrivateKey, signTransaction } from '.';
import { addressToScript, type BitcoinLike } from './bitcoinAddress';

let source: KeySource;
beforeAll(async () => {
  source = await openMnemonic('test test test test test test test test test test test junk');
});

const SEGWIT: AccountSpec = { chainType: 'BITCOIN', path: "m/49'/0'/0'", segWit: 'P2WPKH' };
const PLAIN: AccountSpec = { chainType: 'BITCOIN', path: "m/44'/0'/0'", segWit: 'NONE' };
const LITECOIN: AccountSpec = { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0", segWit: 'NONE' };
const CASH: AccountSpec = { chainType: 'BITCOINCASH', path: "m/44'/145'/0'/0/0", segWit: 'NONE' };
const RECEIVER = '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu';

const accountPath = (path = '') => path.split('/').slice(0, 4).join('/');
const addressAt = (spec: AccountSpec, derivedPath: string) =>
  deriveAccount(source, { ...spec, path: `${accountPath(spec.path)}/${derivedPath}` }).address;
const scriptOf = ({ chainType, network }: AccountSpec, address: string) =>
  addressToScript(chainType as BitcoinLike, network, address);

const coin = (spec: AccountSpec, derivedPath: string, amount: number, vout = 0): Utxo => ({
  txHash: 'a1'.repeat(31) + vout.toString(16).padStart(2, '0'),
  vout,
  amount,
  address: addressAt(spec, derivedPath),
  derivedPath,
});

const inputOf = (spec: AccountSpec, fields: Partial<BitcoinTxInput> = {}): BitcoinTxInput => ({
  to: spec.chainType === 'LITECOIN' ? addressAt(LITECOIN, '0/9') : RECEIVER,
  amount: '50000',
  fee: 1000,
  unspents: [coin(spec, '0/0', 40_000), coin(spec, '1/3', 30_000, 1)],
  changeAddressIndex: 4,
  ...fields,
});

function sign(spec: AccountSpec, input: BitcoinTxInput, key = source) {
  const account: Account = deriveAccount(key, spec);
  const { signature, txHash } = signTransaction<'BITCOIN'>(key, account, input);
  const transaction = Transaction.fromHex(signature);
  expect(transaction.getId()).toBe(txHash);
  return { transaction, signature };
}

const paid = ({ transaction }: ReturnType<typeof sign>) =>
  transaction.outs.map(({ script, value }) => [bytesToHex(script), Number(value)]);
const output = (spec: AccountSpec, address: string, amount: number) => [
  bytesToHex(scriptOf(spec, address)),
  amount,
];

/** Recomputes each signature hash with another library. */
function expectValid({ transaction }: ReturnType<typeof sign>, coins: Utxo[], spec: AccountSpec) {
  transaction.ins.forEach(({ script, witness }, index) => {
    const { address = '', amount = 0 } = coins[index] ?? {};
    const [signature, publicKey] = witness.length ? witness : (scripts.decompile(script) as Uint8Array[]);
    if (!signature || !publicKey) throw new Error('unsigned');
    const plain = payments.p2pkh({ hash: crypto.hash160(publicKey) }).output ?? new Uint8Array();
    const redeem = payments.p2wpkh({
      pubkey: witness.length ? publicKey : undefined,
      hash: crypto.hash160(publicKey),
    });
    const locking = witness.length ? payments.p2sh({ redeem }).output : plain;
    expect(locking).toEqual(scriptOf(spec, address));
    const hash = witness.length
      ? transaction.hashForWitnessV0(index, plain, BigInt(Number(amount)), 1)
      : transaction.hashForSignature(index, plain, 1);
    expect(
      secp256k1.verify(
        secp256k1.Signature.fromBytes(signature.slice(0, -1), 'der').toBytes(),
        hash,
        publicKey,
        { prehash: false },
      ),
    ).toBe(true);
  });
}

test.each<[string, AccountSpec]>([
  ['Bitcoin, P2SH-P2WPKH', SEGWIT],
  ['Bitcoin, P2SH-P2WPKH on the BIP-44 path', { ...PLAIN, segWit: 'P2WPKH' }],
  ['Bitcoin, P2PKH', PLAIN],
  ['Litecoin', LITECOIN],
])('%s: pays, returns the change and signs every input', (_kind, spec) => {
  const input = inputOf(spec);
  const signed = sign(spec, input);
  expectValid(signed, input.unspents, spec);
  expect(paid(signed)).toEqual([
    output(spec, input.to, 50_000),
    output(spec, addressAt(spec, '1/4'), 19_000),
  ]);
});

test('coins from before and after a switch of the address type are spent together', () => {
  const unspents = [coin(SEGWIT, '0/0', 40_000), coin({ ...SEGWIT, segWit: 'NONE' }, '1/3', 30_000, 1)];
  expectValid(sign(SEGWIT, inputOf(SEGWIT, { unspents })), unspents, SEGWIT);
});

test('Bitcoin Cash: the rules of the chain accept the transaction', () => {
  const input = inputOf(CASH, { to: 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a' });
  const signed = sign(CASH, input);
  expect(paid(signed)[0]).toEqual(output(CASH, RECEIVER, 50_000));
  const transaction = decodeTransactionBCH(hexToBytes(signed.signature));
  if (typeof transaction === 'string') throw new Error(transaction);
  const sourceOutputs = input.unspents.map(({ address, amount }) => ({
    lockingBytecode: scriptOf(CASH, address),
    valueSatoshis: BigInt(Number(amount)),
  }));
  expect(createVirtualMachineBCH2023().verify({ sourceOutputs, transaction })).toBe(true);
});

test('an uncompressed imported key spends from its old address and gets the change back there', () => {
  const key = readPrivateKey('5HueCGU8rMjxEXxiPuD5BDku4MkFqeZyd4dZ1jvhTVqvbTLvyTJ');
  const spec: AccountSpec = { chainType: 'BITCOIN', segWit: 'NONE' };
  const { address } = deriveAccount(key, spec);
  const unspents = [{ txHash: 'a1'.repeat(32), vout: 0, amount: 70_000, address }];
  const signed = sign(spec, inputOf(SEGWIT, { unspents }), key);
  expectValid(signed, unspents, spec);
  expect(paid(signed)[1]).toEqual(output(spec, address, 19_000));
});

describe('change', () => {
  const all = (spec: AccountSpec) => inputOf(spec, { amount: 69_000 });

  test('none is made when nothing is left', () => {
    expect(paid(sign(LITECOIN, all(LITECOIN)))).toHaveLength(1);
  });

  test.each([
    ['the main address', '0/0'],
    ['a receiving address', '0/7'],
    ['the address at the index', '1/4'],
  ])('%s may be named', (_kind, derivedPath) => {
    const changeAddress = addressAt(LITECOIN, derivedPath);
    expect(paid(sign(LITECOIN, inputOf(LITECOIN, { changeAddress })))[1]).toEqual(
      output(LITECOIN, changeAddress, 19_000),
    );
  });

  test.each<[string, () => Partial<BitcoinTxInput>, string]>([
    [
      'a foreign address',
      () => ({ changeAddress: 'LUWPbpM43E2p7ZSh8cyTBEkvpHmr3cB8Ez' }),
      'invalid_change_address',
    ],
    [
      'an address that contradicts the index',
      () => ({ changeAddress: addressAt(LITECOIN, '1/5') }),
      'invalid_change_address',
    ],
    ['change that no node relays', () => ({ amount: 68_500 }), 'change_too_small'],
    ['more than the coins hold', () => ({ amount: 69_001 }), 'insufficient_balance'],
    ['an amount of zero', () => ({ amount: 0 }), 'invalid_amount'],
    ['a receiver of another chain', () => ({ to: RECEIVER }), 'invalid_address'],
    [
      "a coin that is not the account's",
      () => ({ unspents: [{ ...coin(LITECOIN, '0/0', 90_000), derivedPath: '0/1' }] }),
      'invalid_outputs',
    ],
  ])('%s is refused', (_fault, fields, message) => {
    expect(() => sign(LITECOIN, inputOf(LITECOIN, fields()))).toThrow(new Error(message));
  });
});

test('an OP_RETURN text is carried without value', () => {
  const signed = sign(SEGWIT, inputOf(SEGWIT, { extra: { opReturn: '0x68656c6c6f' } }));
  expect(paid(signed)[1]).toEqual(['6a0568656c6c6f', 0]);
});

test('Omni: the owner of the tokens spends first and the receiver comes last', () => {
  const unspents = [coin(SEGWIT, '1/3', 30_000, 1), coin(SEGWIT, '0/0', 40_000)];
  const input = inputOf(SEGWIT, {
    protocol: 'OMNI',
    extra: { propertyId: 31, feeMode: 'BTC' },
    amount: '150000000',
    unspents,
  });
  const signed = sign(SEGWIT, input);
  expectValid(signed, [...unspents].reverse(), SEGWIT);
  expect(paid(signed)).toEqual([
    output(SEGWIT, addressAt(SEGWIT, '1/4'), 68_454),
    ['6a146f6d6e69000000000000001f0000000008f0d180', 0],
    output(SEGWIT, RECEIVER, 546),
  ]);
  const withoutOwner = { ...input, unspents: unspents.slice(0, 1) };
  expect(() => sign(SEGWIT, withoutOwner)).toThrow(new Error('invalid_outputs'));
});
