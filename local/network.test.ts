/*
 * Starts one local network for the whole run and speaks with it over HTTP as the app would,
 * through the host addresses that buildEnvConfig derives from its url. Requests go out through
 * call for JSON-RPC and get for plain reading, and both send the same headers. The tests share the
 * network's state and chains, so one that turns a switch there turns it back; only the closing
 * test starts a network of its own.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { buildEnvConfig } from '@/base/buildConfig';
import { openMnemonic } from '@/native/keyStore/chains';
import { identityOf, signAuthentication } from '@/native/keyStore/legacy/identity';
import { type LocalNetwork, startLocalNetwork, TEST_PHRASE } from './network';

let network: LocalNetwork;
let hosts: ReturnType<typeof buildEnvConfig>['requestHost'];
/**
 * getHeaders reads this at each request, so a test logs in by just assigning it; the reset before
 * each test keeps a login from reaching the next one.
 */
let loginToken = '';

beforeAll(async () => {
  network = await startLocalNetwork({ port: 0 });
  hosts = buildEnvConfig(network.url).requestHost;
});

afterAll(() => network.close());

beforeEach(() => {
  loginToken = '';
});

const getHeaders = () => ({
  'Content-Type': 'application/json',
  'X-CLIENT-VERSION': 'test',
  'X-DEVICE-TOKEN': 'device',
  'X-APP-ID': 'app',
  'X-CURRENCY': 'USD',
  Authorization: `Token ${loginToken}`,
});

async function call(url: string, method: string, params: unknown) {
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method, params });
  const answer = await fetch(url, { method: 'POST', headers: getHeaders(), body });
  return { status: answer.status, ...(await answer.json()) };
}

const get = async (url: string) => (await fetch(url, { headers: getHeaders() })).json();

test('a payment waits for its block, then chain and token list agree', async () => {
  const { ethereum, accounts, token } = network;
  const [payer = '', receiver = ''] = accounts.map(({ address }) => address);
  // Two arguments of 32 bytes each, in hex: the address without its 0x, then 2,500,000, which is
  // 2625a0, both filled up with zeros to 64 digits.
  const words = [receiver.slice(2).padStart(64, '0'), (2_500_000).toString(16).padStart(64, '0')];
  const payment = { from: payer, to: token.address, data: `0xa9059cbb${words.join('')}` };

  // Blocks have to be held before the payment is sent, or the balance might have changed before it
  // is read as 0.
  ethereum.holdBlocks(true);
  const { result: hash } = await call(network.ethereumUrl, 'eth_sendTransaction', [payment]);
  expect(await ethereum.getTokenBalance(receiver)).toBe(0n);
  await ethereum.mine();
  ethereum.holdBlocks(false);

  expect(await ethereum.request('eth_getTransactionReceipt', [hash])).toMatchObject({ status: '0x1' });
  const query = { account: receiver, caip2: 'eip155:1' };
  const { result } = await call(`${hosts.wallet}/jsonrpc`, 'wallet.getAccountTokenList', [query]);
  expect(result).toMatchObject([
    { symbol: 'ETH', balance: String(10_000n * 10n ** 18n) },
    { address: token.address, decimal: 6, balance: '2500000', associated: true },
  ]);
});

test('the network list names running nodes for Ethereum and Goerli', async () => {
  const { data } = await get(`${hosts.wallet}/config/networks`);
  expect(data).toHaveLength(43);
  for (const [index, chainId] of [1, 5].entries()) {
    const { result } = await call(data[index].rpcUrlObjs[0].url, 'eth_chainId', []);
    expect(Number(result)).toBe(chainId);
  }
});

test('every host of the app leads here; an unknown method is an error and is logged', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // quandrel is a group of addresses, so its values are spread apart from the single ones.
  const { quandrel, ...others } = hosts;
  for (const url of [...Object.values(quandrel), ...Object.values(others)]) {
    const { error } = await call(url, 'no.such.method', []);
    expect(error, url).toEqual({ code: -32601, message: 'Method not found: no.such.method' });
    expect(log).toHaveBeenLastCalledWith(expect.stringContaining('no.such.method'));
  }
  log.mockRestore();
  expect(await get(`${network.url}/hosts/remoteConfig/velmora-v2/development/quandrel-api`)).toEqual(
    quandrel,
  );
});

test('with logins required, a call needs the token that a signed message gives', async () => {
  network.state.requiresLogin = true;
  const getVersion = () => call(hosts.rails, 'version.getLatest', []);
  expect((await getVersion()).status).toBe(401);

  const source = await openMnemonic(TEST_PHRASE);
  const accessTime = Math.round(Date.now() / 1000);
  const message = { accessTime, identifier: identityOf(source).identifier, deviceToken: 'device' };
  const signature = signAuthentication(source, message);
  const login = (deviceToken: string) =>
    call(hosts.auth, 'authService.auth', [accessTime, message.identifier, deviceToken, signature]);
  // The signature was made over the device token 'device', so the same signature sent with another
  // one has to fail.
  expect(await login('another device')).toMatchObject({ error: { message: 'signature is invalid' } });

  loginToken = (await login('device')).result.Token;
  expect((await getVersion()).status).toBe(200);
  // The header still carries the token; that the server forgets it is enough for a 401.
  network.state.tokens.clear();
  expect((await getVersion()).status).toBe(401);
  network.state.requiresLogin = false;
});

test('closing ends the server and the nodes', async () => {
  // A network of its own, since the shared one must last until afterAll; port 0 lets both listen
  // at once.
  const { url, ethereum, goerli, close } = await startLocalNetwork({ port: 0 });
  await close();
  await expect(fetch(url)).rejects.toThrow();
  await expect(ethereum.request('eth_chainId')).rejects.toThrow();
  await expect(goerli.request('eth_chainId')).rejects.toThrow();
});
