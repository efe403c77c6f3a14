import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { xpubSettings } from '@/native/keyStore/testKeyStore';
import type { Account, Token } from '../../../../local/ethereum/chains';

/** Each line names a function that gives coins away, as "module/function", and gets the state of its chain. */
const PROGRAM = `
  import { createInterface } from 'node:readline';
  import { startLocalNetwork } from './local/network';
  const read = (_name, value) => (/^\\d+n$/.test(value) ? BigInt(value.slice(0, -1)) : value);
  const write = (_name, value) => (typeof value === 'bigint' ? String(value) : value);
  startLocalNetwork({ port: 0 }).then((network) => {
    const { url, accounts, token, state, ethereum, goerli, bnb, optimism } = network;
    // A block between two steps of a test would set the price of gas back.
    for (const chain of [ethereum, goerli, bnb, optimism]) chain.holdBlocks(true);
    console.log(JSON.stringify({ url, accounts, token }));
    createInterface(process.stdin)
      .on('line', (line) => {
        const [service, give, ...args] = JSON.parse(line, read);
        const [module, name] = (give ?? '').split('/');
        if (name) require('./local/services/' + module)[name](state, ...args);
        console.log(JSON.stringify(state[service], write));
      })
      .on('close', () => network.close().then(() => process.exit()));
  });
`;

const BASE_FEE = '0x2cb417800';

/**
 * The local network in a process of its own: it can't run where the document of a page is simulated. EVM chains add
 * blocks only when they are told to.
 */
export async function startTestNetwork() {
  const server = spawn('node_modules/.bin/tsx', ['-e', PROGRAM], {
    stdio: ['pipe', 'pipe', 'inherit'],
    env: {
      ...process.env,
      EXPO_PUBLIC_XPUB_COMMON_KEY: xpubSettings.xpubCommonKey,
      EXPO_PUBLIC_XPUB_COMMON_IV: xpubSettings.xpubCommonIv,
    },
  });
  const ended = once(server, 'exit');
  const failure = ended.then(() => Promise.reject(new Error('The local network has ended.')));
  failure.catch(() => {});
  const readLine = async () => String((await Promise.race([once(server.stdout, 'data'), failure]))[0]);
  const line = await readLine();
  const { url, accounts, token } = JSON.parse(line) as { url: string; accounts: Account[]; token: Token };
  const getNodeUrl = (chainId: number) => `${url}/nodes/eip155-${chainId}`;

  async function ask<Answer = string>(
    chainId: number,
    method: string,
    ...params: unknown[]
  ): Promise<Answer> {
    const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method, params });
    const answer = await fetch(getNodeUrl(chainId), { method: 'POST', body });
    const { result, error } = await answer.json();
    if (error) throw new Error(error.message);
    return result;
  }

  return {
    url,
    accounts,
    token,
    getNodeUrl,
    ask,
    /** Has a service of another chain give coins out of nothing, and tells the state of that chain. */
    async call<State>(service: string, give?: string, ...args: unknown[]): Promise<State> {
      server.stdin.write(`${JSON.stringify([service, give, ...args])}\n`);
      return JSON.parse(await readLine());
    },
    /** Adds a block at once; its price of gas stays that of the others. */
    async mine(chainId: number) {
      await ask(chainId, 'evm_mine');
      await ask(chainId, 'anvil_setNextBlockBaseFeePerGas', BASE_FEE);
    },
    async close() {
      server.stdin.end();
      await ended;
    },
  };
}

export type TestNetwork = Awaited<ReturnType<typeof startTestNetwork>>;
