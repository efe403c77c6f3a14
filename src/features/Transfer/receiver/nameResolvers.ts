import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { Interface } from 'ethers/abi';
import { getAddress } from 'ethers/address';
import { keccak256 } from 'ethers/crypto';
import { ensNormalize, id, namehash } from 'ethers/hash';
import { concat } from 'ethers/utils';
import { createEthClient } from '@/services/http/ethRpcClient';

/** Answers a name's address record for a currency, or nothing. */
type Resolver = (domain: string, ticker: string, url: string) => Promise<string | null | undefined>;

const callContract = (url: string, to: string, data: string) =>
  createEthClient(url).request<string>('eth_call', [{ to, data }, 'latest']);

// Ethereum Name Service

const ENS_REGISTRY = '0x00000000000C2E074eC69A0dFb2997BA6C7d2e1e';
const RESOLVER_METHOD_ID = '0x0178b8bf';
const ADDRESS_METHOD_ID = '0x3b3b57de';

const readAddress = (word: string) => getAddress(`0x${word.slice(-40)}`);

/** Hashes the normal form: any other spelling is another name, which a stranger can own. */
const resolveEns: Resolver = async (domain, ticker, url) => {
  if (ticker !== 'ETH') return null;
  const node = namehash(ensNormalize(domain)).slice(2);
  const resolver = readAddress(await callContract(url, ENS_REGISTRY, RESOLVER_METHOD_ID + node));
  return readAddress(await callContract(url, resolver, ADDRESS_METHOD_ID + node));
};

// Unstoppable names: records behind one reading contract

const UNS_READER = '0x578853aa776Eef10CeE6c4dd2B5862bdcE767A8B';

/** Owns the names that have moved to a layer-2 network; what Ethereum still says of them is out of date. */
const UNS_BRIDGE = '0x932532aA4c0174b8453839A6E44eE09Cc615F2b7';

const getUnsReader = () =>
  new Interface([
    'function getData(string[] keys, uint256 tokenId) view returns (address resolver, address owner, string[] values)',
  ]);

const addressKey = (ticker: string) => `crypto.${ticker}.address`;
const getLabels = (domain: string) => domain.trim().toLowerCase().split('.').reverse();

const hashUnsName = (domain: string) =>
  getLabels(domain).reduce((parent, label) => keccak256(concat([parent, id(label)])), `0x${'0'.repeat(64)}`);

const resolveUns: Resolver = async (domain, ticker, url) => {
  const reader = getUnsReader();
  const data = reader.encodeFunctionData('getData', [[addressKey(ticker)], hashUnsName(domain)]);
  const answer = await callContract(url, UNS_READER, data);
  const [, owner, [address]] = reader.decodeFunctionResult('getData', answer);
  return owner === UNS_BRIDGE ? null : address;
};

// Zilliqa names: a registry that leads to a contract of records

const ZNS_REGISTRY = '9611c53be6d1b32058b2747bdececed7e1216793';

interface ZilliqaState {
  records?: Record<string, unknown>;
}

const hashZnsName = (domain: string) =>
  `0x${bytesToHex(
    getLabels(domain).reduce<Uint8Array>(
      (parent, label) => sha256(concatBytes(parent, sha256(utf8ToBytes(label)))),
      new Uint8Array(32),
    ),
  )}`;

const resolveZns: Resolver = async (domain, ticker, url) => {
  const read = (contract: string, keys: string[]) =>
    createEthClient(url).request<ZilliqaState | null>('GetSmartContractSubState', [
      contract,
      'records',
      keys,
    ]);
  const node = hashZnsName(domain);
  const entry = (await read(ZNS_REGISTRY, [node]))?.records?.[node] as { arguments: string[] } | undefined;
  const resolver = entry?.arguments[1]?.replace(/^0x/, '');
  if (!resolver || /^0+$/.test(resolver)) return null;
  return (await read(resolver, []))?.records?.[addressKey(ticker)] as string | undefined;
};

// .bit names: an indexer with records by coin

/** Coin numbers of SLIP-44, by which newer records go. */
const COIN_NUMBERS: Record<string, number> = {
  BTC: 0,
  LTC: 2,
  ETH: 60,
  ATOM: 118,
  BCH: 145,
  EOS: 194,
  TRX: 195,
  CKB: 309,
  DOT: 354,
  KSM: 434,
  FIL: 461,
  XTZ: 1729,
};

interface BitRecords {
  data?: { records?: { key: string; value: string }[] };
}

const resolveBit: Resolver = async (domain, ticker, url) => {
  const params = [{ account: domain.trim().toLowerCase() }];
  const answer = await createEthClient(url).request<BitRecords>('das_accountRecords', params);
  const keys = [`address.${COIN_NUMBERS[ticker]}`, `address.${ticker.toLowerCase()}`];
  return answer.data?.records?.find(({ key }) => keys.includes(key))?.value;
};

/** By the service's name in lower case. */
export const nameResolvers: Partial<Record<string, Resolver>> = {
  ens: resolveEns,
  uns: resolveUns,
  zns: resolveZns,
  das: resolveBit,
};
