import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { AbiCoder, getCreateAddress, HDNodeWallet, toQuantity } from 'ethers';
import TestDollar from './TestDollar.json';

export const TEST_PHRASE = `${'test '.repeat(11)}junk`;

const CHAIN_IDS = { ethereum: 1, goerli: 5 };
const BLOCK_TIME_MS = 2000;
const BASE_FEE = 12_000_000_000;
const TOKEN_SUPPLY = 1_000_000_000_000n;

export interface Account {
  address: string;
  privateKey: string;
}

export interface Token {
  address: string;
  name: string;
  symbol: string;
  decimals: number;
}

export interface EthereumChain {
  chainId: number;
  /** Sends a JSON-RPC body to the node as it is; resolves with the node's answer. */
  forward(body: string): Promise<string>;
  request<T = unknown>(method: string, params?: unknown[]): Promise<T>;
  /** In wei. */
  getBalance(address: string): Promise<bigint>;
  /** In the token's smallest unit. */
  getTokenBalance(address: string): Promise<bigint>;
  /** Adds a block with the waiting transactions at once. */
  mine(): Promise<void>;
  /** While blocks are held, sent transactions stay pending; `mine` still works. */
  holdBlocks(hold: boolean): void;
}

export interface EthereumChains {
  ethereum: EthereumChain;
  goerli: EthereumChain;
  stop(): Promise<void>;
}

const phrase = HDNodeWallet.fromPhrase(TEST_PHRASE, undefined, "m/44'/60'/0'/0");

/** The accounts of the test phrase, each with 10,000 ether. The first one also holds all test dollars. */
export const accounts: Account[] = Array.from({ length: 10 }, (_, index) => {
  const { address, privateKey } = phrase.deriveChild(index);
  return { address, privateKey };
});

export const isTestAccount = (address: string): boolean =>
  accounts.some((account) => account.address.toLowerCase() === address.toLowerCase());

const [{ address: owner }, { address: deployer }] = [accounts.at(0), accounts.at(-1)] as [Account, Account];

/** Has the same address on both chains. */
export const token: Token = {
  address: getCreateAddress({ from: deployer, nonce: 0 }),
  name: 'Test Dollar',
  symbol: 'TSD',
  decimals: 6,
};

function connect(chainId: number, port: number): EthereumChain & { stopMining(): void } {
  let isHeld = false;
  let mining = Promise.resolve();

  async function post(body: string): Promise<string> {
    const headers = { 'Content-Type': 'application/json' };
    const answer = await fetch(`http://127.0.0.1:${port}`, { method: 'POST', headers, body });
    return answer.text();
  }

  async function request<T>(method: string, params: unknown[] = []): Promise<T> {
    const { result, error } = JSON.parse(
      await post(JSON.stringify({ jsonrpc: '2.0', id: 1, method, params })),
    );
    if (error) throw new Error(`${method}: ${error.message}`);
    return result;
  }

  async function addBlock(): Promise<void> {
    await request('evm_mine');
    // The fee would fall to nothing, since most blocks are empty.
    await request('anvil_setNextBlockBaseFeePerGas', [toQuantity(BASE_FEE)]);
  }

  function mine(): Promise<void> {
    mining = addBlock();
    return mining;
  }

  /** The app must not see the fee that stands for a moment. */
  async function forward(body: string): Promise<string> {
    await mining.catch(() => {});
    return post(body);
  }

  const timer = setInterval(() => {
    if (!isHeld) mine().catch((error) => console.error(`Chain ${chainId} adds no block: ${error.message}`));
  }, BLOCK_TIME_MS);

  return {
    chainId,
    forward,
    request,
    mine,
    getBalance: async (address) => BigInt(await request<string>('eth_getBalance', [address, 'latest'])),
    async getTokenBalance(address) {
      const data = `0x70a08231${AbiCoder.defaultAbiCoder().encode(['address'], [address]).slice(2)}`;
      return BigInt(await request<string>('eth_call', [{ to: token.address, data }, 'latest']));
    },
    holdBlocks(hold) {
      isHeld = hold;
    },
    stopMining: () => clearInterval(timer),
  };
}

async function deployToken(chain: EthereumChain): Promise<void> {
  const parameters = AbiCoder.defaultAbiCoder().encode(['address', 'uint256'], [owner, TOKEN_SUPPLY]);
  const data = TestDollar.bytecode + parameters.slice(2);
  await chain.request('eth_sendTransaction', [{ from: deployer, data }]);
  await chain.request('evm_setAutomine', [false]);
  await chain.mine();
}

async function readPorts(lines: AsyncIterable<string>, count: number): Promise<Map<number, number>> {
  const ports = new Map<number, number>();
  for await (const line of lines) {
    const { chainId, port } = JSON.parse(line);
    ports.set(chainId, port);
    if (ports.size === count) return ports;
  }
  throw new Error('The local Ethereum nodes did not start.');
}

export async function startChains(): Promise<EthereumChains> {
  const program = fileURLToPath(new URL('./anvils.mjs', import.meta.url));
  const chainIds = Object.values(CHAIN_IDS);
  const anvils = spawn(process.execPath, [program, ...chainIds.map(String)], {
    stdio: ['pipe', 'pipe', 'inherit'],
  });
  const ended = once(anvils, 'exit');

  const ports = await readPorts(createInterface(anvils.stdout), chainIds.length);
  const connectTo = (chainId: number) => connect(chainId, ports.get(chainId) as number);
  const ethereum = connectTo(CHAIN_IDS.ethereum);
  const goerli = connectTo(CHAIN_IDS.goerli);
  await Promise.all([ethereum, goerli].map(deployToken));

  return {
    ethereum,
    goerli,
    async stop() {
      ethereum.stopMining();
      goerli.stopMining();
      anvils.stdin.end();
      await ended;
    },
  };
}
