import { secp256k1 } from '@noble/curves/secp256k1.js';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import { getBytes, Transaction } from 'ethers';
import { messages, PASSWORD, PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import { scryptHere } from '@/native/keyStore/vault/scrypt';
import { ratioOf, timeOf, type Work } from './time';

const ROUNDS = 25;
const PATH = "m/44'/60'/0'/0/0";
const TRON_PATH = "m/44'/195'/0'/0/0";
const cost = { N: 2 ** 15, r: 8, p: 1 };

async function compare(name: string, store: Work, bare: Work, rounds = ROUNDS): Promise<void> {
  const ratio = await ratioOf(
    () => timeOf(store),
    () => timeOf(bare),
    rounds,
  );
  process.stdout.write(`key store, ${name}: ${ratio.toFixed(2)} x the bare library\n`);
}

const seed = mnemonicToSeedSync(PHRASE);
const fields = {
  to: '0x70997970C51812dc3A010C7d01b50e0d17dc79C8',
  gasLimit: '21000',
  value: '1',
  chainId: '1',
  type: 2,
  maxFeePerGas: '30000000000',
  maxPriorityFeePerGas: '1000000000',
};
const stretch = () =>
  scryptHere({ password: Buffer.from(PASSWORD), salt: new Uint8Array(16), dkLen: 32, ...cost });

function deriveBare(path: string): Uint8Array {
  const { privateKey } = HDKey.fromMasterSeed(seed).derive(path);
  if (!privateKey) throw new Error('no key');
  return privateKey;
}

function signBare(): string {
  const transaction = Transaction.from(fields);
  const hash = getBytes(transaction.unsignedHash);
  const signed = secp256k1.sign(hash, deriveBare(PATH), { prehash: false, format: 'recovered' });
  const signature = secp256k1.Signature.fromBytes(signed, 'recovered');
  const [r, s] = [signature.r, signature.s].map((part) => `0x${part.toString(16).padStart(64, '0')}`);
  transaction.signature = { r: r ?? '', s: s ?? '', v: 27 + (signature.recovery ?? 0) };
  return transaction.serialized;
}

/** Signing and derivation through the key store against the bare cryptographic library. */
async function run(): Promise<void> {
  const { WalletAPI, call } = testKeyStore({ cost });
  const wallet = await WalletAPI.importWalletFromMnemonic({
    name: '',
    chainType: 'ETHEREUM',
    network: 'MAINNET',
    mnemonic: PHRASE,
    path: PATH,
    password: PASSWORD,
    source: 'MNEMONIC',
    overwrite: false,
  });
  await WalletAPI.cacheDerivedKey({ id: wallet.id, password: PASSWORD });
  const { derivedKey } = await WalletAPI.getDerivedKey({ id: wallet.id });
  const { id } = await call('hd_store_import', messages.importPhrase, {
    mnemonic: PHRASE,
    password: PASSWORD,
  });

  const sign = (credentials: { password?: string; derivedKey?: string }) =>
    WalletAPI.signTransaction({ ...fields, ...credentials, id: wallet.id, chainType: 'ETHEREUM' });
  const derivations = [{ chainType: 'TRON', path: TRON_PATH }];

  await compare('signing by biometrics', () => sign({ derivedKey }), signBare, 100);
  await compare(
    'signing by password',
    () => sign({ password: PASSWORD }),
    async () => {
      await stretch();
      signBare();
    },
  );
  await compare(
    'derivation',
    () => call('keystore_common_derive', messages.derive, { id, password: PASSWORD, derivations }),
    async () => {
      await stretch();
      secp256k1.getPublicKey(deriveBare(TRON_PATH));
    },
  );
}

run().catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});
