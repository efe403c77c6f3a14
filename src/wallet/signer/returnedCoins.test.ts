import { hexToBytes } from '@noble/hashes/utils.js';
import { RawTx } from '@scure/btc-signer';
import { beforeAll, expect, test, vi } from 'vitest';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { addressToScript } from '@/native/keyStore/chains/bitcoinAddress';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { dispatch } from '@/store/storeAccessor';
import { mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { TransactionOf } from './requests';
import { checkReturnedCoins } from './returnedCoins';
import { seal } from './seal';
import { signByMode } from './signer';

vi.mock('@/native', () => import('@/native/keyStore/testNative'));
// The settings by which the test's key store encrypts extended public keys.
vi.mock('@/platform/settings', async (load) => ({
  ...(await load<object>()),
  setting: (name: string, other: string) =>
    ({
      XPUB_COMMON_KEY: '000102030405060708090a0b0c0d0e0f',
      XPUB_COMMON_IV: 'f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff',
    })[name] ?? other,
}));

const PAYEE = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';
const STRANGER = '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa';
let request: TransactionOf<'BITCOIN'>;

beforeAll(async () => {
  const labels = { name: 'me', passwordHint: '', source: 'RECOVERED_IDENTITY' };
  const kind = { network: 'MAINNET', segWit: 'P2WPKH' };
  const secret = { mnemonic: PHRASE, password: PASSWORD };
  const { wallets } = await legacyKeyStore.recoverIdentity({ ...labels, ...secret, ...kind });
  const wallet = wallets.find(({ chainType }) => chainType === 'BITCOIN');
  if (!wallet) throw new Error('no wallet');
  const { address, id, encXPub } = wallet;
  startWalletStore();
  dispatch(
    createWallet({
      wallet: { chainType: 'BITCOIN', address, encXPub, segWit: 'P2WPKH' },
      network: mainnet,
    }),
  );
  request = {
    ...{
      chainType: 'BITCOIN',
      address,
      fileId: id,
      chainId: 0,
      to: PAYEE,
      segWit: 'P2WPKH',
      internalUsed: 3,
    },
    ...{ amount: '60000', fee: '1000' },
    outputs: [{ txHash: 'ab'.repeat(32), vout: 1, amount: '100000', address, derivedPath: '0/0' }],
  };
});

const sign = async (fields: object = {}) =>
  ((await signByMode(seal({ ...request, ...fields }), { password: PASSWORD })) as { sign: string }).sign;

test.each<[string, object]>([
  ['a payment', {}],
  ['one with data', { extra: { opReturn: 'cafe' } }],
  ['one without change', { fee: '40000' }],
  ['a payment of an Omni token', { protocol: 'OMNI', extra: { propertyId: '31' }, amount: '5' }],
])('%s comes back as it was sealed', async (_name, fields) => {
  const sealed = seal({ ...request, ...fields });
  expect(() => checkReturnedCoins(sealed, '00', 'MAINNET')).toThrow('invalid_signature');
  checkReturnedCoins(sealed, await sign(fields), 'MAINNET');
});

test.each<[string, object]>([
  ['payee', { to: STRANGER }],
  ['amount', { amount: '60001' }],
  ['fee', { fee: '1001' }],
  ['data', { extra: { opReturn: 'cafe' } }],
  ['place for the change', { internalUsed: 99 }],
])('a transaction with another %s is not sent', async (_name, fields) => {
  const signed = await sign(fields);
  expect(() => checkReturnedCoins(seal(request), signed, 'MAINNET')).toThrow('signature_of_another_payment');
});

test('neither other coins nor a further output is sent', async () => {
  const raw = RawTx.decode(hexToBytes(await sign()));
  const [payment, change] = raw.outputs;
  const [input] = raw.inputs;
  if (!payment || !change || !input) throw new Error('no transaction');
  const half = change.amount / 2n;
  const script = addressToScript('BITCOIN', 'MAINNET', STRANGER);
  const outputs = [payment, { ...change, amount: change.amount - half }, { script, amount: half }];
  for (const changed of [{ outputs }, { inputs: [{ ...input, index: 2 }] }]) {
    const text = Buffer.from(RawTx.encode({ ...raw, ...changed })).toString('hex');
    expect(() => checkReturnedCoins(seal(request), text, 'MAINNET')).toThrow('signature_of_another_payment');
  }
});
