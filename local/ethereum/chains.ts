import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import {
  AbiCoder,
  getCreateAddress,
  HDNodeWallet,
  parseEther,
  toBeHex,
  toQuantity,
  ZeroAddress,
} from 'ethers';
import { GOERLI_CONTRACT_ADDRESS, MAINNET_CONTRACT_ADDRESS } from '@/features/Staking/purchase/depositData';
import BatchDeposit from './BatchDeposit.json';
import BeaconDeposit from './BeaconDeposit.json';
import { deployExchange } from './exchange';
import L1FeeOracle from './L1FeeOracle.json';
import TestBoats from './TestBoats.json';
import TestDollar from './TestDollar.json';
import TestTools from './TestTools.json';
import ZkSync from './ZkSync.json';

export const TEST_PHRASE = `${'test '.repeat(11)}junk`;

const CHAIN_IDS = { ethereum: 1, goerli: 5, bnb: 56, optimism: 10, shop: 42 };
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

export interface Collection {
  address: string;
  name: string;
  symbol: string;
  ercType: 'ERC721' | 'ERC1155';
  /** The names of the items by their ids. */
  items: Record<string, string>;
}

export interface EthereumChain {
  chainId: number;
  /** Sends a JSON-RPC body to the node as it is; resolves with the node's answer. */
  forward(body: string): Promise<string>;
  request<T = unknown>(method: string, params?: unknown[]): Promise<T>;
  /** In wei. */
  getBalance(address: string): Promise<bigint>;
  /** In the token's smallest unit; of the test dollar where no other token is named. */
  getTokenBalance(address: string, tokenAddress?: string): Promise<bigint>;
  /** Adds a block with the waiting transactions at once. */
  mine(): Promise<void>;
  /** While blocks are held, sent transactions stay pending; `mine` still works. */
  holdBlocks(hold: boolean): void;
}

export interface Chains {
  /** Chain id 1, where new wallets of a development build begin, and where the exchange trades. */
  ethereum: EthereumChain;
  /** Chain id 5. */
  goerli: EthereumChain;
  /** Chain id 56, whose transactions name one gas price. */
  bnb: EthereumChain;
  /** Chain id 10, whose transactions also pay for being published on layer 1. */
  optimism: EthereumChain;
  /** Chain id 42, which the app learns of from the shop's page alone. */
  shop: EthereumChain;
}

export interface EthereumChains extends Chains {
  stop(): Promise<void>;
}

const phrase = HDNodeWallet.fromPhrase(TEST_PHRASE, undefined, "m/44'/60'/0'/0");

/**
 * The accounts of the test phrase, each with 10,000 coins on each chain. The first one also holds all test dollars
 * and collectibles.
 */
export const accounts: Account[] = Array.from({ length: 10 }, (_, index) => {
  const { address, privateKey } = phrase.deriveChild(index);
  return { address, privateKey };
});

export const isTestAccount = (address: string): boolean =>
  accounts.some((account) => account.address.toLowerCase() === address.toLowerCase());

const [{ address: owner }, { address: deployer }] = [accounts.at(0), accounts.at(-1)] as [Account, Account];

/** Has the same address on all chains. */
export const token: Token = {
  address: getCreateAddress({ from: deployer, nonce: 0 }),
  name: 'Test Dollar',
  symbol: 'TSD',
  decimals: 6,
};

/** Each item exists once. */
export const boats: Collection = {
  address: getCreateAddress({ from: deployer, nonce: 1 }),
  name: 'Paper Boats',
  symbol: 'BOAT',
  ercType: 'ERC721',
  items: { 7: 'Boat of the North', 12: 'Boat in the Rain', 31: 'Boat at Night' },
};

/** Of each item there are ten. */
export const tools: Collection = {
  address: getCreateAddress({ from: deployer, nonce: 2 }),
  name: 'Garden Tools',
  symbol: 'TOOL',
  ercType: 'ERC1155',
  items: { 2: 'Watering can' },
};
const TOOL_SUPPLY = 10;

export const collections = [boats, tools];

/** Takes the deposits for zkSync, and pays withdrawals out when its operator says so. */
export const zkSyncContract = { address: getCreateAddress({ from: deployer, nonce: 3 }), operator: deployer };

/** Holds what is staked, on Ethereum and Goerli. */
export const BEACON_DEPOSIT = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
/** What the staking provider takes for a validator, in wei. */
export const VALIDATOR_FEE = parseEther('0.12');

/** The running program behind a chain. */
interface Node {
  /** Sends a JSON-RPC body as it is. */
  post(body: string): Promise<string>;
  request<T = unknown>(method: string, params?: unknown[]): Promise<T>;
  stop(): Promise<void>;
}

async function readPort(lines: AsyncIterable<string>): Promise<number> {
  for await (const line of lines) return JSON.parse(line).port;
  throw new Error('A local Ethereum node did not start.');
}

async function startNode(chainId: number, family: string): Promise<Node> {
  const program = fileURLToPath(new URL('./anvils.mjs', import.meta.url));
  const anvil = spawn(process.execPath, [program, `${chainId}:${family}`], {
    stdio: ['pipe', 'pipe', 'inherit'],
  });
  const ended = once(anvil, 'exit');
  const port = await readPort(createInterface(anvil.stdout));

  async function post(body: string): Promise<string> {
    const headers = { 'Content-Type': 'application/json' };
    const answer = await fetch(`http://127.0.0.1:${port}`, { method: 'POST', headers, body });
    return answer.text();
  }

  return {
    post,
    async request<T>(method: string, params: unknown[] = []): Promise<T> {
      const { result, error } = JSON.parse(
        await post(JSON.stringify({ jsonrpc: '2.0', id: 1, method, params })),
      );
      if (error) throw new Error(`${method}: ${error.message}`);
      return result;
    },
    async stop() {
      anvil.stdin.end();
      await ended;
    },
  };
}

async function addBlock({ request }: Node): Promise<void> {
  await request('evm_mine');
  // The fee would fall to nothing, since most blocks are empty.
  await request('anvil_setNextBlockBaseFeePerGas', [toQuantity(BASE_FEE)]);
}

async function deployContracts(node: Node): Promise<void> {
  const deploy = ({ bytecode }: { bytecode: string }, types: string[], values: unknown[]) => {
    const data = bytecode + AbiCoder.defaultAbiCoder().encode(types, values).slice(2);
    return node.request('eth_sendTransaction', [{ from: deployer, data }]);
  };
  await deploy(TestDollar, ['address', 'uint256'], [owner, TOKEN_SUPPLY]);
  await deploy(TestBoats, ['address', 'uint256[]'], [owner, Object.keys(boats.items)]);
  const [tool] = Object.keys(tools.items);
  await deploy(TestTools, ['address', 'uint256', 'uint256'], [owner, tool, TOOL_SUPPLY]);
  await deploy(ZkSync, ['address'], [deployer]);
  await node.request('evm_setAutomine', [false]);
  await addBlock(node);
}

/** Puts a contract at an address that the app knows. */
async function placeContract(node: Node, address: string, creation: string): Promise<void> {
  const code = await node.request('eth_call', [{ data: creation }, 'latest']);
  await node.request('anvil_setCode', [address, code]);
}

const placeStaking = (batchDeposit: string) => async (node: Node) => {
  const values = AbiCoder.defaultAbiCoder().encode(['address', 'uint256'], [BEACON_DEPOSIT, VALIDATOR_FEE]);
  await placeContract(node, BEACON_DEPOSIT, BeaconDeposit.bytecode);
  await placeContract(node, batchDeposit, BatchDeposit.bytecode + values.slice(2));
};

/** A chain whose node starts when something first asks for it: most users of the network need one or none. */
function openChain(
  name: keyof Chains,
  prepare: (node: Node) => Promise<void> = async () => {},
): EthereumChain & { stop(): Promise<void> } {
  const chainId = CHAIN_IDS[name];
  let isHeld = false;
  let isStopped = false;
  let mining = Promise.resolve();
  let starting: Promise<Node> | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;

  async function start(): Promise<Node> {
    const node = await startNode(chainId, name === 'optimism' ? name : 'ethereum');
    await deployContracts(node);
    await prepare(node);
    timer = setInterval(() => {
      if (!isHeld) mine().catch((error) => console.error(`Chain ${chainId} adds no block: ${error.message}`));
    }, BLOCK_TIME_MS);
    return node;
  }

  async function getNode(): Promise<Node> {
    if (isStopped) throw new Error(`Chain ${chainId} has been stopped.`);
    starting ??= start();
    return starting;
  }

  function mine(): Promise<void> {
    mining = getNode().then(addBlock);
    return mining;
  }

  async function request<T>(method: string, params?: unknown[]): Promise<T> {
    return (await getNode()).request<T>(method, params);
  }

  return {
    chainId,
    request,
    mine,
    async forward(body) {
      const node = await getNode();
      // The app must not see the fee that stands for a moment.
      await mining.catch(() => {});
      return node.post(body);
    },
    getBalance: async (address) => BigInt(await request<string>('eth_getBalance', [address, 'latest'])),
    async getTokenBalance(address, tokenAddress = token.address) {
      const data = `0x70a08231${AbiCoder.defaultAbiCoder().encode(['address'], [address]).slice(2)}`;
      return BigInt(await request<string>('eth_call', [{ to: tokenAddress, data }, 'latest']));
    },
    holdBlocks(hold) {
      isHeld = hold;
    },
    async stop() {
      isStopped = true;
      const node = await starting?.catch(() => undefined);
      clearInterval(timer);
      await node?.stop();
    },
  };
}

/** Where an Optimism node reads what layer 1 costs. */
const L1_BLOCK = '0x4200000000000000000000000000000000000015';
const L1_BASE_FEE = { slot: 1, value: 20_000_000_000n };
/** In millionths; shares its slot with other numbers, which stay 0. */
const L1_FEE_SCALAR = { slot: 3, value: 1_000_000n, shift: 96n };
const GAS_PRICE_ORACLE = '0x420000000000000000000000000000000000000F';
const L1_FEE_VAULT = '0x420000000000000000000000000000000000001A';
const GAS_PER_BYTE = 16n;

const setStorage = (node: Node, address: string, slot: number, value: bigint) =>
  node.request('anvil_setStorageAt', [address, toQuantity(slot), toBeHex(value, 32)]);

/** The node takes the fee for layer 1 by itself; the oracle tells wallets of it. */
async function setUpLayer1Fee(node: Node): Promise<void> {
  // This node charges calls too, and those without a sender come from here.
  await node.request('anvil_setBalance', [ZeroAddress, toQuantity(parseEther('1000000'))]);
  await setStorage(node, L1_BLOCK, L1_BASE_FEE.slot, L1_BASE_FEE.value);
  await setStorage(node, L1_BLOCK, L1_FEE_SCALAR.slot, L1_FEE_SCALAR.value << L1_FEE_SCALAR.shift);
  await placeContract(node, GAS_PRICE_ORACLE, L1FeeOracle.bytecode);
  await setStorage(node, GAS_PRICE_ORACLE, 0, GAS_PER_BYTE * L1_BASE_FEE.value * L1_FEE_SCALAR.value);
}

interface Receipt {
  blockNumber: string;
}

/** Receipts of such a network name the fee for layer 1, which this node keeps to itself. */
function withLayer1Fees(chain: EthereumChain): EthereumChain {
  const readVault = async (block: number) =>
    BigInt(await chain.request<string>('eth_getBalance', [L1_FEE_VAULT, toQuantity(block)]));

  async function readFee({ blockNumber }: Receipt): Promise<string> {
    const block = Number(blockNumber);
    const count = await chain.request<string>('eth_getBlockTransactionCountByNumber', [blockNumber]);
    const taken = (await readVault(block)) - (await readVault(block - 1));
    return toQuantity(taken / BigInt(count));
  }

  async function forward(body: string): Promise<string> {
    const answer = await chain.forward(body);
    if (JSON.parse(body).method !== 'eth_getTransactionReceipt') return answer;
    const { result, ...rest } = JSON.parse(answer);
    return JSON.stringify({ ...rest, result: result && { ...result, l1Fee: await readFee(result) } });
  }

  return { ...chain, forward };
}

export function openChains(): EthereumChains {
  const chains = {
    ethereum: openChain('ethereum', async (node) => {
      await placeStaking(MAINNET_CONTRACT_ADDRESS)(node);
      await deployExchange(node, token);
      await addBlock(node);
    }),
    goerli: openChain('goerli', placeStaking(GOERLI_CONTRACT_ADDRESS)),
    bnb: openChain('bnb'),
    optimism: openChain('optimism', setUpLayer1Fee),
    shop: openChain('shop'),
  };
  return {
    ...chains,
    optimism: withLayer1Fees(chains.optimism),
    async stop() {
      await Promise.all(Object.values(chains).map((chain) => chain.stop()));
    },
  };
}
