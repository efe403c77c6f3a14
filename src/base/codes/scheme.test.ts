import { describe, expect, it, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { ALICE, USDC } from '@/store/wallets/testStore';
import { encodeUrlScheme, Scheme } from './scheme';

vi.mock('@/app/links/userCases', () => ({ userCaseTask: {} }));

const CASH = 'qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
const TEST_CASH = 'qqjr7yu573z4faxw8ltgvjwpntwys08fysk07zmvce';

describe('reading', () => {
  test.each<[string, Partial<Scheme>]>([
    [`ethereum:${ALICE}`, { userCaseId: 'pay', subUserCaseId: '', targetAddress: ALICE, params: {} }],
    [`ethereum:${ALICE.toLowerCase()}@137?value=1`, { targetAddress: ALICE, chainId: '137' }],
    [
      `ETHEREUM:${ALICE.toUpperCase()}`,
      { protocol: 'ETHEREUM', chainType: 'ETHEREUM', targetAddress: ALICE },
    ],
    [
      `ethereum:pay-${USDC}@1/transfer?address=${ALICE}&uint256=1000000#note`,
      {
        targetAddress: USDC,
        chainId: '1',
        contractFunction: 'transfer',
        params: { address: ALICE, uint256: '1000000' },
      },
    ],
    [`ethereum:sign-typed_data-${ALICE}?data=%5B%5D`, { userCaseId: 'sign', subUserCaseId: 'typed_data' }],
    ['ethereum:import-mnemonic-?value=a+b', { userCaseId: 'import', params: { value: 'a b' } }],
    ['ethereum:dapp_browser-?url=https%3A%2F%2Fa.b%2F%3Fc%3D1', { params: { url: 'https://a.b/?c=1' } }],
    [
      'bitcoin:1BoatSLRHtKNngkdXEeobR76b53LETtpyT?amount=0.1',
      { chainType: 'BITCOIN', params: { amount: '0.1' } },
    ],
    [`bitcoincash:${CASH}`, { chainType: 'BITCOINCASH', targetAddress: `bitcoincash:${CASH}` }],
    [`bchtest:${TEST_CASH}`, { protocol: 'bitcoincash', chainType: 'BITCOINCASH' }],
    ['eos:eosio.token?amount=1', { targetAddress: 'eosio.token' }],
    ['eos:bob', { targetAddress: 'bob' }],
    ['eos:new_eos_account-?accountName=bob', { userCaseId: 'new_eos_account', targetAddress: '' }],
    ['cosmos:cosmos1abc?amount=1', { chainType: 'COSMOS', targetAddress: 'cosmos1abc' }],
    [`ethereum:${ALICE}?value=1&value=2`, { params: { value: '1' } }],
    [`ethereum:${ALICE} trailing words?value=1`, { targetAddress: ALICE }],
  ])('%s', (url, expected) => {
    expect(new Scheme(url)).toMatchObject({ ...expected, originUrl: url, invalid: false });
  });

  const typo = ALICE.replace('cBB', 'CBB');
  test.each([
    ['nothing', ''],
    ['another protocol', 'litecoin:LUWPbpM43E2p7ZSh8cyTBEkvpHmr3cB8Ez'],
    ['no target to pay', 'ethereum:?value=1'],
    ['no target to sign for', 'ethereum:sign-personal-?message=a'],
    ['a name as target', 'ethereum:alice.eth?value=1'],
    ['an address with a digit too few', `ethereum:${ALICE.slice(0, -1)}`],
    ['an address with a digit too many', `ethereum:${ALICE}1@137`],
    ['an address whose checksum fails', `ethereum:${typo}`],
    ['an EOS name of 13 letters', 'eos:abcdefghijklm'],
    ['an EOS name with a wrong digit', 'eos:alice6'],
    ['another function', `ethereum:${USDC}/approve?address=${ALICE}&uint256=1`],
    ['a function behind an unread chain', `ethereum:${USDC}@eip155/transfer?address=${ALICE}&uint256=1`],
    ['a function like transfer', `ethereum:${USDC}/transfer2?address=${ALICE}&uint256=1`],
    ['an unknown user case', `ethereum:drain-${ALICE}`],
    ['the name of an object member', `ethereum:constructor-${ALICE}`],
    ['the action of an offline request', `ethereum:offlineSignTransaction-${ALICE}`],
  ])('refuses %s', (_, url) => {
    expect(new Scheme(url).invalid).toBe(true);
  });
});

describe('writing', () => {
  test.each([
    [{}, 'ethereum:?'],
    [{ userCaseId: 'pay', targetAddress: ALICE.toLowerCase(), chainId: 0 }, `ethereum:${ALICE}@0?`],
    [
      { protocol: 'eos', userCaseId: 'sign', subUserCaseId: 'personal', targetAddress: 'bob' },
      'eos:sign-personal-bob?',
    ],
    [
      {
        targetAddress: USDC,
        contractFunction: 'transfer',
        params: { uint256: 1, address: 'a&b c', gas: undefined },
      },
      `ethereum:${USDC}/transfer?address=a%26b%20c&uint256=1`,
    ],
  ])('%o', (parts, expected) => {
    expect(encodeUrlScheme(parts)).toBe(expected);
  });

  it('leaves out the placeholder of a native coin, also for the caller', () => {
    const params = { contractAddress: ADDRESS_ETH, value: 1 };
    expect(encodeUrlScheme({ params })).toBe('ethereum:?value=1');
    expect(params).toEqual({ value: 1 });
  });

  it('keeps any text whole', () => {
    const value = '{"a":"1 + 1 = 2 & more?#"}\nä';
    const url = encodeUrlScheme({ userCaseId: 'import', subUserCaseId: 'keystore', params: { value } });
    expect(new Scheme(url).params).toEqual({ value });
  });
});
