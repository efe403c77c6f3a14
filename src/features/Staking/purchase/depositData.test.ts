/*
 * Checks the deposit data against fixed values and against validators made by the local staking
 * service. The cases cover the withdrawal credential, the deposit root, the checks of owner and
 * signature, the encoded batch call and the contract lookup. Hex appears both with and without
 * "0x", since the code has to accept either.
 */
import { Interface } from 'ethers/abi';
import { expect, it } from 'vitest';
import { makeValidator } from '../../../../local/services/staking';
import type { AssignedValidator } from '../stakingTypes';
import {
  ABI,
  checkDepositOwner,
  encodeContract,
  getContractAddress,
  getDepositDataRoot,
} from './depositData';
import { isDepositSigned } from './depositSignature';
import { parsePubKey2WithdrawalCredential } from './withdrawalCredential';

const PUBLIC_KEY =
  '933ad9491b62059dd065b560d256d8957a8c402cc6e8d8ee7290ae11e8f7329267a8811c397529dac52ae1342ba58c95';

// The roots are those that a general SSZ library finds.
const validators: AssignedValidator[] = [
  {
    pubkey: PUBLIC_KEY,
    signature:
      'a29d01cc8c6296a8150e515b5995390ef841dc18948aa3e79be6d7c1851b4cbb5d6ff49fa70b9c782399506a22a85193151b9b691245cebafd2063012443c1324b6c36debaedefb7b2d71b0503ffdc00150aaffd42e63358238ec888901738b8',
    withdrawal_credentials: '00f50428677c60f997aadeab24aabf7fceaef491c96a52b463ae91f95611cf71',
    deposit_data_root: 'fced08fdf94ff7fe796530ae8ee27a0a7c324b66186c7fbc69ddd1659a819d55',
    amount: 32000000000,
  },
  {
    pubkey: 'ab'.repeat(48),
    signature: 'ef'.repeat(96),
    withdrawal_credentials: `0x00${'cd'.repeat(31)}`,
    deposit_data_root: '0xbbc72c5f363e7c9071ad9d44086cd155ea23f9b7f36df76b821d97e439c304f9',
    amount: 32000000000,
  },
];
/**
 * The cast tells TypeScript that both entries exist. They are spelt differently on purpose of
 * coverage: the second has "0x" on its credential and root, the first has none.
 */
const [first, second] = validators as [AssignedValidator, AssignedValidator];

it.each([PUBLIC_KEY, `0x${PUBLIC_KEY}`])('finds the withdrawal credential of %s', (key) => {
  expect(parsePubKey2WithdrawalCredential(key)).toBe(
    '001782d166a843cada4db9c7cf536f9f80e0b58be12e0c61f0138f54cae843cb',
  );
});

it('hashes a deposit as its contract does', () => {
  expect(validators.map(getDepositDataRoot)).toEqual([
    `0x${first.deposit_data_root}`,
    second.deposit_data_root,
  ]);
});

it('lets deposits pass only when each makes a validator of the credential', async () => {
  const own = first.withdrawal_credentials;
  const foreign = second.withdrawal_credentials;
  const signed = makeValidator(own);
  // Recomputes the root after a field was changed. With the old root the deposit would already
  // fail as foreign and never reach the signature check.
  const withRoot = (validator: AssignedValidator) => ({
    ...validator,
    deposit_data_root: getDepositDataRoot(validator),
  });
  const check = (assigned: AssignedValidator[], chainId = 1) => checkDepositOwner(assigned, own, chainId);
  // The dot stands for any character, so this also matches the underscore in the thrown key.
  const isForeign = /do not belong|dosent.match/;
  const isUnsigned = /validator.signature/;

  // Upper case and a leading "0x" must not make the user's own credential look foreign.
  await check([signed, { ...makeValidator(own), withdrawal_credentials: `0x${own.toUpperCase()}` }]);
  await expect(check([signed, second])).rejects.toThrow(isForeign);
  await expect(check([{ ...signed, withdrawal_credentials: foreign }])).rejects.toThrow(isForeign);
  // Names the user's credential but would deposit for another.
  await expect(check([{ ...second, withdrawal_credentials: own }])).rejects.toThrow(isForeign);

  const { signature } = makeValidator(foreign);
  // The credential and the root both fit here; only the signature, made for another credential,
  // gives the deposit away.
  await expect(check([signed, withRoot({ ...signed, signature })])).rejects.toThrow(isUnsigned);
  await expect(check([withRoot({ ...second, withdrawal_credentials: own })])).rejects.toThrow(isUnsigned);
  // The same deposit passes on chain 1, so this shows that a signature counts for one network
  // only.
  await expect(check([signed], 5)).rejects.toThrow(isUnsigned);
});

it('reads the signature of a deposit that the main network has taken', () => {
  // Its first one, of 1 ether.
  const oneEther = '0x00ca9a3b00000000';
  // The amount is in gwei with the lowest byte first: 1,000,000,000 is 3b9aca00, hence 00ca9a3b
  // and four zero bytes. Without the argument 32 ether is assumed, which this signature does not
  // cover.
  expect([isDepositSigned(first, 1, oneEther), isDepositSigned(first, 1)]).toEqual([true, false]);
});

it('writes one call for all validators', () => {
  const [keys, credential, signatures, roots] = new Interface(ABI).decodeFunctionData(
    'batchDeposit',
    encodeContract(validators),
  );
  expect(keys).toBe(`0x${first.pubkey}${second.pubkey}`);
  // The validators have different credentials, yet the call holds only that of the first.
  expect(credential).toBe(`0x${first.withdrawal_credentials}`);
  expect(signatures).toBe(`0x${first.signature}${second.signature}`);
  expect([...roots]).toEqual([`0x${first.deposit_data_root}`, second.deposit_data_root]);
});

it('knows no deposit contract on other networks', () => {
  // A chain id given as text finds the same entry as the number.
  expect(getContractAddress('5')).toMatch(/^0x73de/);
  expect(() => getContractAddress(137)).toThrow(
    'Cannot find the address of contract in the current node env.',
  );
});
