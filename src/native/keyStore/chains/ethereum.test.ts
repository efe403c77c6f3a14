/*
 * Checks Ethereum signing against three judges: a local node that mines the signed transactions,
 * the ethers library that recovers signers and encodes values on its own, and known signatures and
 * hashes. The first `beforeAll` opens one phrase and derives one account, which the transaction
 * and message tests share. The node lives only for the first `describe`, whose rows run one after
 * another on the same account. The remaining tests need no network and mostly check which input is
 * refused, and with which message.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import {
  AbiCoder,
  concat,
  hexlify,
  id,
  JsonRpcProvider,
  keccak256,
  verifyMessage,
  verifyTypedData,
} from 'ethers';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import type { Account, EthereumTxInput, KeySource } from '@/native/keyStore/chains/types';
import {
  deriveAccount,
  openMnemonic,
  readPrivateKey,
  recoverEthereumSigner,
  signMessage,
  signTransaction,
} from '.';
import { readSignedData, typedDataHash } from './typedData';

let source: KeySource;
let account: Account;
beforeAll(async () => {
  source = await openMnemonic('test test test test test test test test test test test junk');
  account = deriveAccount(source, { chainType: 'ETHEREUM', path: "m/44'/60'/0'/0/0" });
});

describe('a local node accepts every kind of transaction', () => {
  let node: ChildProcess;
  let provider: JsonRpcProvider;

  beforeAll(async () => {
    // Port 0 lets the system choose a free port, so the address is known only from what the node
    // prints.
    node = spawn('node_modules/.bin/anvil', ['--port', '0', '--chain-id', '31337'], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    const url = await new Promise<string>((resolve, reject) => {
      // Without this a node that stops at once would leave the promise pending until the hook
      // times out.
      node.once('exit', () => reject(new Error('the node has stopped')));
      node.stdout?.on('data', (output) => {
        const address = /Listening on (\S+)/.exec(String(output))?.[1];
        if (address) resolve(`http://${address}`);
      });
    });
    // `staticNetwork` spares the provider from asking for the chain id. A `cacheTimeout` of -1
    // turns its short cache off; otherwise a row could read the transaction count from before the
    // previous row and reuse its nonce.
    provider = new JsonRpcProvider(url, 31337, { staticNetwork: true, cacheTimeout: -1 });
  });

  afterAll(() => {
    // Both may still be undefined here if the start of the node failed.
    provider?.destroy();
    node?.kill();
  });

  const to = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
  const accessList = [{ address: to, storageKeys: [`0x${'00'.repeat(32)}`] }];
  // One decimal and one hex text, to take both through the number reader: 0x3b9aca00 is
  // 1000000000, below the maximum of 3000000000.
  const fees = { maxFeePerGas: '3000000000', maxPriorityFeePerGas: '0x3b9aca00' };

  // The number is the type that the node must report. The third row also carries a gas price of 1,
  // which has to be ignored, and the fourth names no type, so that the two fees alone must lead to
  // 2.
  test.each<[string, number, Partial<EthereumTxInput>]>([
    ['legacy', 0, { to, gasPrice: '3000000000', accessList: [] }],
    ['EIP-2930', 1, { to, type: '0x1', gasPrice: '3000000000', accessList }],
    ['EIP-1559', 2, { to, type: 2, gasPrice: '1', accessList: [], ...fees }],
    ['EIP-1559 by its fees alone', 2, { to, ...fees }],
    ['contract creation', 0, { to: '', data: '0x6001600055', gasPrice: '3000000000', value: '0' }],
  ])('%s', async (_kind, type, fields) => {
    const nonce = await provider.getTransactionCount(account.address);
    // `fields` comes last so that a row can replace a default, as contract creation does with
    // `data` and `value`.
    const signed = signTransaction<'ETHEREUM'>(source, account, {
      nonce: String(nonce),
      gasLimit: '100000',
      value: '1000000000000000001',
      data: '',
      chainId: '31337',
      ...fields,
    });
    const sent = await provider.broadcastTransaction(signed.sign);
    // The node works out `from` by recovering the signer, so a wrong signature would show up as
    // another address.
    expect(sent).toMatchObject({ hash: signed.hash, from: account.address, type });
    // Waiting for the receipt also makes sure that the next row counts this transaction in its
    // nonce.
    expect((await sent.wait())?.status).toBe(1);
  });
});

test.each<[string, Partial<EthereumTxInput>, string]>([
  ['no chain id', { chainId: '' }, 'invalid_chain_id'],
  ['a fraction of a wei', { value: '1.5' }, 'invalid_amount'],
  [
    'a receiver with a wrong checksum',
    { to: '0x70997970c51812dc3A010C7d01b50e0d17dc79C8' },
    'invalid_transaction',
  ],
  ['a number that is already rounded', { value: 2 ** 53 }, 'invalid_amount'],
  ['a number without end', { value: '1e999999999' }, 'invalid_amount'],
  ['half a byte of data', { data: '0x123' }, 'invalid_data'],
  ['value for nobody', { value: 1 }, 'invalid_address'],
  ['a type it does not know', { type: 3 }, 'transaction_type_not_supported'],
])('%s is refused', (_fault, fields, message) => {
  // The shared input has no receiver and no data and would by itself end in "invalid_address", as
  // the row with value for nobody shows. Each other row must therefore fail before that check or
  // bring its own `to`.
  const input = { chainId: 1, gasPrice: 1, gasLimit: 21000, ...fields };
  // An error object makes the whole message count; a plain string would also match as a part of a
  // longer one.
  expect(() => signTransaction<'ETHEREUM'>(source, account, input)).toThrow(new Error(message));
});

describe('messages', () => {
  test.each<[string, { data: string; isHex?: boolean }, string | Uint8Array]>([
    ['text', { data: 'héllo' }, 'héllo'],
    ['prefixed hex', { data: '0x68656c6c6f' }, 'hello'],
    ['hex by its flag', { data: 'ff00', isHex: true }, Uint8Array.of(255, 0)],
    ['hex digits without a flag', { data: 'ff00' }, 'ff00'],
  ])('%s', (_kind, input, meaning) => {
    // Hex counts as bytes only with a prefix or the flag: "ff00" is two bytes with the flag and
    // four characters without it.
    const signature = signMessage<'ETHEREUM'>(source, account, { kind: 'personal', ...input });
    expect(verifyMessage(meaning, signature)).toBe(account.address);
  });

  test('a proof without the hex flag names its signer', () => {
    const signature = signMessage<'ETHEREUM'>(source, account, { kind: 'personal', data: '[{"value":"7"}]' });
    expect(recoverEthereumSigner({ data: '[{"value":"7"}]', signature, isHex: false })).toBe(account.address);
    // Recovery from other data does not fail but yields some other address, so callers must
    // compare the result.
    expect(recoverEthereumSigner({ data: '[{"value":"8"}]', signature })).not.toBe(account.address);
  });

  // The example of EIP-712: its key is the Keccak-256 hash of "cow".
  const person = [
    { name: 'name', type: 'string' },
    { name: 'wallet', type: 'address' },
  ];
  const mail = [
    { name: 'from', type: 'Person' },
    { name: 'to', type: 'Person' },
    { name: 'contents', type: 'string' },
  ];
  const domain = {
    name: 'Ether Mail',
    version: '1',
    chainId: 1,
    verifyingContract: '0xCcCCccccCCCCcCCCCCCcCcCccCcCCCcCcccccccC',
  };
  const message = {
    from: { name: 'Cow', wallet: '0xCD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826' },
    to: { name: 'Bob', wallet: '0xbBbBBBBbbBBBbbbBbbBbbbbBBbBbbbbBbBbbBBbB' },
    contents: 'Hello, Bob!',
  };
  const types = { Person: person, Mail: mail };
  const domainType = [
    { name: 'name', type: 'string' },
    { name: 'version', type: 'string' },
    { name: 'chainId', type: 'uint256' },
    { name: 'verifyingContract', type: 'address' },
  ];
  const published =
    '0x4355c47d63924e8a72e509b65029052eb6c299d53a04e167c5775fd466751c9d07299936d304c153f6443dfa05f40ff007d72911b6f72307f996231605b915621c';

  test('typed data, as JSON or as its hash', () => {
    const cow = readPrivateKey('c85ef7d79691fe79573b1a7064c19c1a9819ebdbd1faaab1a8ec92344438aaf4');
    const owner = deriveAccount(cow, { chainType: 'ETHEREUM' });
    // Nothing reachable from `Mail` uses this type, so it must not change the hash.
    const unused = [{ name: 'mail', type: 'Mail[]' }];
    const data = JSON.stringify({
      types: { EIP712Domain: domainType, Unused: unused, ...types },
      primaryType: 'Mail',
      domain,
      message,
    });
    const hash = 'be609aee343fb3c4b28e1df9e632fca64fcfaede20f02e86244efddf30957bd2';
    // The JSON, its bare hash and the prefixed hash must all give one signature. Comparing with a
    // constant works only while signing is deterministic.
    for (const text of [data, hash, `0x${hash}`]) {
      expect(signMessage<'ETHEREUM'>(cow, owner, { kind: 'typed', data: text })).toBe(published);
      expect(recoverEthereumSigner({ data: text, signature: published, isHex: true })).toBe(owner.address);
    }
    // Ethers finds the primary type by itself, as the one that no other refers to. `Unused` or
    // `EIP712Domain` would be a second candidate, so neither is passed.
    expect(verifyTypedData(domain, types, message, published)).toBe(owner.address);
  });

  const hashOf = (types: object, primaryType: string, message: object) =>
    hexlify(typedDataHash(JSON.stringify({ types, primaryType, domain: {}, message })));
  // A domain without fields is hashed from its type hash alone.
  const emptyDomain = keccak256(id('EIP712Domain()'));

  test('numbers without a size keep their name, as contracts hash them', () => {
    const types = {
      EIP712Domain: [],
      Order: [
        { name: 'amount', type: 'uint' },
        { name: 'changes', type: 'int[2]' },
      ],
    };
    // An array is hashed over its members, each widened to 32 bytes. The type text below keeps
    // `int` and `uint`, although the values are encoded as 256-bit numbers.
    const changes = keccak256(AbiCoder.defaultAbiCoder().encode(['int256', 'int256'], [-1, 2]));
    const order = AbiCoder.defaultAbiCoder().encode(
      ['bytes32', 'uint256', 'bytes32'],
      [id('Order(uint amount,int[2] changes)'), 7, changes],
    );
    const expected = keccak256(concat(['0x1901', emptyDomain, keccak256(order)]));
    expect(hashOf(types, 'Order', { amount: '7', changes: [-1, '2'] })).toBe(expected);
    // `int[2]` asks for exactly two members; one is refused rather than padded.
    expect(() => hashOf(types, 'Order', { amount: 7, changes: [1] })).toThrow('invalid_toSignData');
  });

  // Each row breaks the type text that gets hashed. In the second, a single member would be
  // written as "Permit(address spender,uint256 value)", which reads as two; in the last, a list
  // type hides an address in the same manner.
  test.each<[string, string, { type: string; name: string }[]]>([
    [
      'a member twice',
      'Permit',
      [
        { type: 'address', name: 'spender' },
        { type: 'bool', name: 'spender' },
      ],
    ],
    ['a member in the name of another', 'Permit', [{ type: 'address', name: 'spender,uint256 value' }]],
    [
      'a struct in the name of another',
      'Permit(address spender)Login',
      [{ type: 'address', name: 'spender' }],
    ],
    ['a member in the type of an empty list', 'Permit', [{ type: 'address spender,bool[]', name: 'list' }]],
  ])('refuses types that a contract reads otherwise than a person: %s', (_case, name, fields) => {
    const { wallet } = message.to;
    // Holds a value for the members of all rows, so that the types and not an absent value cause
    // the refusal.
    const values = { spender: wallet, 'spender,uint256 value': wallet, list: [] };
    expect(() => hashOf({ EIP712Domain: [], [name]: fields }, name, values)).toThrow('invalid_toSignData');
  });

  test('a struct may hold its own kind, which ends where there is none', () => {
    const person = [
      { name: 'name', type: 'string' },
      { name: 'mother', type: 'Person' },
      { name: 'father', type: 'Person' },
    ];
    // Parents are left out in some places and null in another; both must end the recursion.
    const family = {
      types: { EIP712Domain: domainType, Person: person },
      primaryType: 'Person',
      domain: { ...domain, name: 'Family Tree' },
      message: {
        name: 'Jon',
        mother: { name: 'Lyanna', father: { name: 'Rickard' } },
        father: { name: 'Rhaegar', mother: null, father: { name: 'Aeris II' } },
      },
    };
    const published = '0x807773b9faa9879d4971b43856c4d60c2da15c6f8c062bd9d33afefb756de19c';
    expect(hexlify(typedDataHash(JSON.stringify(family)))).toBe(published);
    // With `false` as second argument the same data is refused because of its absent structs.
    expect(() => typedDataHash(JSON.stringify(family), false)).toThrow('invalid_toSignData');
    // The reader fills a parent that was left out with null, so whoever displays the message sees
    // the gap.
    expect(readSignedData(family).message).toMatchObject({
      mother: { name: 'Lyanna', mother: null, father: { name: 'Rickard' } },
    });
  });
});
