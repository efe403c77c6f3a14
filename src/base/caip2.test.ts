/*
 * Checks the conversions between CAIP-2 ids and the app's own chain type and chain id, then the
 * network records built on them. The later tests cover new network ids, the choice of an RPC URL,
 * explorer links and the conversion of older records to the current shape. The built-in networks
 * serve as data for the round trip; the other tests bring their own small records.
 */
import { describe, expect, test } from 'vitest';
import { randomId as genNetworkId } from '@/base/randomId';
import type { NetworkBlockExplorer } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { getAddressUrl, getTxUrl } from '@/store/networks/explorers';
import type { LegacyNetwork } from '@/store/networks/legacyNetworks';
import { isNewFormatNetwork, migrateNetworkRPC, parseNetworkFromNode } from '@/store/networks/legacyNetworks';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import {
  decodeFromCAIP2,
  isEqualChainId,
  isPrefixedFormattedHexString,
  isSafeChainId,
  parseCaip2FromVelmora,
  parseChainIdToHex,
} from './caip2';

describe('CAIP-2 ids', () => {
  // Decodes each id and encodes the result again; a network is lost when its chain type or its id
  // comes back different. Two ids that share a chain can't both survive: "fil:t" decodes to
  // Filecoin, which encodes as "fil:f".
  test('every built-in network but the Nervos testnet leads to its chain and back', () => {
    const lost = networks.filter(({ caip2, chainType }) => {
      const decoded = decodeFromCAIP2(caip2);
      return (
        decoded?.chainType !== chainType ||
        parseCaip2FromVelmora({ chainType, chainId: String(decoded.chainId) }) !== caip2
      );
    });
    // Comparing names instead of a count shows which network broke when the table changes.
    expect(lost.map(({ chainName }) => chainName)).toEqual(['Nervos Aggron Testnet']);
  });

  // A reference that is no number gives NaN, which toEqual treats as equal to NaN. The ckb id
  // isn't in the table, so its reference comes back as the chain id without a chain type.
  test.each([
    ['eip155:42161', { chainType: 'ETHEREUM', chainId: 42161 }],
    ['eip155:x', { chainType: 'ETHEREUM', chainId: Number.NaN }],
    ['ckb:10639e0895502b5688a6be8cf69460d7', { chainId: '10639e0895502b5688a6be8cf69460d7' }],
    ['fil:t', { chainType: 'FILECOIN', chainId: 'Filecoin' }],
    ['', null],
  ])('%s decodes', (caip2, decoded) => expect(decodeFromCAIP2(caip2)).toEqual(decoded));

  // Chain id 0 is a real Bitcoin entry and must not be taken for a missing one. An id outside the
  // table gives null.
  test.each([
    ['FILECOIN', 'Filecoin', 'fil:f'],
    ['BITCOIN', 1, 'bip122:000000000933ea01ad0ee984209779ba'],
    ['BITCOIN', 0, 'bip122:000000000019d6689c085ae165831e93'],
    ['COSMOS', 'osmosis-1', null],
  ])('%s %s encodes', (chainType, chainId, caip2) =>
    expect(parseCaip2FromVelmora({ chainType, chainId })).toBe(caip2),
  );
});

test('chain ids are compared and checked in every notation', () => {
  expect([137, '137', '0x89', '0X89'].every((chainId) => isEqualChainId(chainId, 137))).toBe(true);
  // Both sides become NaN, which never equals itself, so two missing ids don't match.
  expect(isEqualChainId(undefined, undefined)).toBe(false);
  // Number('') would be 0; the digit pattern turns the empty text away before that.
  expect(isEqualChainId('', 0)).toBe(false);
  // Only numeric ids can be equal here; even identical Cosmos ids are not.
  expect(isEqualChainId('cosmoshub-4', 'cosmoshub-4')).toBe(false);
  expect(parseChainIdToHex('137')).toBe('0x89');
  // 9007199254740991 is 2^53 - 1, the largest safe integer, so the next number fails.
  expect([1, 9007199254740991, 9007199254740992, 0, 1.5].map(isSafeChainId)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  // The first digit after "0x" must not be zero, which rules out "0x0" as well as padded numbers.
  expect(['0x1', '0x01', '0x0', '0x', '1', 1].map(isPrefixedFormattedHexString)).toEqual([
    true,
    false,
    false,
    false,
    false,
    false,
  ]);
});

test('network ids are new every time', () => {
  // A repeated id would leave the set smaller than the list of 500.
  const ids = Array.from({ length: 500 }, genNetworkId);
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids.every((id) => /^[\w-]{21}$/.test(id))).toBe(true);
});

test.each([
  ['the selected URL', { selectedRpc: 'https://b', customRpcUrlObjs: [{ url: 'https://b' }] }, 'https://b'],
  [
    'its twin with another end',
    { selectedRpc: 'https://b/', customRpcUrlObjs: [{ url: 'https://b' }] },
    'https://b',
  ],
  ['the first URL for one that is gone', { selectedRpc: 'https://c' }, 'https://a'],
  ['the first URL without a choice', {}, 'https://a'],
])('the RPC URL in use is %s', (_name, fields, url) =>
  expect(getSelectedRpcUrl({ rpcUrlObjs: [{ url: 'https://a' }], ...fields })).toBe(url),
);

// The selected URL alone isn't enough: it has to be found in a list.
test('a network without RPC URLs has none in use', () => {
  expect(getSelectedRpcUrl({ selectedRpc: 'https://a' })).toBeUndefined();
});

test('explorer links follow EIP-3091 or the template of the explorer', () => {
  const standard: NetworkBlockExplorer = { name: 'a', url: 'https://a.example/', standard: 'EIP3091' };
  const template = { block: '', tx: '$explorer_url/#/t?id=$tx_hash', address: '$explorer_url/$address' };
  const own: NetworkBlockExplorer = { name: 'b', url: 'https://b.example', standard: 'NONE', template };
  expect(getTxUrl(standard, '0x1')).toBe('https://a.example/tx/0x1');
  expect(getAddressUrl(standard, '0x2')).toBe('https://a.example/address/0x2');
  // In a replacement string "$&" stands for the matched text, so the hash has to be inserted
  // literally to come out unchanged.
  expect(getTxUrl(own, '$&')).toBe('https://b.example/#/t?id=$&');
  expect(getAddressUrl(own, 'x')).toBe('https://b.example/x');
  expect(getTxUrl(undefined, '0x1')).toBe('');
});

describe('networks of older versions', () => {
  // The node's category TESTNET ends up in the field network, while category becomes EVM. The
  // explorer's name is its host without port or path.
  test('a custom node becomes a custom network that uses its URL', () => {
    const network = parseNetworkFromNode({
      chainId: '1337',
      chainType: 'ETHEREUM',
      network: 'Mine',
      primaryProvider: 'https://mine.example/key',
      blockExplorer: 'https://scan.mine.example:8080/x',
      symbol: 'ME',
      category: 'TESTNET',
    });
    expect(network).toMatchObject({
      chainName: 'Mine',
      caip2: 'eip155:1337',
      network: 'testnet',
      category: 'EVM',
      isSystem: false,
      selectedRpc: 'https://mine.example/key',
      rpcUrls: [],
      rpcUrlObjs: [],
      customRpcUrlObjs: [{ url: 'https://mine.example/key' }],
      nativeCurrency: { symbol: 'ME', decimals: 18 },
      blockExplorers: [{ name: 'scan.mine.example' }],
    });
    expect(isNewFormatNetwork(network)).toBe(true);
  });

  test('a system network keeps its URLs and the one chosen by index', () => {
    const legacy = { id: 'a', isSystem: true, rpcUrls: ['https://a', 'https://b'], selectedRpc: 1 };
    expect(isNewFormatNetwork(legacy as LegacyNetwork)).toBe(false);
    expect(migrateNetworkRPC(legacy as LegacyNetwork)).toMatchObject({
      selectedRpc: 'https://b',
      rpcUrls: [],
      rpcUrlObjs: [{ url: 'https://a' }, { url: 'https://b' }],
      customRpcUrlObjs: [],
    });
  });
});
