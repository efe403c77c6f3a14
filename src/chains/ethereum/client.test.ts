import { Wallet } from 'ethers';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { createEthClient } from '@/services/http/ethRpcClient';
import { startServer } from '@/services/http/testServer';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import {
  buildTransferData,
  createEthereumClient,
  type EthereumOperations,
  ethereumClient,
  formatTxInput,
  getTransferDataFromBuildData,
} from './client';

let network: LocalNetwork;
let node: EthereumOperations;
let [payer, receiver, owner] = ['', '', ''];

beforeAll(async () => {
  network = await startLocalNetwork({ port: 0 });
  network.ethereum.holdBlocks(true);
  node = createEthereumClient(network.ethereumUrl);
  [owner = '', payer = '', receiver = ''] = network.accounts.map(({ address }) => address);
});
afterAll(() => network.close());

const RECEIVER = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
const RECEIVER_WORD = '000000000000000000000000c02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';
const word = (digits: string) => digits.padStart(64, '0');

it('encodes token transfers and reads them back', () => {
  const data = buildTransferData(RECEIVER, '1.5', 6);
  expect(data).toBe(`0xa9059cbb${RECEIVER_WORD}${word('16e360')}`);
  expect(buildTransferData(undefined, 1, 18)).toBe(`0xa9059cbb${word('')}${word('de0b6b3a7640000')}`);
  const transfer = { to: RECEIVER.toLowerCase(), value: `0x${word('16e360')}` };
  for (const text of [data, data.slice(2), `${data}ff`]) {
    expect(getTransferDataFromBuildData(text)).toEqual(transfer);
  }
});

it.each([
  ['more decimals than the token has', RECEIVER, '0.0000001', 'invalid_number'],
  ['a negative amount', RECEIVER, '-1', 'invalid_number'],
  ['no amount', RECEIVER, '', 'invalid_number'],
  ['an amount beyond 256 bits', RECEIVER, '1e72', 'invalid_number'],
  ['an amount beyond all memory', RECEIVER, '1e999999999', 'invalid_number'],
  ['another text as receiver', '0xC02a', '1', 'invalid_address'],
])('refuses a transfer with %s', (_name, to, amount, message) => {
  expect(() => buildTransferData(to, amount, 6)).toThrow(message);
});

it('refuses a transfer of a token whose decimals are unknown', () => {
  expect(() => buildTransferData(RECEIVER, '1', undefined as unknown as number)).toThrow('invalid_number');
});

it.each([
  ['a method id in capitals', `0xA9059CBB${RECEIVER_WORD}${word('1')}`],
  ['digits before the receiver', `0xa9059cbb1${RECEIVER_WORD.slice(1)}${word('1')}`],
  ['a short amount', `0xa9059cbb${RECEIVER_WORD}01`],
])('reads no transfer from data with %s', (_name, data) => {
  expect(() => getTransferDataFromBuildData(data)).toThrow('invalid_data');
});

it.each([
  ['a pointer to a contract', `0xef0100${'a1'.repeat(20)}`, true],
  ['a byte more', `0xef0100${'a1'.repeat(21)}`, false],
  ['another beginning', `0xef0101${'a1'.repeat(20)}`, false],
])('an address that carries %s', async (_name, code, isPersonal) => {
  const server = await startServer(() => ({ body: { id: 1, result: code } }));
  const other = createEthereumClient(server.url);
  expect([await other.isPersonalAddress(RECEIVER), await other.isEOA(RECEIVER)]).toEqual([isPersonal, false]);
  await server.stop();
});

it('makes the input of a transaction for the coin and for tokens', () => {
  const { address: token } = network.token;
  expect(formatTxInput(ADDRESS_ETH, payer, RECEIVER, '0.5', 18, '')).toEqual({
    from: payer,
    to: RECEIVER,
    value: '0x6f05b59d3b20000',
    data: '0x',
  });
  expect(formatTxInput(token, payer, RECEIVER, '0.5', 6, '0xff')).toEqual({
    from: payer,
    to: token,
    value: '0x0',
    data: buildTransferData(RECEIVER, '0.5', 6),
  });
});

it('reads accounts and contracts from a node', async () => {
  const { address: token, symbol, decimals } = network.token;
  expect(await node.getEtherBalance(receiver)).toBe('10000000000000000000000');
  expect(await node.getTokenBalance(owner, token)).toBe('1000000000000');
  expect(await node.getTokenBalance(owner, receiver)).toBe('0');
  expect((await node.getTokenDecimals(token)).toNumber()).toBe(decimals);
  expect(await node.getTokenSymbol(token)).toBe(symbol);
  expect([await node.isEOA(receiver), await node.isEOA(token)]).toEqual([true, false]);
  expect([await node.isPersonalAddress(receiver), await node.isPersonalAddress(token)]).toEqual([
    true,
    false,
  ]);
  await expect(node.getTokenDecimals(receiver)).rejects.toThrow('invalid_number');

  const asked = BigInt(await network.ethereum.request<string>('eth_gasPrice'));
  expect((await node.getGasPrice()).toFixed()).toBe(String(asked + 1235n));
  expect(Number(await node.getMaxPriorityFeePerGas())).toBeGreaterThan(0);
  const { number = '' } = (await node.getBlockByNumber(['latest', false])) ?? {};
  expect(await node.getBlockNumber()).toBe(Number(number));
});

it.each([
  ['a number beyond all memory', '1e999999999'],
  ['a fraction', '1.5'],
  ['a negative number', '-0x5'],
  ['no text', 5],
  ['nothing', '0x'],
])('takes %s for no answer of a node', async (_name, result) => {
  const lying = await startServer(() => ({ body: { id: 1, result } }));
  const { getEtherBalance, getGasPrice } = createEthereumClient(lying.url);
  await expect(getEtherBalance(receiver)).rejects.toThrow('invalid_number');
  await expect(getGasPrice()).rejects.toThrow('invalid_number');
  await lying.stop();
});

it('sends a payment and follows it', async () => {
  const input = formatTxInput(ADDRESS_ETH, payer, receiver, '1', 18);
  const nonce = await node.getNonce(payer);
  const signed = await new Wallet(network.accounts[1]?.privateKey ?? '').signTransaction({
    ...input,
    nonce,
    chainId: 1,
    gasLimit: await node.getEstimateGas(input),
    gasPrice: (await node.getGasPrice()).times(2).toFixed(),
  });
  const hash = await node.sendRawTransaction(signed);
  expect(await node.getTransaction(hash)).toMatchObject({ hash, nonce, blockNumber: null });
  expect(await node.getTransactionReceipt(hash)).toBeNull();
  expect(await node.getTransaction(hash.replace(/..$/, '00'))).toBeNull();

  await network.ethereum.mine();
  const blockNumber = await node.getBlockNumber();
  expect(await node.getTransactionReceipt(hash)).toMatchObject({
    status: '0x1',
    blockNumber,
    gasUsed: 21000,
  });
  expect(await node.getNonce(payer)).toBe(nonce + 1);
  await expect(node.sendRawTransaction(signed)).rejects.toThrow(/nonce too low|already/i);
});

it('asks for balances at once or in a batch', async () => {
  const answers: unknown[] = [];
  const batch = createEthClient(network.ethereumUrl).createBatch();
  const { address: token } = network.token;
  const note = (answer: unknown) => void answers.push(answer);
  batch.add(node.getEtherBalanceRequest(owner, '', note, note, true));
  batch.add(node.getTokenBalanceRequest(owner, token, note, note, true));
  await batch.execute();
  expect(answers).toEqual([expect.stringMatching(/^\d+$/), '1000000000000']);
  const balance = await new Promise((resolve, reject) => {
    node.getTokenBalanceRequest(owner, token, resolve, reject);
  });
  expect(balance).toBe('1000000000000');
});

it('follows the current network, unless it is bound to a node', async () => {
  await network.goerli.mine();
  const heightOf = async (chain: 'ethereum' | 'goerli') =>
    Number(await network[chain].request('eth_blockNumber'));
  network.goerli.holdBlocks(true);
  ethereumClient.setProvider(network.ethereumUrl);
  expect(await ethereumClient.getBlockNumber()).toBe(await heightOf('ethereum'));
  ethereumClient.setProvider(network.ethereumUrl.replace('eip155-1', 'eip155-5'));
  expect(await ethereumClient.getBlockNumber()).toBe(await heightOf('goerli'));
  expect(await node.getBlockNumber()).toBe(await heightOf('ethereum'));
});
