import protobuf from 'protobufjs';
import { expect, it } from 'vitest';
import { decodeMessage, encodeMessage } from './messages';

const proto = `
  syntax = "proto3";
  package transaction;
  message Utxo {
    string txHash = 1; int32 vout = 2; int64 amount = 3; string address = 4;
    string scriptPubKey = 5; string derivedPath = 6; int64 sequence = 7;
  }
  message BtcForkTxInput {
    string to = 1; int64 amount = 2; repeated Utxo unspents = 3; int64 fee = 4;
    uint32 changeAddressIndex = 5; string changeAddress = 6; string network = 7; string segWit = 8;
  }
  message TronTxOutput { repeated string signatures = 1; }
  message UnsignedMessage {
    string to = 1; string from = 2; uint64 nonce = 3; string value = 4; int64 gasLimit = 5;
    string gasFeeCap = 6; string gasPremium = 7; uint64 method = 8; string params = 9;
  }`;
const { root } = protobuf.parse(proto, new protobuf.Root(), { keepCase: true });

it.each([
  [
    'transaction.BtcForkTxInput',
    {
      to: 'LhyLNfBkoKshT7R8Pce6vkB9T2cP2o84hx',
      amount: 2100000000000000,
      unspents: [
        { txHash: 'ab'.repeat(32), vout: 3, amount: 1, address: 'ü', sequence: -1 },
        { txHash: '', vout: -2 },
      ],
      fee: 0,
      changeAddressIndex: 4294967295,
    },
  ],
  ['transaction.TronTxOutput', { signatures: ['aa', '', 'bb'] }],
  ['transaction.UnsignedMessage', { to: 'f1', nonce: 300, method: 0, gasLimit: 10_000_000_000 }],
] as const)('%s has the published wire form', (name, record) => {
  const type = root.lookupType(name);
  const expected = type.encode(type.fromObject(record)).finish();
  expect(Buffer.from(encodeMessage(name, record as never))).toEqual(Buffer.from(expected));
  expect(decodeMessage(name, expected)).toMatchObject(record);
});

it('reads absent and unknown fields', () => {
  expect(decodeMessage('api.KeystoreCommonExistsResult', new Uint8Array())).toEqual({
    isExists: false,
    id: '',
  });
  const longer = encodeMessage('api.PublicKeyResult', { id: 'a', chainType: 'TRON', publicKey: '02' });
  expect(decodeMessage('api.WalletId', longer)).toEqual({ id: 'a' });
  expect([...encodeMessage('api.WalletId', { id: 'a', extra: 1 } as never)]).toEqual([10, 1, 97]);
});

it('keeps 64-bit numbers exact', () => {
  const amount = 3_360_000_000_000_000_001n;
  const cell = decodeMessage(
    'transaction.CachedCell',
    encodeMessage('transaction.CachedCell', { capacity: `${amount}` }),
  );
  expect(cell.capacity).toBe(amount);
});
