import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { Transaction, verifyMessage, verifyTypedData } from 'ethers';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletAnswer } from '@/native/keyStore/legacy/types';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { startWalletStore } from '@/store/wallets/testStore';
import type { MessageChainType, MessageOf, TransactionOf } from './requests';
import { seal, sealMessage } from './seal';
import type { MessageKind } from './sealed';
import { signByMode, signHW } from './signer';
import type { Authentication } from './signInput';

const { callHardwareDevice, native } = vi.hoisted(() => ({
  callHardwareDevice: vi.fn(),
  native: { calls: 0 },
}));
vi.mock('@/wallet/hardware/device', async (load) => ({ ...(await load<object>()), callHardwareDevice }));
vi.mock('@/native', async () => {
  const { testKeyStore } = await import('@/native/keyStore/testKeyStore');
  const parts = testKeyStore();
  return {
    nativeModule: (name: 'KpxAPI' | 'WalletAPI') => {
      native.calls += 1;
      return parts[name];
    },
  };
});

const HASH = 'ab'.repeat(32);
const RECEIVER = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const accounts: Partial<Record<ChainType, Pick<WalletAnswer, 'id' | 'address' | 'publicKeys'>>> = {};

const derivations = [
  { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0", segWit: 'NONE' },
  { chainType: 'BITCOINCASH', path: "m/44'/145'/0'/0/0", segWit: 'NONE' },
  { chainType: 'TRON', path: "m/44'/195'/0'/0/0" },
  { chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" },
  { chainType: 'KUSAMA', path: '' },
  { chainType: 'POLKADOT', path: '' },
  { chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0", curve: 'SECP256k1' },
  { chainType: 'TEZOS', path: "m/44'/1729'/0'/0'", curve: 'ED25519' },
];

beforeAll(async () => {
  const labels = { name: 'me', passwordHint: '', source: 'RECOVERED_IDENTITY' };
  const secret = { mnemonic: PHRASE, password: PASSWORD };
  const { identifier } = await legacyKeyStore.recoverIdentity({
    ...labels,
    ...secret,
    network: 'MAINNET',
    segWit: 'P2WPKH',
  });
  const chainTypes = ['ETHEREUM', 'BITCOIN', 'EOS', 'COSMOS'];
  const request = { chainTypes, identifier, password: PASSWORD };
  for (const wallet of await legacyKeyStore.deriveWalletsFromIdentity(request)) {
    accounts[wallet.chainType] = wallet;
  }
  const { id } = await callKeyStore('hd_store_import', secret);
  const derived = await callKeyStore('keystore_common_derive', { id, password: PASSWORD, derivations });
  for (const { chainType, address } of derived.accounts) accounts[chainType as ChainType] = { id, address };
});

beforeEach(() => {
  startWalletStore();
  native.calls = 0;
});

const account = (chainType: ChainType) => accounts[chainType] ?? { id: '', address: '', publicKeys: [] };

/** The fields are those that the chain's form has prepared. */
function sign(chainType: ChainType, fields: object, authentication: Authentication = { password: PASSWORD }) {
  const { id: fileId, address } = account(chainType);
  const request = { chainType, address, fileId, ...fields } as unknown as TransactionOf;
  return signByMode(seal(request), authentication);
}

function signMessage(
  chainType: MessageChainType,
  fields: object,
  kind?: MessageKind,
  authentication: Authentication = { password: PASSWORD },
) {
  const { id: fileId, address } = account(chainType);
  const request = { chainType, address, fileId, ...fields } as unknown as MessageOf;
  return signByMode(sealMessage(request, kind), authentication);
}

const coins = (chainType: ChainType) => ({
  to: account(chainType).address,
  amount: '60000',
  fee: '1000',
  internalUsed: 4,
  outputs: [
    {
      txHash: HASH,
      vout: 0,
      amount: '100000',
      address: account(chainType).address,
      derivedPath: '0/0',
    },
  ],
  changeAddress: account(chainType).address,
});

const raw = { rawData: '0a02'.repeat(20) };
const hex = expect.stringMatching(/^(0x)?[\da-f]{64,}$/);

async function nervosInput() {
  const { id, address } = account('NERVOS');
  const { publicKey } = await callKeyStore('get_public_key', { id, chainType: 'NERVOS', address });
  const digest = blake2b(hexToBytes(publicKey), {
    dkLen: 32,
    personalization: utf8ToBytes('ckb-default-hash'),
  });
  const outPoint = { txHash: `0x${HASH}`, index: 0 };
  const lock = {
    args: `0x${bytesToHex(digest.slice(0, 20))}`,
    codeHash: '0x9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8',
    hashType: 'type',
  };
  return {
    txHash: `0x${HASH}`,
    inputs: [{ previousOutput: outPoint, since: '0' }],
    witnesses: [{ lock: '0x', inputType: '0x', outputType: '0x' }],
    cachedCells: [{ capacity: '10000000000', lock, outPoint, derivedPath: '0/0' }],
  };
}

test.each<[ChainType, () => object | Promise<object>, unknown]>([
  ['BITCOIN', () => ({ ...coins('BITCOIN'), chainId: 0, segWit: 'P2WPKH' }), { sign: hex, hash: hex }],
  ['LITECOIN', () => coins('LITECOIN'), { sign: hex, hash: hex }],
  ['BITCOINCASH', () => coins('BITCOINCASH'), { sign: hex, hash: hex }],
  [
    'EOS',
    () => ({
      chainId: HASH,
      from: 'alice1234512',
      actions: [{ name: 'buyrambytes' }],
      transactions: [
        { txHex: '00'.repeat(20), publicKeys: account('EOS').publicKeys?.map(({ publicKey }) => publicKey) },
      ],
    }),
    [{ hash: hex, signs: expect.arrayContaining([expect.stringMatching(/^SIG_K1_/)]) }],
  ],
  ['TRON', () => ({ rawTx: { raw_data_hex: raw.rawData } }), { sign: hex }],
  [
    'NERVOS',
    async () => ({ input: await nervosInput() }),
    { hash: `0x${HASH}`, sign: [expect.stringMatching(/^0x55000000/)] },
  ],
  ['KUSAMA', () => ({ input: raw }), { sign: hex }],
  ['POLKADOT', () => ({ input: raw }), { sign: hex }],
  [
    'FILECOIN',
    () => ({
      input: {
        to: account('FILECOIN').address,
        from: account('FILECOIN').address,
        nonce: 1,
        value: '1000',
        gasLimit: 1000,
        gasFeeCap: '100',
        gasPremium: '10',
        method: 0,
        params: '',
      },
    }),
    { hash: expect.stringMatching(/^baf/), sign: { type: 1, data: expect.any(String) } },
  ],
  [
    'TEZOS',
    () => ({ operationBytes: HASH }),
    { signature: expect.any(String), edsig: expect.stringMatching(/^edsig/), sbytes: expect.any(String) },
  ],
])('signs a transaction of %s', async (chainType, prepare, expected) => {
  const fields = await prepare();
  expect(await sign(chainType, fields)).toEqual(expected);
  await expect(sign(chainType, fields, { password: 'wrong' })).rejects.toThrow('password_incorrect');
});

test('signs an Ethereum transaction for the network that the request names', async () => {
  const request = { chainId: 137, to: RECEIVER, gas: '21000', nonce: '0x1a', value: '5' };
  const read = async (fields: object) => {
    const { sign: signed } = (await sign('ETHEREUM', { ...request, ...fields })) as { sign: string };
    return Transaction.from(signed);
  };
  expect(await read({ gasPrice: '30' })).toMatchObject({
    type: 0,
    from: account('ETHEREUM').address,
    to: RECEIVER,
    chainId: 137n,
    nonce: 26,
    value: 5n,
    gasPrice: 30n,
  });
  const creation = { to: undefined, value: undefined, nonce: 0, data: '0x6000' };
  expect(await read({ ...creation, type: 2, maxFeePerGas: '9', maxPriorityFeePerGas: '1' })).toMatchObject({
    type: 2,
    to: null,
    value: 0n,
    nonce: 0,
    maxFeePerGas: 9n,
  });
});

test('signs a Cosmos transaction, whose record carries no secret', async () => {
  const { address } = account('COSMOS');
  const fields = {
    chainId: 'cosmoshub-4',
    sequence: '1',
    accountNumber: '2',
    fee: { amount: [{ denom: 'uatom', amount: '500' }], gas: '80000' },
    msgs: [
      {
        typeUrl: '/cosmos.bank.v1beta1.MsgSend',
        value: { fromAddress: address, toAddress: address, amount: [{ denom: 'uatom', amount: '1' }] },
      },
    ],
    memo: '',
  };
  const signed = await sign('COSMOS', fields);
  expect(signed).toMatchObject({ sign: expect.stringMatching(/^[\w+/]{86}==$/), pubKey: hex });
  expect(JSON.stringify(signed)).not.toContain(PASSWORD);
});

test('signs messages by chain and kind', async () => {
  const { address } = account('ETHEREUM');
  const personal = (await signMessage('ETHEREUM', { data: 'hello' })) as { sign: string };
  expect(verifyMessage('hello', personal.sign)).toBe(address);

  const domain = { name: 'Velmora', chainId: 1 };
  const types = { Note: [{ name: 'text', type: 'string' }] };
  const message = { text: 'hello' };
  const data = JSON.stringify({
    domain,
    message,
    primaryType: 'Note',
    types: {
      ...types,
      EIP712Domain: [
        { name: 'name', type: 'string' },
        { name: 'chainId', type: 'uint256' },
      ],
    },
  });
  const typed = (await signMessage('ETHEREUM', { data }, 'typedData')) as { sign: string };
  expect(verifyTypedData(domain, types, message, typed.sign)).toBe(address);

  const eos = { data: 'hello', publicKey: account('EOS').publicKeys?.[0]?.publicKey };
  expect(await signMessage('EOS', eos)).toEqual({ sign: expect.stringMatching(/^SIG_K1_/) });
  const [text, bytes] = await Promise.all(
    ['hello', '0xcafe'].map((value) => signMessage('TRON', { data: value, useTronHeader: true })),
  );
  expect([text, bytes]).toEqual([{ sign: hex }, { sign: hex }]);
  expect(await signMessage('ETHEREUM', { data: 'proof' }, 'proof')).toEqual({ sign: hex });
});

test('signs with the derived key that biometrics released', async () => {
  const { id } = account('TRON');
  await callKeyStore('cache_derived_key', { id, password: PASSWORD });
  const { derivedKey } = await callKeyStore('get_derived_key', { id });
  const authentication = { password: '', derivedKey };
  const transaction = { rawTx: { raw_data_hex: raw.rawData } };
  expect(await sign('TRON', transaction, authentication)).toEqual({ sign: hex });
  expect(await signMessage('TRON', { data: 'hi' }, 'message', authentication)).toEqual({ sign: hex });
});

test('a request that can not be signed reaches no key', () => {
  expect(() => sign('ETHEREUM2', {})).toThrow('invalid chainType');
  const withData = { ...coins('BITCOINCASH'), extra: { opReturn: '0x01' } };
  expect(() => sign('BITCOINCASH', withData)).toThrow('invalid_opreturn');
  expect(native.calls).toBe(0);
});

test('nothing changes once a request is sealed', async () => {
  const request = {
    to: RECEIVER,
    value: '5',
    chainId: 1,
    accessList: [{ address: RECEIVER, storageKeys: [] }],
  };
  const sealed = seal({ chainType: 'ETHEREUM', address: account('ETHEREUM').address, ...request });
  request.value = '6';
  expect(sealed.input.value).toBe('5');
  expect(() => request.accessList.pop()).toThrow(TypeError);
  expect(() => Object.assign(sealed.input, { to: '' })).toThrow(TypeError);
});

test('the hardware wallet gets the path that its chain needs, and signs no proofs', async () => {
  const fields = {
    BITCOIN: { ...coins('BITCOIN'), chainId: 0, segWit: 'P2WPKH', internalUsed: 0 },
    ETHEREUM: { to: RECEIVER, chainId: 10, gas: '1', gasPrice: '1', nonce: 0 },
  };
  const signOnDevice = async (chainType: keyof typeof fields, path: string) => {
    const { sign: signature } = (await sign(chainType, fields[chainType])) as { sign: string };
    callHardwareDevice.mockResolvedValueOnce({ signature, txHash: 'h' });
    const { address } = account(chainType);
    const sealed = seal({ chainType, address, ...fields[chainType] } as TransactionOf);
    expect(await signHW(sealed, { path, network: 'MAINNET' })).toEqual({ hash: 'h', sign: signature });
  };
  await signOnDevice('BITCOIN', "m/49'/0'/0'/0/0");
  await signOnDevice('ETHEREUM', "m/44'/60'/0'/0/0");
  expect(callHardwareDevice.mock.calls.map(([, { path, input }]) => [path, input])).toEqual([
    ["m/49'/0'/0'", expect.objectContaining({ changeAddressIndex: 1, protocol: 'BITCOIN' })],
    ["m/44'/60'/0'/0/0", expect.objectContaining({ chainId: '10', nonce: '0', gasLimit: '1' })],
  ]);
  const proof = sealMessage({ chainType: 'ETHEREUM', address: RECEIVER, data: 'x' }, 'proof');
  await expect(signHW(proof, { path: '' })).rejects.toThrow('unrecognized sign mode');
});
