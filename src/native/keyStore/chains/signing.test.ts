import { createRequire } from 'node:module';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import { signatureVerify } from '@polkadot/util-crypto';
import { base64 } from '@scure/base';
import { InMemorySigner } from '@taquito/signer';
import { Checksum256, PublicKey, Signature } from '@wharfkit/antelope';
import { Message } from 'iso-filecoin/message';
import { signMessage as signFilecoin } from 'iso-filecoin/wallet';
import { beforeAll, describe, expect, test } from 'vitest';
import type { Account, AccountSpec, CkbTxInput, KeySource } from '@/native/keyStore/chains/types';
import {
  deriveAccount,
  exportPrivateKey,
  openMnemonic,
  readPrivateKey,
  signMessage,
  signTransaction,
} from '.';

let source: KeySource;
beforeAll(async () => {
  source = await openMnemonic('test test test test test test test test test test test junk');
});

const account = (spec: AccountSpec) => deriveAccount(source, spec);
const RAW = '0a02cd2a2208d3bcd4b3a8d0a9d040e0b2e6f5f52d5a67';

test('Cosmos: the compact signature of the document fits the account key', () => {
  const cosmos = account({ chainType: 'COSMOS', path: "m/44'/118'/0'/0/0" });
  const { sign } = signTransaction<'COSMOS'>(source, cosmos, { data: RAW });
  const isValid = secp256k1.verify(
    base64.decode(sign),
    sha256(hexToBytes(RAW)),
    hexToBytes(cosmos.publicKey),
    { prehash: false },
  );
  expect(isValid).toBe(true);
});

describe('Tron signs as TronWeb does', () => {
  const spec: AccountSpec = { chainType: 'TRON', path: "m/44'/195'/0'/0/0" };

  test('transaction', () => {
    const rawData =
      '0a02cd2a2208d3bcd4b3a8d0a9d040e0b2e6f5f52d5a67080112630a2d747970652e676f6f676c65617069732e636f6d2f70726f746f636f6c2e5472616e73666572436f6e747261637412320a15418840e6c55b9ada326d211d818c34a994aeced808121541d3136787e667d1e055d2cd5db4b5f6c880563049186470ac89dbf5f52d';
    expect(signTransaction<'TRON'>(source, account(spec), { rawData }).signatures).toEqual([
      '8338d060dfb80c09757501c8e00f6c5ed37593b241dfa89c9e6806cb679f28a10e158e24073443ea124b2b4d5380221b8269ae65b85f636376e380da5b73fe751c',
    ]);
  });

  test.each([
    [
      { value: `0x${'ab'.repeat(32)}`, isHex: true, isTronHeader: true },
      '0x2d8919437cee0300a4d0f1b4b511698fd7a27b7a7b5fe7013b24d7a48dcd763b682fb8e6605302d1d073a69bc32ba92cbdd4a172be6c3b8126658a00cf3fd8351b',
    ],
    [
      { value: '68656c6c6f', isHex: true, isTronHeader: false },
      '0x326645aea558d8e9563d4340d2b36de9f3ecd45229a4cb3e9306102f1a4bd6a35541eaa187a489bfbb75e5a76e235e30819e87955500308ed69f21467bf399bf1b',
    ],
    [
      { value: 'hello', isHex: false, isTronHeader: true },
      '0x91e802890f8f7214bb564be197e9458cc2c8e8823a29868519742a9e469f6df50d270991394af02a3e2786525f3b9719c658c56169cf5e9323a80521e3a146121c',
    ],
  ])('message %o', (input, signature) => {
    expect(signMessage<'TRON'>(source, account(spec), input)).toBe(signature);
  });
});

test('Tezos signs as its library does', async () => {
  const tezos = account({ chainType: 'TEZOS', path: "m/44'/1729'/0'/0'" });
  const signer = new InMemorySigner(exportPrivateKey(source, tezos));
  const { prefixSig, sbytes } = await signer.sign(RAW, Uint8Array.of(3));
  const signed = signTransaction<'TEZOS'>(source, tezos, { rawData: `0x${RAW}` });
  expect(signed).toMatchObject({ edsig: prefixSig, sbytes });
  expect(signed.sbytes).toBe(RAW + signed.signature);
});

test.each<[string, AccountSpec, string]>([
  ['sr25519', { chainType: 'POLKADOT', path: '' }, RAW],
  ['sr25519, hashed beyond 256 bytes', { chainType: 'KUSAMA', path: '' }, RAW.repeat(20)],
  ['ed25519', { chainType: 'KUSAMA', path: "m/44'/434'/0'/0'/0'" }, RAW],
])('Substrate: the library accepts the %s signature', (_kind, spec, rawData) => {
  const { address } = account(spec);
  const { signature } = signTransaction<'KUSAMA'>(source, account(spec), { rawData });
  const payload = hexToBytes(rawData);
  const message = payload.length > 256 ? blake2b(payload, { dkLen: 32 }) : payload;
  expect(signatureVerify(message, signature, address).isValid).toBe(true);
});

describe('EOS', () => {
  const chainId = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
  const spec: AccountSpec = { chainType: 'EOS', path: "m/44'/194'/0'/0/0" };
  const digestOf = (txHex: string) => sha256(hexToBytes(chainId + txHex + '00'.repeat(32)));

  test('every transaction carries a canonical signature of each key it names', () => {
    const { publicKey } = account(spec);
    const transactions = Array.from({ length: 12 }, (_, index) => ({
      txHex: RAW + index.toString(16).padStart(2, '0'),
      publicKeys: [publicKey],
    }));
    const signed = signTransaction<'EOS'>(source, account(spec), { chainId, transactions });
    signed.forEach(({ signs, hash }, index) => {
      const { txHex = '' } = transactions[index] ?? {};
      const [signature] = signs.map((text) => Signature.from(text));
      const digest = Checksum256.from(digestOf(txHex));
      expect(signature?.recoverDigest(digest).equals(PublicKey.from(publicKey))).toBe(true);
      const [r = 255, s = 255] = [signature?.data.array[1], signature?.data.array[33]];
      expect(Math.max(r, s)).toBeLessThan(0x80);
      expect(hash).toBe(Buffer.from(sha256(hexToBytes(txHex))).toString('hex'));
    });
  });

  test('a message is hashed unless it is a hash', () => {
    const { publicKey } = account(spec);
    const data = Buffer.from(sha256(new TextEncoder().encode('hello'))).toString('hex');
    const signed = signMessage<'EOS'>(source, account(spec), { data: 'hello', publicKey });
    expect(signMessage<'EOS'>(source, account(spec), { data, isHex: true, publicKey })).toBe(signed);
    expect(Signature.from(signed).verifyDigest(Checksum256.from(data), PublicKey.from(publicKey))).toBe(true);
  });

  test('a key of another account is refused', () => {
    const { publicKey } = deriveAccount(readPrivateKey('11'.repeat(32)), { chainType: 'EOS' });
    const input = { chainId, transactions: [{ txHex: RAW, publicKeys: [publicKey] }] };
    expect(() => signTransaction<'EOS'>(source, account(spec), input)).toThrow(
      new Error('public_key_not_found'),
    );
  });
});

describe('Filecoin', () => {
  const require = createRequire(import.meta.url);
  const cbor: typeof import('@ipld/dag-cbor') = require('@ipld/dag-cbor');
  const blsKey = Buffer.from(JSON.stringify({ Type: 'bls', PrivateKey: `${'AQIDBAUG'.repeat(5)}BwA=` }));
  const bls = readPrivateKey(blsKey.toString('hex'));

  test.each<['SECP256K1' | 'BLS', () => [KeySource, Account]]>([
    ['SECP256K1', () => [source, account({ chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0" })]],
    ['BLS', () => [bls, deriveAccount(bls, { chainType: 'FILECOIN' })]],
  ])('signs and names a %s message as its library does', (type, open) => {
    const [key, sender] = open();
    const message = {
      to: 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
      from: sender.address,
      nonce: 300,
      value: '1000000000000000000',
      gasLimit: 2_500_000,
      gasFeeCap: '101183',
      gasPremium: '0',
      method: 0,
      params: '',
    };
    const reference = Message.fromLotus({
      Version: 0,
      To: message.to,
      From: message.from,
      Nonce: message.nonce,
      Value: message.value,
      GasLimit: message.gasLimit,
      GasFeeCap: message.gasFeeCap,
      GasPremium: message.gasPremium,
      Method: 0,
      Params: '',
    });
    const privateKey =
      key.kind === 'PRIVATE_KEY' ? key.privateKey : readPrivateKey(exportPrivateKey(key, sender)).privateKey;
    const data = signFilecoin(privateKey, type, reference).toLotus().Data;
    const signed = signTransaction<'FILECOIN'>(key, sender, message);
    const code = type === 'BLS' ? 2 : 1;
    expect(signed.signature).toEqual({ type: code, data });

    const block = cbor.encode([
      cbor.decode(reference.serialize()),
      Uint8Array.of(code, ...base64.decode(data)),
    ]);
    const cid =
      type === 'BLS'
        ? reference.cidBytes()
        : Uint8Array.of(1, 0x71, 0xa0, 0xe4, 2, 0x20, ...blake2b(block, { dkLen: 32 }));
    expect(signed.cid).toBe(`b${base32(cid)}`);
  });

  test("another account's message is refused", () => {
    const sender = account({ chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0" });
    const to = 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za';
    const amounts = { value: '1', gasLimit: 1, gasFeeCap: '1', gasPremium: '1' };
    const message = { to, from: to, nonce: 0, method: 0, params: '', ...amounts };
    expect(() => signTransaction<'FILECOIN'>(source, sender, message)).toThrow(new Error('invalid_address'));
  });
});

describe('Nervos', () => {
  const require = createRequire(import.meta.url);
  const {
    default: signWitnesses,
  }: typeof import('@nervosnetwork/ckb-sdk-core/lib/signWitnesses') = require('@nervosnetwork/ckb-sdk-core/lib/signWitnesses');
  const {
    addressToScript,
  }: typeof import('@nervosnetwork/ckb-sdk-utils') = require('@nervosnetwork/ckb-sdk-utils');
  const txHash = `0x${'4a'.repeat(32)}`;
  const emptyWitness = { lock: '0x', inputType: '0x', outputType: '0x' };

  function inputOf(cells: { path: string; derivedPath: string }[]): CkbTxInput {
    const outPoints = cells.map((_, index) => ({ txHash: `0x${'0b'.repeat(32)}`, index }));
    return {
      txHash,
      inputs: outPoints.map((previousOutput) => ({ previousOutput, since: '0' })),
      witnesses: cells.map(() => emptyWitness),
      cachedCells: cells.map(({ path, derivedPath }, index) => ({
        derivedPath,
        outPoint: outPoints[index],
        lock: addressToScript(account({ chainType: 'NERVOS', path }).address),
      })),
    };
  }

  test('inputs of one lock share a signature, each lock has its own', () => {
    const paths = ["m/44'/309'/0'/0/0", "m/44'/309'/0'/1/2"] as const;
    const main = account({ chainType: 'NERVOS', path: paths[0] });
    const [first, second] = paths.map(
      (path) => `0x${exportPrivateKey(source, account({ chainType: 'NERVOS', path }))}`,
    );
    const cells = [
      { path: paths[0], derivedPath: '0/0' },
      { path: paths[1], derivedPath: '1/2' },
      { path: paths[0], derivedPath: '0/0' },
    ];
    const sign = (key = '', count = 1) =>
      signWitnesses(key)({
        transactionHash: txHash,
        witnesses: [emptyWitness, ...Array(count - 1).fill('0x')],
      });
    const [shared] = sign(first, 2);
    const [single] = sign(second);
    expect(signTransaction<'NERVOS'>(source, main, inputOf(cells))).toEqual({
      txHash,
      witnesses: [shared, single, '0x'],
    });
  });

  test('a cell under a foreign lock is refused', () => {
    const input = inputOf([{ path: "m/44'/309'/1'/0/0", derivedPath: '0/0' }]);
    const main = account({ chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" });
    expect(() => signTransaction<'NERVOS'>(source, main, input)).toThrow(new Error('invalid_outputs'));
  });
});

function base32(bytes: Uint8Array): string {
  const bits = Array.from(bytes, (byte) => byte.toString(2).padStart(8, '0')).join('');
  const groups = bits.match(/.{1,5}/g) ?? [];
  return groups
    .map((group) => 'abcdefghijklmnopqrstuvwxyz234567'[Number.parseInt(group.padEnd(5, '0'), 2)])
    .join('');
}
