import { afterEach, describe, expect, it } from 'vitest';
import {
  getPropertyIdFromAddress,
  getReceiver,
  isBTCAddress,
  isChecksumEqual,
  isLTCAddress,
  isNervosAddress,
  isToken,
  toChecksumAddress,
} from '@/base/addresses/addresses';
import { getBitcoinNetwork } from '@/base/addresses/bitcoinFormat';
import { getChainTypeByAddress, isAddress } from '@/base/chains';
import type { ChainType } from '@/base/chainTypes';
import { setCurrentNetworkReader } from '@/base/currentNetwork';

const CHECKSUMMED = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const BITCOIN = '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa';
const BITCOIN_TESTNET = 'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn';
const NERVOS = 'ckb1qyqt8xaupvm8837nv3gtc9x0ekkj64vud3jqfwyw5v';

const families: Partial<Record<ChainType, { valid: string[]; invalid: unknown[] }>> = {
  ETHEREUM: {
    valid: [CHECKSUMMED, ` ${CHECKSUMMED}\n`, CHECKSUMMED.toLowerCase(), CHECKSUMMED.slice(2).toUpperCase()],
    invalid: [CHECKSUMMED.replace('BeAed', 'beAed'), `${CHECKSUMMED}0`, CHECKSUMMED.slice(0, -1), 42],
  },
  BITCOIN: {
    valid: [
      BITCOIN,
      ` ${BITCOIN} `,
      '3P14159f73E4gFr7JterCCQh9QjiTjiZrG',
      'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4',
      'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr',
    ],
    invalid: [
      BITCOIN.replace('Na', 'Nb'),
      BITCOIN_TESTNET,
      'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx',
      'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t5',
    ],
  },
  BITCOINCASH: {
    valid: ['bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', BITCOIN],
    invalid: ['bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6q'],
  },
  LITECOIN: {
    valid: ['LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc1', 'ltc1qw508d6qejxtdg4y5r3zarvary0c5xw7kgmn4n9'],
    invalid: [BITCOIN, 'LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc2'],
  },
  EOS: {
    valid: ['eosio.token', 'ab', 'alice1234545'],
    invalid: ['a', 'alice.', 'alice12345123', 'Alice', 'alice6', ''],
  },
  COSMOS: {
    valid: [
      'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh',
      'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5z5tpwxqergd3c8g7rusqqlvp8l',
    ],
    invalid: [
      'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yycupkgje',
      'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5z5tpwxqergd3c8g7ruszzj67emq',
      'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0ea',
      'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4',
      'cosmosvaloper1fl48vsnmsdzcv85q5d2q4z5ajdha8yu3s0a64y',
    ],
  },
  TRON: {
    valid: ['TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', '41a614f803b6fd780986a42c78ec9c7f77e6ded13c'],
    invalid: ['TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6u', BITCOIN, '_'],
  },
  NERVOS: {
    valid: [
      NERVOS,
      'ckb1qzda0cr08m85hc8jlnfp3zer7xulejywt49kt2rr0vthywaa50xwsqdnnw7qkdnnclfkg59uzn8umtfd2kwxceqxwquc4',
    ],
    invalid: [NERVOS.replace('5v', '5w'), 'ckt1qyqt8xaupvm8837nv3gtc9x0ekkj64vud3jq5t63cs'],
  },
  KUSAMA: {
    valid: ['HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74F'],
    invalid: [
      'HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74G',
      '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5',
    ],
  },
  POLKADOT: {
    valid: ['15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5'],
    invalid: ['5GrwvaEF5zXb26Fz9rcQpDWS57CtERHpNehXCPcNoHGKutQY'],
  },
  FILECOIN: {
    valid: [
      'f01729',
      'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
      'f3vvmn62lofvhjd2ugzca6sof2j2ubwok6cj4xxbfzz4yuxfkgobpihhd2thlanmsh3w2ptld2gqkn2jvlss4a',
      'f410fkkld55ioe7qg24wvt7fu6pbknb56ht7pt4zamxa',
    ],
    invalid: [
      'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3zb',
      'f2abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
      'f410fkkld55ioe7qg24wvt7fu6pbknb56ht7pt4zamxb',
      'f01729x',
      'f5abjx',
    ],
  },
  TEZOS: {
    valid: ['tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb'],
    invalid: [
      'tz4VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb',
      'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcj',
      'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjc',
    ],
  },
};

describe('address rules', () => {
  afterEach(() => setCurrentNetworkReader(() => undefined));

  it.each(Object.entries(families))('%s', (chainType, { valid, invalid }) => {
    expect(valid.filter((address) => !isAddress(address, chainType))).toEqual([]);
    expect(invalid.filter((address) => isAddress(address, chainType))).toEqual([]);
  });

  it('follow the network of the current wallet unless another is named', () => {
    setCurrentNetworkReader(() => ({ network: 'testnet' }));
    expect([isBTCAddress(BITCOIN), isBTCAddress(BITCOIN_TESTNET), isLTCAddress(BITCOIN_TESTNET)]).toEqual([
      false,
      true,
      true,
    ]);
    expect(isBTCAddress(BITCOIN, getBitcoinNetwork('mainnet'))).toBe(true);
    expect([isNervosAddress(NERVOS), isNervosAddress(NERVOS, { network: 'mainnet' })]).toEqual([false, true]);
  });

  it('refuse an endless text at once', () => {
    expect(getChainTypeByAddress('2'.repeat(1e6))).toBeUndefined();
  });

  it('find the chain type of an address, if any accepts it', () => {
    const recognised = Object.values(families).map(({ valid: [address] }) => getChainTypeByAddress(address));
    // A Bitcoin Cash address in the older form is a Bitcoin address too; this one has the newer form.
    expect(recognised).toEqual(Object.keys(families));
    expect(getChainTypeByAddress('no address!')).toBeUndefined();
    expect(isAddress(NERVOS)).toBe(true);
    expect(isAddress('no address!', 'ETHEREUM2')).toBe(false);
  });
});

it('brings Ethereum addresses alone, and only well-formed ones, into checksum form', () => {
  const cases: [string | undefined, string, string | undefined][] = [
    [CHECKSUMMED.toLowerCase().slice(2), 'ETHEREUM', CHECKSUMMED],
    ['0x12', 'ETHEREUM', '0x12'],
    [undefined, 'ETHEREUM', undefined],
    [CHECKSUMMED.toLowerCase(), 'TRON', CHECKSUMMED.toLowerCase()],
  ];
  for (const [address, chainType, expected] of cases) {
    expect(toChecksumAddress(address, chainType)).toBe(expected);
  }
  expect(isChecksumEqual('ETHEREUM', CHECKSUMMED, CHECKSUMMED.toLowerCase())).toBe(true);
  expect(isChecksumEqual('TRON', CHECKSUMMED, CHECKSUMMED.toLowerCase())).toBe(false);
});

it('tells tokens from native coins', () => {
  expect([CHECKSUMMED, `0x${'0'.repeat(40)}`, '0'.repeat(40), 'EOS@eosio.token'].map(isToken)).toEqual([
    true,
    false,
    false,
    false,
  ]);
  expect([getPropertyIdFromAddress('omni_31'), getPropertyIdFromAddress(31)]).toEqual([31, '']);
});

describe('getReceiver', () => {
  const contract = '0x1111111111111111111111111111111111111111';
  const word = (text: string) => text.toLowerCase().replace('0x', '').padStart(64, '0');
  const transfer = `0xa9059cbb${word(CHECKSUMMED)}${word('01')}`;
  const transfer721 = `0x42842e0e${word(contract)}${word(CHECKSUMMED)}${word('07')}`;
  const transfer1155 = `0xf242432a${word(contract)}${word(CHECKSUMMED)}${word('07')}${word('01')}${word('a0')}${word('')}`;

  it.each([
    ['the argument of a token transfer', { data: transfer }, CHECKSUMMED],
    [
      'the argument whatever the letter case',
      { data: transfer.toUpperCase().replace('0X', '0x') },
      CHECKSUMMED,
    ],
    ['the second argument of an NFT transfer', { data: transfer721 }, CHECKSUMMED],
    [
      'the second argument where somebody else pays',
      { data: transfer721.replace('0x42842e0e', '0x23b872dd') },
      CHECKSUMMED,
    ],
    ['the second argument of a multi-token transfer', { data: transfer1155 }, CHECKSUMMED],
    ['the contract for a call cut short', { data: transfer721.slice(0, 140) }, contract],
    ['the contract for another call', { data: '0x095ea7b3' }, contract],
    [
      'the target that a non-standard NFT names',
      { data: transfer, nonStandNFTInfo: { isNonStandNFT: true, target: 'x' } },
      'x',
    ],
    ['the plain receiver on other chains', { data: transfer, chainType: 'TRON' }, contract],
  ])('is %s', (_, query, expected) => {
    expect(getReceiver({ to: contract, chainType: 'ETHEREUM', ...query })).toBe(expected);
  });
});
