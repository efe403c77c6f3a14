/*
 * Brings wallets into the app by three ways: an Ethereum keystore, a recovery phrase with several
 * EOS accounts, and a link that hands over wallets of the previous major version. The material is
 * built here with the matching cryptography, so the app has to decrypt real data. Wrong passwords
 * come first where there is one to enter, and the outcome is read from the app's stored wallet
 * list, not from the screen alone.
 */
import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { scrypt } from '@noble/hashes/scrypt.js';
import { hexToBytes, randomBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { encryptKeystoreJson, HDNodeWallet, Wallet } from 'ethers';
import { expect } from 'vitest';
import { TEST_PHRASE } from '../../local/network';
import { createEosAccount } from '../../local/services/eosAccounts';
import { eosPublicKey } from '../../src/native/keyStore/chains/eos';
import { HW_EOS_DEFAULT_PATH } from '../../src/store/wallets/paths';
import { journey, type Phone, picture } from './phone';
import {
  choosePassword,
  enterPassword,
  find,
  findButton,
  findText,
  readTables,
  recoverIdentity,
} from './steps';

const OLD_PASSWORD = 'old password';

async function openImport(phone: Phone, chain: string, mode: string): Promise<void> {
  // Starts from the home page. The chain and the mode are parts of test ids, so they must be
  // written as the app writes them: 'ETH' with 'KEYSTORE' clicks 'importKEYSTORE'.
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'Manage').click();
  await find(phone, 'addWallet').click();
  await find(phone, chain).click();
  await find(phone, `import${mode}`).click();
}

/**
 * The items are ids made of chain and address or account name, such as 'EOS-bob123451234'.
 */
const readWallets = async (phone: Phone) => (await readTables(phone)).Wallet.items;

journey('a keystore and the accounts of an EOS phrase come in', async ({ phone }) => {
  await recoverIdentity(phone);
  // A random wallet can't be among those of the recovered identity, so finding it later proves the
  // import.
  const stranger = Wallet.createRandom();
  // An N of 1024 makes the key derivation cheap, which keeps both the encryption here and the two
  // attempts in the app short.
  const keystore = await encryptKeystoreJson(
    { address: stranger.address, privateKey: stranger.privateKey },
    OLD_PASSWORD,
    { scrypt: { N: 1024 } },
  );
  // Leaves the token list before the import; without this the later check that the home page is
  // back at that list would prove nothing.
  await findText(phone, 'DeFi').click();
  await openImport(phone, 'ETH', 'KEYSTORE');
  await find(phone, 'keystore').fill(keystore);
  await find(phone, 'password').fill('not the password');
  await find(phone, 'keystoreSubmit').click();
  await findButton(phone, 'Understood').waitFor();
  await picture(phone.page, 'imports-keystore-refused');
  await findButton(phone, 'Understood').click();
  // Just the password is replaced, so the form must have kept the keystore after the refusal.
  await find(phone, 'password').fill(OLD_PASSWORD);
  await find(phone, 'keystoreSubmit').click();
  await findButton(phone, 'Switch wallet').waitFor();
  await expect.poll(() => readWallets(phone)).toContain(`ETHEREUM-${stranger.address}`);
  // The home page begins with the tokens of the new wallet again.
  await expect
    .poll(async () => Math.abs((await find(phone, 'assetList').boundingBox())?.x ?? Number.NaN))
    .toBeLessThan(2);

  // Derives the key from the same phrase and path that the app is expected to use. slice(2) below
  // drops the 0x, which hexToBytes doesn't accept.
  const { publicKey } = HDNodeWallet.fromPhrase(TEST_PHRASE, '', HW_EOS_DEFAULT_PATH);
  const key = eosPublicKey(hexToBytes(publicKey.slice(2)));
  // Two accounts under one key force a choice, as the phrase alone doesn't tell which of them is
  // meant.
  for (const name of ['alice1234512', 'bob123451234']) {
    createEosAccount(phone.network.state, name, { owner: key, active: key }, 10);
  }
  await openImport(phone, 'EOS', 'MNEMONIC');
  await find(phone, 'mnemonicTextArea').fill(TEST_PHRASE);
  await choosePassword(phone);
  await find(phone, 'mnemonicSubmit').click();
  await findText(phone, 'bob123451234').waitFor();
  await picture(phone.page, 'imports-eos-accounts');
  await findText(phone, 'bob123451234').click();
  await findButton(phone, 'Switch wallet').waitFor();
  await expect.poll(() => readWallets(phone)).toContain('EOS-bob123451234');
});

interface Key {
  address: string;
  privateKey: string;
}

/** A keystore as the app's previous major version wrote it. */
function writeOldKeystore({ address, privateKey }: Key, password: string) {
  // XSalsa20 takes a nonce of 24 bytes. It isn't secret and is stored next to the encrypted key,
  // as decryption needs it.
  const nonce = randomBytes(24);
  // The salt here has to equal the one in the returned object, or the right password would yield
  // another key. 32 bytes is the key length of the cipher.
  const key = scrypt(password, 'salt', { N: 2 ** 14, r: 8, p: 1, dkLen: 32 });
  const encrypted = xsalsa20poly1305(key, nonce).encrypt(hexToBytes(privateKey.slice(2)));
  const entry = { key: base64.encode(encrypted), nonce: base64.encode(nonce) };
  // Keys are filed under the address without 0x and in lower case.
  const owner = address.slice(2).toLowerCase();
  return { salt: 'salt', ksData: { path: { encPrivKeys: { [owner]: entry } } } };
}

journey('the previous major version hands its wallets over', async ({ phone }) => {
  const { page } = phone;
  await recoverIdentity(phone);
  // The default path of the test phrase gives a wallet the app already has, which must be marked
  // as existing.
  const held = HDNodeWallet.fromPhrase(TEST_PHRASE);
  const [savings, holidays] = [Wallet.createRandom(), Wallet.createRandom()];
  // The last keystore has a password of its own, so a single password can't open both new wallets.
  const keystores = [
    writeOldKeystore(savings, OLD_PASSWORD),
    writeOldKeystore(held, OLD_PASSWORD),
    writeOldKeystore(holidays, 'another password'),
  ];
  const names = [
    { name: 'Savings', address: savings.address },
    { name: 'Main', address: held.address },
    { name: 'Holidays in the mountains', address: holidays.address },
  ];
  // encodeURI escapes quotes, braces and the spaces in a name but leaves & and = alone, so ks and
  // ws stay separate parameters.
  const link = `velmorav2://migration?${encodeURI(`ks=${JSON.stringify(keystores)}&ws=${JSON.stringify(names)}`)}`;
  await phone.openLink(link);

  await findText(phone, 'Already exists').waitFor();
  const rows = page.getByTestId('v1Wallet');
  // Picks the two new wallets and leaves out the one in the middle, which exists already.
  await rows.first().click();
  await rows.last().click();
  await picture(page, 'imports-previous');
  await find(phone, 'importV1Wallets').click();
  // This password opens the first wallet but not the last, so the import stops with a notice.
  await enterPassword(phone, OLD_PASSWORD);
  await findButton(phone, 'Understood').waitFor();
  await picture(page, 'imports-previous-refused');
  await findButton(phone, 'Understood').click();
  await find(phone, 'importV1Wallets').click();
  await enterPassword(phone, 'another password');
  // Counting 2 after the second password shows that the first wallet needn't be unlocked again.
  await findText(phone, 'Imported: 2').waitFor();
  await picture(page, 'imports-previous-done');
  await findButton(phone, 'Done').click();
  await findButton(phone, 'Switch wallet').waitFor();
  // Both must be in the list in any order, next to the wallets that were there before.
  expect(await readWallets(phone)).toEqual(
    expect.arrayContaining([`ETHEREUM-${savings.address}`, `ETHEREUM-${holidays.address}`]),
  );
});
