/*
 * Signs with one in-memory key store through both of its bridges and checks what comes back. The
 * setup recovers an identity and derives wallets for the older bridge, then imports the same
 * phrase and derives accounts for the newer one. The tests look these up by chain type in
 * `wallets` and `accounts`, so they depend on that setup. Where ethers can recover a signer, it
 * must be the wallet's address; elsewhere the form, length or prefix of the answer is checked.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { Transaction, TypedDataEncoder, verifyMessage, verifyTypedData } from 'ethers';
import { beforeAll, describe, expect, it } from 'vitest';
import type { TransactionRequest, WalletAnswer } from './legacy/types';
import { messages, PASSWORD, PHRASE, testKeyStore } from './testKeyStore';

const { WalletAPI, call } = testKeyStore();
const HASH = 'ab'.repeat(32);
const wallets: Record<string, WalletAnswer> = {};
const accounts: Record<string, string> = {};
let hdStore = '';

/**
 * The Bitcoin path ends at the account level and the Litecoin one goes down to an address, yet
 * both are later signed with the relative path `0/0`.
 */
const derivations = [
  { chainType: 'BITCOIN', path: "m/44'/0'/0'", segWit: 'P2WPKH' },
  { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0", segWit: 'NONE' },
  { chainType: 'BITCOINCASH', path: "m/44'/145'/0'/0/0", segWit: 'NONE' },
  { chainType: 'TRON', path: "m/44'/195'/0'/0/0" },
  { chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" },
  { chainType: 'KUSAMA', path: '' },
  { chainType: 'POLKADOT', path: '' },
  { chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0", curve: 'SECP256k1' },
  { chainType: 'TEZOS', path: "m/44'/1729'/0'/0'", curve: 'ED25519' },
];

// Order counts: wallets are derived from an identity that must exist by then, and the derivation
// on the newer bridge needs the id that the import returns.
beforeAll(async () => {
  const identity = await WalletAPI.recoverIdentity({
    name: 'me',
    password: PASSWORD,
    passwordHint: '',
    network: 'MAINNET',
    source: 'RECOVERED_IDENTITY',
    segWit: 'P2WPKH',
    mnemonic: PHRASE,
  });
  const chainTypes = ['ETHEREUM', 'BITCOIN', 'EOS', 'COSMOS'];
  for (const wallet of await WalletAPI.deriveWalletsFromIdentity({
    ...identity,
    password: PASSWORD,
    chainTypes,
  })) {
    wallets[wallet.chainType] = wallet;
  }
  hdStore = (await call('hd_store_import', messages.importPhrase, { mnemonic: PHRASE, password: PASSWORD }))
    .id;
  const request = { id: hdStore, password: PASSWORD, derivations };
  for (const { chainType, address } of (await call('keystore_common_derive', messages.derive, request))
    .accounts) {
    accounts[chainType] = address;
  }
});

/**
 * The fixed fields come after the spread, so a request can't replace them. A chain without a
 * wallet still reaches the key store, with an empty id.
 */
const signOld = (chainType: string, request: object) =>
  WalletAPI.signTransaction({
    ...request,
    id: wallets[chainType]?.id ?? '',
    password: PASSWORD,
    chainType,
  } as TransactionRequest);

const ethereum = {
  to: '0x70997970C51812dc3A010C7d01b50e0d17dc79C8',
  nonce: '5',
  gasLimit: '21000',
  value: '1000000000000000000',
  data: '0x',
  chainId: '1',
  accessList: [],
};

describe('the older bridge', () => {
  // The request names its type in three ways: not at all, as the string '0x1' and as the number 2.
  // The second column is what must come out.
  it.each([
    ['legacy', 0, { gasPrice: '30000000000' }],
    ['with an access list', 1, { gasPrice: '30000000000', type: '0x1' }],
    ['with a priority fee', 2, { maxFeePerGas: '30000000000', maxPriorityFeePerGas: '1000000000', type: 2 }],
  ])('signs an Ethereum transaction %s', async (_name, type, fees) => {
    const answer = await signOld('ETHEREUM', { ...ethereum, ...fees });
    const { sign = '', hash } = answer as { sign: string; hash: string };
    // ethers parses the signed bytes and recovers `from` out of the signature, so a match with the
    // wallet's address shows that its key signed these very fields. It also computes `hash`
    // itself, which checks the one in the answer.
    const transaction = Transaction.from(sign);
    expect(transaction).toMatchObject({
      type,
      from: wallets.ETHEREUM?.address,
      to: ethereum.to,
      nonce: 5,
      value: 10n ** 18n,
      chainId: 1n,
      hash,
    });
  });

  it('signs Ethereum messages that recover to the wallet', async () => {
    const { id = '', address } = wallets.ETHEREUM ?? {};
    const request = { id, password: PASSWORD };
    const text = await WalletAPI.personalSign({ ...request, data: 'hello', isHex: false });
    expect(verifyMessage('hello', text)).toBe(address);
    // With `isHex` the data means the two bytes 0 and 255. The check needs a byte array, since
    // ethers would read a string as UTF-8 text.
    const bytes = await WalletAPI.personalSign({ ...request, data: '0x00ff', isHex: true });
    expect(verifyMessage(Uint8Array.of(0, 255), bytes)).toBe(address);

    const domain = { name: 'Velmora', chainId: 1 };
    const types = { Note: [{ name: 'text', type: 'string' }] };
    const message = { text: 'hello' };
    // `getPayload` adds the domain's type and the primary type, giving the complete EIP-712
    // document. It goes in as JSON text even though `isHex` is set.
    const data = JSON.stringify(TypedDataEncoder.getPayload(domain, types, message));
    expect(
      verifyTypedData(domain, types, message, await WalletAPI.sign({ ...request, data, isHex: true })),
    ).toBe(address);

    const proof = { data: 'I own this wallet', isHex: false };
    const signature = await WalletAPI.sign({ ...request, ...proof });
    expect(await WalletAPI.ecRecover({ ...proof, signature })).toBe(address);
    // Recovery with another text usually yields a different address and no error, so the
    // expectation is on inequality and not on a rejection.
    expect(await WalletAPI.ecRecover({ ...proof, data: 'another text', signature })).not.toBe(address);
  });

  it('signs for Bitcoin, EOS and Cosmos', async () => {
    const { address = '' } = wallets.BITCOIN ?? {};
    const bitcoin = await signOld('BITCOIN', {
      to: address,
      amount: '60000',
      fee: '1000',
      internalUsed: 4,
      outputs: [{ txHash: HASH, vout: 0, amount: '100000', address, derivedPath: '0/0' }],
      segWit: 'P2WPKH',
      protocol: 'BITCOIN',
      extra: { opReturn: '0x68656c6c6f' },
    });
    // The prefix is version 2 in little-endian order (`02000000`), the SegWit marker and flag
    // (`0001`) and one input (`01`). Without SegWit the input count would follow the version
    // directly.
    expect(bitcoin).toEqual({
      sign: expect.stringMatching(/^02000000000101/),
      hash: expect.stringMatching(/^[\da-f]{64}$/),
    });

    const [{ publicKey = '' } = {}] = wallets.EOS?.publicKeys ?? [];
    const eos = { chainId: HASH, transactions: [{ txHex: '00'.repeat(20), publicKeys: [publicKey] }] };
    expect(await signOld('EOS', eos)).toMatchObject([{ signs: [expect.stringMatching(/^SIG_K1_/)] }]);
    const message = { id: wallets.EOS?.id ?? '', password: PASSWORD, data: 'hello', isHex: false };
    expect(await WalletAPI.eosEcSign({ ...message, publicKey })).toMatch(/^SIG_K1_/);
    const foreign = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';
    await expect(WalletAPI.eosEcSign({ ...message, publicKey: foreign })).rejects.toThrow('wallet_not_found');

    const { id = '' } = wallets.COSMOS ?? {};
    expect(await WalletAPI.getPublicKey({ id })).toMatch(/^0[23][\da-f]{64}$/);
    const { sign } = (await signOld('COSMOS', { data: '0a00' })) as { sign: string };
    expect(Buffer.from(sign, 'base64')).toHaveLength(64);
  });
});

describe('the newer bridge', () => {
  // A function because the addresses exist only once the setup has run. Of the 100,000 put in,
  // 60,000 are paid and 1,000 are the fee, which leaves 39,000.
  const coin = (chainType: string, derivedPath = '0/0') => ({
    to: accounts[chainType],
    amount: 60_000,
    fee: 1000,
    changeAddressIndex: 5,
    unspents: [{ txHash: HASH, vout: 1, amount: 100_000, address: accounts[chainType], derivedPath }],
    segWit: chainType === 'BITCOIN' ? 'P2WPKH' : 'NONE',
  });
  const raw = { rawData: '0a02'.repeat(20) };
  const signature = expect.stringMatching(/^(0x)?[\da-f]+$/);
  const forks = ['transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'] as const;
  const substrate = ['transaction.SubstrateRawTxIn', 'transaction.SubstrateTxOut'] as const;

  // Vitest builds this table while it collects the tests, before `beforeAll` fills `accounts`. The
  // inputs are therefore functions, called inside the test; plain objects would hold undefined
  // addresses.
  it.each([
    ['BITCOIN', forks, () => coin('BITCOIN'), { signature }],
    ['LITECOIN', forks, () => coin('LITECOIN'), { signature }],
    ['BITCOINCASH', forks, () => coin('BITCOINCASH'), { signature }],
    ['TRON', ['transaction.TronTxInput', 'transaction.TronTxOutput'], () => raw, { signatures: [signature] }],
    ['KUSAMA', substrate, () => raw, { signature }],
    ['POLKADOT', substrate, () => raw, { signature }],
    [
      'FILECOIN',
      ['transaction.UnsignedMessage', 'transaction.SignedMessage'],
      () => ({
        to: accounts.FILECOIN,
        from: accounts.FILECOIN,
        nonce: 1,
        value: '1000',
        gasLimit: 1000,
        gasFeeCap: '100',
        gasPremium: '10',
        method: 0,
        params: '',
      }),
      { cid: expect.stringMatching(/^baf/), message: { nonce: 1, gasLimit: 1000 }, signature: { type: 1 } },
    ],
    [
      'TEZOS',
      ['transaction.TezosRawTxIn', 'transaction.TezosTxOut'],
      () => ({ rawData: HASH }),
      { edsig: expect.stringMatching(/^edsig/) },
    ],
  ] as const)(
    'signs a transaction of %s',
    async (chainType, [inputName, outputName], makeInput, expected) => {
      const request = { id: hdStore, chainType, address: accounts[chainType] };
      const input = { name: inputName, message: makeInput() } as never;
      const names = ['api.SignParam', outputName] as const;
      // First everything is right, then only the password is wrong, then only the address, which
      // no account has without its first character. So each error code has a single cause.
      expect(await call('sign_tx', names, { ...request, password: PASSWORD }, input)).toMatchObject(expected);
      await expect(call('sign_tx', names, { ...request, password: 'wrong' }, input)).rejects.toThrow(
        'password_incorrect',
      );
      await expect(
        call('sign_tx', names, { ...request, address: accounts.TRON?.slice(1), password: PASSWORD }, input),
      ).rejects.toThrow('wallet_not_found');
    },
  );

  it('signs a Nervos transaction', async () => {
    const { publicKey } = await call('get_public_key', ['api.PublicKeyParam', 'api.PublicKeyResult'], {
      id: hdStore,
      chainType: 'NERVOS',
      address: accounts.NERVOS,
    });
    const { blake2b } = await import('@noble/hashes/blake2.js');
    // The lock names its owner by the first 20 bytes of a 32-byte BLAKE2b digest of the public
    // key. The personalization has the 16 bytes that BLAKE2b requires, and without it the digest
    // would differ.
    const hash = blake2b(Buffer.from(publicKey, 'hex'), {
      dkLen: 32,
      personalization: Buffer.from('ckb-default-hash'),
    });
    const outPoint = { txHash: `0x${HASH}`, index: 0 };
    const lock = {
      args: `0x${bytesToHex(hash.slice(0, 20))}`,
      codeHash: '0x9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8',
      hashType: 'type',
    };
    const message = {
      txHash: `0x${HASH}`,
      inputs: [{ previousOutput: outPoint, since: '0' }],
      witnesses: [{ lock: '0x', inputType: '0x', outputType: '0x' }],
      cachedCells: [{ capacity: '10000000000', lock, outPoint, derivedPath: '0/0' }],
    };
    const output = await call(
      'sign_tx',
      ['api.SignParam', 'transaction.CkbTxOutput'],
      { id: hdStore, password: PASSWORD, chainType: 'NERVOS', address: accounts.NERVOS },
      { name: 'transaction.CkbTxInput', message },
    );
    // The witness starts with its own length in little-endian order: 0x55 is 85 bytes, made of 16
    // for the header, 4 for the length of the lock field and 65 for the signature.
    expect(output).toEqual({ txHash: message.txHash, witnesses: [expect.stringMatching(/^0x55000000/)] });
  });

  it('signs a Tron message and serves zkSync', async () => {
    const tron = await call(
      'tron_sign_msg',
      ['api.SignParam', 'transaction.TronMessageOutput'],
      { id: hdStore, password: PASSWORD, chainType: 'TRON', address: accounts.TRON },
      { name: 'transaction.TronMessageInput', message: { value: 'hello', isTronHeader: true } },
    );
    expect(tron.signature).toMatch(/^0x[\da-f]{130}$/);

    // These calls take no store id and no password. The private key made from the seed feeds the
    // other two, which give 20 bytes (40 digits) and 96 bytes (192 digits).
    const { privKey } = await call(
      'zksync_private_key_from_seed',
      ['api.ZksyncPrivateKeyFromSeedParam', 'api.ZksyncPrivateKeyFromSeedResult'],
      { seed: HASH },
    );
    const { pubKeyHash } = await call(
      'zksync_private_key_to_pubkey_hash',
      ['api.ZksyncPrivateKeyToPubkeyHashParam', 'api.ZksyncPrivateKeyToPubkeyHashResult'],
      { privKey },
    );
    expect(pubKeyHash).toMatch(/^[\da-f]{40}$/);
    const musig = await call('zksync_sign_musig', ['api.ZksyncSignMusigParam', 'api.ZksyncSignMusigResult'], {
      privKey,
      bytes: '00ff',
    });
    expect(musig.signature).toMatch(/^[\da-f]{192}$/);
  });
});
