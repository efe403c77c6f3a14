import { bytesToHex } from '@noble/hashes/utils.js';
import axios from 'axios';
import { afterAll, beforeAll, expect, it, test, vi } from 'vitest';
import { providerRegistry } from '@/chains/providers/providers';
import type { TransferPayload } from '@/chains/substrate/payload';
import { openTestAccount } from '@/chains/testAccount';
import { sentBodies } from '@/services/http/testClient';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { paySubstrate } from '../../../local/services/substrate';
import { kusamaClient, polkadotClient } from './client';
import { canHideTip, isPayloadEncoded, toCompact } from './payload';

const app = vi.hoisted(() => ({ url: '' }));

vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
  getSubstrateAssemblyHost: () => `${app.url}/hosts/substrateAssembly`,
}));

let local: LocalNetwork;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  providerRegistry.dot.setProvider(`${app.url}/nodes/polkadot-91b171bb158e2d3848fa23a9f1c25182`);
  providerRegistry.ksm.setProvider(`${app.url}/nodes/polkadot-b0a8d493285c2df73290dfb7e61f870f`);
});
afterAll(() => local.close());

type Client = typeof kusamaClient;

async function makePayload(client: Client, base: Pick<TransferPayload, 'address' | 'to' | 'chainType'>) {
  const { number } = (await client.getBlock()).header;
  const { specVersion, transactionVersion } = await client.getRuntimeVersion();
  return {
    ...base,
    amount: '20000000000',
    tip: '70',
    nonce: await client.getNonce(base.address),
    era: { current: number, period: 50 },
    blockHash: await client.getBlockHash(number),
    genesisHash: await client.getBlockHash(0),
    specVersion,
    transactionVersion,
  };
}

it.each([
  ['KUSAMA', kusamaClient, "m/44'/434'/0'/0'/0'", 'HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74F'],
  ['POLKADOT', polkadotClient, '', '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5'],
] as const)('pays on %s, and finds the payment again', async (chainType, client, path, to) => {
  const { address, sign } = await openTestAccount({ chainType, path });
  const payload = await makePayload(client, { address, to, chainType });
  const record = { ...payload, fileId: 'id', rawSignParams: { fileId: 'id' }, mode: 'transfer' };

  const otherClient = client === kusamaClient ? polkadotClient : kusamaClient;
  const elsewhere = { ...record, genesisHash: await otherClient.getBlockHash(0) };
  await expect(client.payloadToRaw({ chainType, payload: elsewhere })).rejects.toThrow('invalid_tx');

  const { signature } = sign({ rawData: await client.payloadToRaw({ chainType, payload: record }) });
  const signed = await client.assembleSignature({ sign: signature, payload: record });
  expect(JSON.stringify(sentBodies)).not.toMatch(/fileId|mode/);
  await expect(client.sendRawTransaction(signed)).rejects.toMatchObject({
    code: 1010,
    data: 'Inability to pay some fees (e.g. account balance too low)',
  });

  paySubstrate(local.state, chainType, address, 10n ** 12n);
  const txHash = await client.sendRawTransaction(signed);
  expect((await client.getBalance(to)).freeBalance).toBe(payload.amount);
  expect(await client.getTxByHash({ address, txHash, eventIndex: 0 })).toMatchObject({ status: 'SUCCESS' });
  await expect(client.sendRawTransaction(signed)).rejects.toMatchObject({ data: 'Transaction is outdated' });
  expect(await client.getBlockNumber()).toBeGreaterThanOrEqual(Number(payload.era.current));
});

const GENESIS = {
  KUSAMA: 'b0a8d493285c2df73290dfb7e61f870f17b41801197a149ca93654499ea3dafe',
  POLKADOT: '91b171bb158e2d3848fa23a9f1c25182fb8e20313b2c1eb49219da7a70ce90c3',
  KUSAMA_HUB: '48239ef607d7928874027a43a67689209727dfb3d3dc5e5b03a39bdc2eda771a',
  POLKADOT_HUB: '68d56f15f85d3136970ec16946040bc1752654e906147f7e43e9d539d7c3de2f',
};
const payload: TransferPayload = {
  address: '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5',
  to: '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5',
  amount: '100000000000000',
  tip: '42',
  nonce: 69,
  era: { current: '0x10', period: 50 },
  blockHash: `0x${'bb'.repeat(32)}`,
  genesisHash: `0x${GENESIS.POLKADOT}`,
  specVersion: 9430,
  transactionVersion: 24,
};
const RECEIVER = 'd43593c715fdd31c61141abd04a99fd6822c8558854ccde39a5684e7a56da27d';
const extra = `0501${'1501'}a8`;
const getEnd = (genesis: string) => `d6240000${'18000000'}${genesis}${'bb'.repeat(32)}`;
const chain = getEnd(GENESIS.POLKADOT);
const amount = '0b00407a10f35a';
const payment = `00${RECEIVER}${amount}`;

test.each<[keyof typeof GENESIS, ...calls: string[]]>([
  ['KUSAMA', '0400', '0403'],
  ['POLKADOT', '0500', '0503'],
  ['KUSAMA_HUB', '0a00', '0a03'],
  ['POLKADOT_HUB', '0a00', '0a03'],
])('signs the two transfers of %s with its own extensions, and no other call', (name, ...calls) => {
  const asked = { ...payload, genesisHash: `0x${GENESIS[name]}` };
  const end = getEnd(GENESIS[name]);
  const ends = {
    none: end,
    one: `00${end}00`,
    two: `0000${end}00`,
    open: `00${end}`,
    longer: `00${end}0000`,
  };
  const signed = ['0400', '0403', '0404', '0500', '0503', '0504', '0a00', '0a03', '0a04'].flatMap((call) =>
    Object.entries(ends).flatMap(([form, last]) =>
      isPayloadEncoded(asked, `0x${call}${payment}${extra}${last}`) ? [`${call} ${form}`] : [],
    ),
  );
  const forms = name.endsWith('HUB') ? ['two'] : ['none', 'one'];
  expect(signed).toEqual(calls.flatMap((call) => forms.map((form) => `${call} ${form}`)));
});

const vesting = `${amount.padEnd(32, '0')}${'0010a5d4e8'.padEnd(32, '0')}01000000`;
test.each([
  ['another receiver', `0x050000${RECEIVER.replace('d4', 'd5')}${amount}${extra}${chain}`],
  ['another amount', `0x050000${RECEIVER}0b00407a10f35b${extra}${chain}`],
  ['another tip', `0x0500${payment}05011501ac${chain}`],
  ['a longer life', `0x0500${payment}06011501a8${chain}`],
  ['a life without end', `0x0500${payment}001501a8${chain}`],
  ['another chain', `0x0500${payment}${extra}${getEnd(GENESIS.KUSAMA)}`],
  [
    'a receiver of an older form, in which all that follows moves',
    `0x0500${RECEIVER}${amount}${extra}${chain}`,
  ],
  ['a longer call that begins alike', `0x190200${RECEIVER}${vesting}${extra}${chain}`],
  ['nothing', '0x'],
])('never signs %s', (_, rawData) => {
  expect(isPayloadEncoded(payload, rawData)).toBe(false);
});

test.each([
  ['its own chain’s first block', `0x${GENESIS.POLKADOT}`, true],
  ['another chain’s first block', `0x${GENESIS.POLKADOT_HUB}`, false],
  ['more than a hash', `0x${'bb'.repeat(65)}`, false],
])('a page’s call may begin to live with %s: %s', (_, blockHash, isSigned) => {
  const { to: _to, amount: _amount, ...common } = payload;
  const call = { ...common, blockHash, method: '0x2800', era: '0x0501' };
  const end = `d624000018000000${GENESIS.POLKADOT}${blockHash.slice(2)}`;
  expect(isPayloadEncoded(call, `0x2800${extra}01${end}01${'cc'.repeat(32)}`)).toBe(isSigned);
});

test.each([{ amount: '1' }, { to: '15p4Nnnty4Zr9fmXZJV6EtQyCbzqynEJbLt3vKdUFpbpAfCY' }])(
  'refuses bytes that the service has made of another payment: %o',
  async (changes) => {
    const chainType = 'POLKADOT';
    const asked = await makePayload(polkadotClient, { address: payload.address, to: payload.to, chainType });
    const rawData = await polkadotClient.payloadToRaw({ chainType, payload: { ...asked, ...changes } });
    const answer = vi.spyOn(axios, 'request').mockResolvedValueOnce({ data: { rawData } });
    await expect(polkadotClient.payloadToRaw({ chainType, payload: asked })).rejects.toThrow('invalid_tx');
    answer.mockRestore();
  },
);

test.each([
  ['POLKADOT', '0500', true],
  ['POLKADOT_HUB', '0a00', false],
] as const)('a page’s call is read for %s, which it names', async (name, call, isOldReader) => {
  const query = { chainType: 'POLKADOT', genesisHash: `0x${GENESIS[name]}` } as const;
  const read = (method: string) => polkadotClient.decodeMethod({ ...query, method });
  const decoded = { method: { sectionName: 'balances', methodName: 'transferAllowDeath' } };
  await expect(read(`0x${call}${payment}`)).resolves.toMatchObject(decoded);
  await expect(read(`0x0400${payment}`)).rejects.toThrow();

  // Services that know no Asset Hub don't say for which chain they have read.
  const tell = (answer: object) =>
    vi.spyOn(axios, 'request').mockResolvedValueOnce({ data: { decodedData: decoded, ...answer } });
  tell({});
  const answer = expect(read(`0x${call}${payment}`));
  await (isOldReader ? answer.resolves.toMatchObject(decoded) : answer.rejects.toThrow('invalid_response'));
  tell({ genesisHash: `0x${GENESIS.KUSAMA_HUB}` });
  await expect(read(`0x${call}${payment}`)).rejects.toThrow('invalid_response');
});

test('a page’s call is signed as the page has encoded it', () => {
  const { to: _to, amount: _amount, ...common } = payload;
  const call = { ...common, method: '0x0000081234', era: '0x0501', nonce: '0x00000045', tip: '0x2a' };
  expect(isPayloadEncoded(call, `0x0000081234${extra}${chain}`)).toBe(true);
  expect(isPayloadEncoded(call, `0x0000081235${extra}${chain}`)).toBe(false);
});

test.each<[string, boolean, string?]>([
  ['a8', true],
  ['00', false],
  ['0001', true],
  ['0000', false],
  ['00', true, '00'],
  ['0000', false, '00'],
])('bytes behind a page’s call could be a tip before %s: %s', (end, canHide, proof = '') => {
  const { to: _to, amount: _amount, ...common } = payload;
  const call = { ...common, method: '0x0000081234', era: '0x0501' };
  expect(canHideTip(call, `0x000008123405011501${end}${chain}${proof}`)).toBe(canHide);
});

test.each([
  [1n, '04'],
  [69n, '1501'],
  [65535n, 'feff0300'],
  [1n << 30n, '0300000040'],
])('writes %s in the chains’ variable length', (value, hex) => {
  expect(bytesToHex(toCompact(value))).toBe(hex);
});
