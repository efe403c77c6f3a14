import {
  AbiCoder,
  getCreateAddress,
  Interface,
  id,
  keccak256,
  MaxUint256,
  parseEther,
  toBeHex,
  toQuantity,
  Wallet,
} from 'ethers';
import type { EthereumChain, Token } from './chains';
import Exchange from './Exchange.json';

type ContractName = Exclude<keyof typeof Exchange, 'Pool' | 'ExchangeToken'> | 'QDX' | 'BTC';
type Node = Pick<EthereumChain, 'request'>;

/** The market maker, who also relays orders. Its key is worth nothing outside of this machine. */
export const trader = new Wallet(id('market maker of the local exchange'));

/** In the order in which they come to the chain. */
const deployed: ContractName[] = [
  'WrappedEther',
  'AllowanceTarget',
  'AMMWrapper',
  'RFQ',
  'ZeroExExchange',
  'PMM',
  'Quandrel',
  'QDX',
  'BTC',
];

export const contracts = Object.fromEntries(
  deployed.map((name, nonce) => [name, getCreateAddress({ from: trader.address, nonce })]),
) as Record<ContractName, string>;

/** The app tells the pools apart by these addresses. */
export const pools = {
  uniswapV2: '0x7a250d5630B4cF539739dF2C5dAcb4c659F2488D',
  uniswapV3: '0xE592427A0AEce92De3Edee1F18E0157C05861564',
};

/** Beside ether and the test dollar. */
export const exchangeTokens: (Token & { xChainType?: string })[] = [
  { address: contracts.QDX, name: 'Quandrel Token', symbol: 'QDX', decimals: 18 },
  { address: contracts.BTC, name: 'Bitcoin', symbol: 'BTC', decimals: 8, xChainType: 'BITCOIN' },
];

const SHARE = 1_000_000n;
const GAS = 5_000_000;
/** In wei; the fee that the node would choose by itself can be too small for the next block. */
const GAS_PRICE = 100_000_000_000;
/** Where the test dollar, and the pools their rates. */
const FIRST_SLOT = 0;

const coder = AbiCoder.defaultAbiCoder();
const tokenCalls = new Interface([
  'function approve(address, uint256)',
  'function deposit()',
  'function redeem(address, uint256)',
  'function transfer(address, uint256)',
]);

const setEntry = (node: Node, contract: string, key: string, value: bigint) => {
  const slot = keccak256(coder.encode(['bytes32', 'uint256'], [key, FIRST_SLOT]));
  return node.request('anvil_setStorageAt', [contract, slot, toBeHex(value, 32)]);
};

/** Sends what the trader's key need not sign on a node of this machine. */
export const sendAsTrader = (node: Node, to: string | undefined, data: string, value = 0n) => {
  const amounts = { value: toQuantity(value), gas: toQuantity(GAS), gasPrice: toQuantity(GAS_PRICE) };
  return node.request<string>('eth_sendTransaction', [{ from: trader.address, to, data, ...amounts }]);
};

export const giveTokens = (node: Node, token: string, receiver: string, amount: bigint) =>
  sendAsTrader(node, token, tokenCalls.encodeFunctionData('transfer', [receiver, amount]));

/** Takes back tokens that are delivered on their own chain. */
export const redeem = (node: Node, token: string, holder: string, amount: bigint) =>
  sendAsTrader(node, token, tokenCalls.encodeFunctionData('redeem', [holder, amount]));

/** From now on the pool gives `given` for `taken`, and other amounts at the same rate. */
export const setPoolRate = (
  node: Node,
  pool: string,
  { sold, bought, taken, given }: { sold: string; bought: string; taken: bigint; given: bigint },
) =>
  setEntry(
    node,
    pool,
    keccak256(coder.encode(['address', 'address'], [sold, bought])),
    (taken << 128n) | given,
  );

/** Brings the exchange's contracts to a chain, and what they trade with. */
export async function deployExchange(node: Node, dollar: Token): Promise<void> {
  const holders = [trader.address, ...Object.values(pools)];
  const { WrappedEther, AllowanceTarget, AMMWrapper, RFQ, PMM, ZeroExExchange } = contracts;
  const settling: [string[], unknown[]] = [
    ['address', 'address'],
    [AllowanceTarget, WrappedEther],
  ];
  const tokenOf = (index: number): [string[], unknown[]] => {
    const { name, symbol, decimals } = exchangeTokens[index] as Token;
    const share = SHARE * 10n ** BigInt(decimals);
    return [
      ['string', 'string', 'uint8', 'address[]', 'uint256'],
      [name, symbol, decimals, holders, share],
    ];
  };
  const args: Record<ContractName, [types: string[], values: unknown[]]> = {
    WrappedEther: [[], []],
    AllowanceTarget: [['address[]'], [[AMMWrapper, RFQ, PMM]]],
    AMMWrapper: settling,
    RFQ: settling,
    ZeroExExchange: [[], []],
    PMM: [
      ['address', 'address', 'address'],
      [AllowanceTarget, WrappedEther, ZeroExExchange],
    ],
    Quandrel: [
      ['address', 'address', 'address'],
      [AMMWrapper, RFQ, PMM],
    ],
    QDX: tokenOf(0),
    BTC: tokenOf(1),
  };

  await node.request('anvil_impersonateAccount', [trader.address]);
  const pool = await node.request('eth_call', [{ data: Exchange.Pool }, 'latest']);
  for (const address of Object.values(pools)) await node.request('anvil_setCode', [address, pool]);
  for (const address of holders) {
    await node.request('anvil_setBalance', [address, toQuantity(2n * parseEther(String(SHARE)))]);
    // It comes on top of the supply, which the first account holds.
    await setEntry(node, dollar.address, coder.encode(['address'], [address]), SHARE * 10n ** 6n);
  }

  await node.request('evm_setAutomine', [true]);
  for (const name of deployed) {
    const code = name in Exchange ? Exchange[name as keyof typeof Exchange] : Exchange.ExchangeToken;
    await sendAsTrader(node, undefined, code + coder.encode(...args[name]).slice(2));
  }
  const deposit = tokenCalls.encodeFunctionData('deposit');
  await sendAsTrader(node, WrappedEther, deposit, parseEther(String(SHARE)));
  for (const token of [WrappedEther, dollar.address, ...exchangeTokens.map(({ address }) => address)])
    for (const spender of [AllowanceTarget, ZeroExExchange])
      await sendAsTrader(node, token, tokenCalls.encodeFunctionData('approve', [spender, MaxUint256]));
  await node.request('evm_setAutomine', [false]);
}
