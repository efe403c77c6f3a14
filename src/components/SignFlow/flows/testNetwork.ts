import { spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Account, Token } from '../../../../local/ethereum/chains';

const PROGRAM = `
  import { startLocalNetwork } from './local/network';
  startLocalNetwork({ port: 0 }).then((network) => {
    const { url, accounts, token } = network;
    console.log(JSON.stringify({ url, accounts, token }));
    process.stdin.resume().on('end', () => network.close().then(() => process.exit()));
  });
`;

const BASE_FEE = '0x2cb417800';

/** The local network in a process of its own: it can't run where the document of a page is simulated. */
export async function startTestNetwork() {
  const server = spawn('node_modules/.bin/tsx', ['-e', PROGRAM], { stdio: ['pipe', 'pipe', 'inherit'] });
  const [line] = await once(server.stdout, 'data');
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
    /** Adds a block at once; its price of gas stays that of the others. */
    async mine(chainId: number) {
      await ask(chainId, 'evm_mine');
      await ask(chainId, 'anvil_setNextBlockBaseFeePerGas', BASE_FEE);
    },
    async close() {
      server.stdin.end();
      await once(server, 'exit');
    },
  };
}

export type TestNetwork = Awaited<ReturnType<typeof startTestNetwork>>;
