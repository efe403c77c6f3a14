/*
 * Makes the orders behind quotes, takes them when they are placed and follows them on the chain.
 * An order is first signed by the trader or backed by a pool's rate; once placed, it is stored
 * under its executeTxHash, and its transaction is sent here or left to the user's wallet. Reading
 * its settlement then looks up receipts, cancels an expired trade and delivers bitcoin. The stored
 * object is shared and changed in place, and finishedTimestamp marks it as closed, so that a later
 * read returns it untouched.
 */
import {
  concat,
  dataSlice,
  encodeBase64,
  Interface,
  id,
  randomBytes,
  toBigInt,
  toUtf8Bytes,
  ZeroAddress,
  zeroPadValue,
} from 'ethers';
import type { OrderProtocol } from '@/services/exchange/types';
import type { Chains, EthereumChain } from '../ethereum/chains';
import {
  contracts,
  exchangeTokens,
  pools,
  redeem,
  sendAsTrader,
  setPoolRate,
  trader,
} from '../ethereum/exchange';
import { payBitcoin } from './bitcoin';
import { type Context, ServiceError } from './service';

/** What a market maker or a pool offers to one user. */
export interface Offer {
  protocol: OrderProtocol;
  userAddress: string;
  /** The contract's address; the zero address is ether. */
  sold: string;
  /** In base units, like what is bought. */
  soldAmount: bigint;
  bought: string;
  /** Before the fee. */
  boughtAmount: bigint;
  /** In 1/10000 of what is bought. */
  feeFactor: number;
  /** In seconds. */
  expirationTimeSeconds: number;
}

/** An order as the quote channel carries it. */
export interface OfferedOrder {
  protocol: OrderProtocol;
  makerAddress: string;
  takerAddress: string;
  /**
   * The maker's asset is what the user buys, the taker's what the user sells; ether stays the zero
   * address except in PMMV5, which names the wrapped token.
   */
  makerAssetAddress: string;
  takerAssetAddress: string;
  makerAssetData: string;
  takerAssetData: string;
  makerAssetAmount: string;
  takerAssetAmount: string;
  salt: string;
  expirationTimeSeconds: string;
  feeFactor: number;
  exchangeAddress: string;
  /**
   * Just 0x where a pool is the maker, since nobody signs for it.
   */
  makerWalletSignature: string;
  payload?: string;
  feeRecipientAddress: string;
  senderAddress: string;
  makerFee: string;
  takerFee: string;
}

/** The body of a placed order. */
export interface PlacedOrder {
  userAddress: string;
  receiverAddress: string;
  order: Omit<OfferedOrder, 'expirationTimeSeconds'> & {
    expirationTimeSeconds: number;
    signedTxSalt: string;
    executeTxHash: string;
    signedTxData: string;
    takerWalletSignature: string;
  };
  txHash?: string;
  /**
   * Signed beforehand; it is sent when the order has expired while its transaction is known to the
   * chain but in no block.
   */
  rawCancelTx?: string;
  approvalTx?: { rawTx: string; txHash: string };
  xChainType?: string;
  xChainReceiver?: string;
}

export interface TakenOrder {
  placed: PlacedOrder;
  /** Until "pending" nobody has sent the order's transaction. */
  status: 'unbroadcast' | 'pending' | 'success' | 'failed' | 'timeout' | 'canceled';
  /** Of the transaction that settles the order. */
  txHash?: string;
  /** In seconds. */
  timestamp: number;
  /**
   * Set together with a final status; from then on readSettlement no longer looks at the chain for
   * this order.
   */
  finishedTimestamp?: number;
  /** What the receiver got, in base units. */
  received?: bigint;
  /** Of the transaction that takes the place of an expired one. */
  cancelTxHash?: string;
}

export interface World {
  chains: Pick<Chains, 'ethereum'>;
  state: Context['state'];
}

const getTime = () => Math.floor(Date.now() / 1000);

/** Fields of the exchange's configuration. */
export const exchangeContracts = () => ({
  addressBookV5: {
    AMMWrapper: contracts.AMMWrapper,
    AllowanceTarget: contracts.AllowanceTarget,
    PMM: contracts.PMM,
    RFQ: contracts.RFQ,
    Quandrel: contracts.Quandrel,
    UserProxy: contracts.Quandrel,
    version: '5.2.0',
  },
  exchangeContractAddress: contracts.ZeroExExchange,
  // The contract moves the tokens itself.
  erc20ProxyContractAddress: contracts.ZeroExExchange,
  wethContractAddress: contracts.WrappedEther,
});

/**
 * Ether has no token contract, so where a token is required the wrapped one serves.
 */
const wrap = (token: string) => (token === ZeroAddress ? contracts.WrappedEther : token);
const toAssetData = (token: string) => concat(['0xf47261b0', zeroPadValue(token, 32)]);

const fields = (list: string) =>
  list.split(', ').map((field) => {
    const [type = '', name = ''] = field.split(' ');
    return { type, name };
  });

/**
 * The names, types and order of these fields enter the EIP-712 hash, so a change here yields
 * signatures that no longer match a contract with the old list.
 */
const OFFER = {
  Offer: fields(
    'address makerAddr, address takerAssetAddr, address makerAssetAddr, uint256 takerAssetAmount, uint256 makerAssetAmount, address takerAddr, uint256 salt, uint256 deadline, uint256 feeFactor',
  ),
};
const ZERO_EX_ORDER =
  'address makerAddress, address takerAddress, address feeRecipientAddress, address senderAddress, uint256 makerAssetAmount, uint256 takerAssetAmount, uint256 makerFee, uint256 takerFee, uint256 expirationTimeSeconds, uint256 salt, bytes makerAssetData, bytes takerAssetData';

const signOffer = async (order: OfferedOrder, chainId: number) => {
  const domain = { name: 'Quandrel', version: 'v5', chainId, verifyingContract: contracts.RFQ };
  const signature = await trader.signTypedData(domain, OFFER, {
    makerAddr: order.makerAddress,
    takerAssetAddr: order.takerAssetAddress,
    makerAssetAddr: order.makerAssetAddress,
    takerAssetAmount: order.takerAssetAmount,
    makerAssetAmount: order.makerAssetAmount,
    takerAddr: order.takerAddress,
    salt: order.salt,
    deadline: order.expirationTimeSeconds,
    feeFactor: order.feeFactor,
  });
  // 98 bytes: the signature of 65, 32 zero bytes and the closing 0x02.
  return concat([signature, new Uint8Array(32), '0x02']);
};

async function signZeroExOrder(order: OfferedOrder): Promise<string> {
  // This domain has no chain id, unlike that of signOffer; ethers hashes just the domain fields
  // that are given.
  const domain = { name: '0x Protocol', version: '2', verifyingContract: contracts.ZeroExExchange };
  // The whole order can be passed, as ethers reads only the fields that the type lists.
  const signature = await trader.signTypedData(domain, { Order: fields(ZERO_EX_ORDER) }, order);
  // ethers ends a signature with v; here v comes first, then r and s, and 0x02 closes the 66
  // bytes.
  return concat([dataSlice(signature, 64), dataSlice(signature, 0, 64), '0x02']);
}

/** The route through the pool, as the app passes it on. */
function encodeRoute({ sold, bought }: Offer): string {
  const path = [sold, bought].map(wrap);
  return encodeBase64(toUtf8Bytes(JSON.stringify({ path, makerSpecificData: '0x000bb8' })));
}

/** An order that the contracts settle: a market maker's is signed, and the pools will trade at its rate. */
export async function makeOrder({ chains }: World, offer: Offer): Promise<OfferedOrder> {
  const { protocol, userAddress, soldAmount, boughtAmount, feeFactor } = offer;
  const isZeroEx = protocol === 'PMMV5';
  const [sold, bought] = isZeroEx ? [wrap(offer.sold), wrap(offer.bought)] : [offer.sold, offer.bought];
  // The last four decimal digits carry the fee: with a fee of 50 the salt ends in 0050. The fee
  // must stay below 10000, or it would run into the random part.
  const salt = toBigInt(randomBytes(16)) * 10_000n + BigInt(feeFactor);
  const order: OfferedOrder = {
    protocol,
    makerAddress: trader.address,
    takerAddress: isZeroEx ? contracts.PMM : userAddress,
    makerAssetAddress: bought,
    takerAssetAddress: sold,
    makerAssetData: toAssetData(bought),
    takerAssetData: toAssetData(sold),
    makerAssetAmount: String(boughtAmount),
    takerAssetAmount: String(soldAmount),
    salt: String(salt),
    expirationTimeSeconds: String(offer.expirationTimeSeconds),
    feeFactor,
    exchangeAddress: contracts.ZeroExExchange,
    makerWalletSignature: '0x',
    feeRecipientAddress: userAddress,
    senderAddress: contracts.PMM,
    makerFee: '0',
    takerFee: '0',
  };
  if (isZeroEx) return { ...order, makerWalletSignature: await signZeroExOrder(order) };
  if (protocol === 'RFQV1')
    return { ...order, makerWalletSignature: await signOffer(order, chains.ethereum.chainId) };

  const makerAddress = protocol === 'AMMV1' ? pools.uniswapV2 : pools.uniswapV3;
  // A pool needs no signature. It is set to give boughtAmount for soldAmount before the order goes
  // out, since the trade is settled against the pool itself.
  await setPoolRate(chains.ethereum, makerAddress, { sold, bought, taken: soldAmount, given: boughtAmount });
  return { ...order, makerAddress, payload: protocol === 'AMMV2' ? encodeRoute(offer) : undefined };
}

/**
 * Two functions are called trade and two fill, so their names alone are ambiguous and they have to
 * be picked by full signature.
 */
const calls = new Interface([
  'function toAMM(bytes)',
  'function toRFQ(bytes)',
  'function toPMM(bytes)',
  'function trade(address, address, address, uint256, uint256, uint256, address, address, uint256, uint256, bytes)',
  'function trade((address, address, address, uint256, uint256, address, address, uint256, uint256), uint256, bytes, bytes, address[])',
  'function fill((address, address, address, address, uint256, uint256, address, uint256, uint256, uint256), bytes, bytes)',
  'function fill(uint256, bytes, bytes)',
]);
/**
 * Relies on the order above: the first three entries are the outer calls, and the next four match
 * these names one by one.
 */
const [TRADE_V1 = '', TRADE_V2 = '', FILL_RFQ = '', FILL_PMM = ''] = calls.fragments
  .slice(3)
  .map((fragment) => fragment.format());

/**
 * Encodes two calls, one in the other: the inner trade or fill becomes the bytes argument of
 * toAMM, toRFQ or toPMM. Its arguments are matched by position, so they must keep the order of the
 * signatures above.
 */
function encodeSettling({ userAddress, receiverAddress, order }: PlacedOrder): string {
  const { makerAddress, takerAssetAddress, makerAssetAddress, takerAssetAmount, makerAssetAmount } = order;
  const { feeFactor, salt, expirationTimeSeconds: deadline, takerWalletSignature: signature } = order;
  const assets = [makerAddress, takerAssetAddress, makerAssetAddress, takerAssetAmount, makerAssetAmount];
  const people = [userAddress, receiverAddress];
  const call = (method: string, name: string, args: unknown[]) =>
    calls.encodeFunctionData(method, [calls.encodeFunctionData(name, args)]);
  switch (order.protocol) {
    case 'AMMV1':
      return call('toAMM', TRADE_V1, [...assets, feeFactor, ...people, salt, deadline, signature]);
    case 'AMMV2': {
      const trade = [...assets, ...people, salt, deadline];
      const path = [takerAssetAddress, makerAssetAddress].map(wrap);
      return call('toAMM', TRADE_V2, [trade, feeFactor, signature, '0x', path]);
    }
    case 'RFQV1': {
      const terms = [receiverAddress, salt, deadline, feeFactor];
      // Ten values in the order of the tuple: the user, the five of assets, then receiver, salt,
      // deadline and fee.
      const offer = [userAddress, ...assets, ...terms];
      return call('toRFQ', FILL_RFQ, [offer, order.makerWalletSignature, signature]);
    }
    case 'PMMV5':
      return call('toPMM', FILL_PMM, [order.signedTxSalt, order.signedTxData, signature]);
    default:
      throw new ServiceError(`unknown protocol ${order.protocol}`);
  }
}

interface Receipt {
  status: string;
  logs: { topics: string[]; data: string }[];
}

/**
 * Null until the transaction is in a block.
 */
const readReceipt = (chain: EthereumChain, txHash: string) =>
  chain.request<Receipt | null>('eth_getTransactionReceipt', [txHash]);

const POLL_MS = 200;

/**
 * Ends as soon as there is a receipt, also when the transaction has failed in its block.
 */
async function waitForBlock(chain: EthereumChain, txHash: string): Promise<void> {
  while (!(await readReceipt(chain, txHash))) await new Promise((resolve) => setTimeout(resolve, POLL_MS));
}

/** The contract's reason to refuse the order. */
async function findRefusal(chain: EthereumChain, data: string): Promise<string | undefined> {
  // Runs the call on the latest state from the trader's address without sending it, so that a
  // refusal is known before a transaction is spent on it.
  const call = { from: trader.address, to: contracts.Quandrel, data };
  return chain.request('eth_call', [call, 'latest']).then(
    () => undefined,
    (error: Error) => error.message,
  );
}

async function relay(chain: EthereumChain, taken: TakenOrder): Promise<void> {
  const { approvalTx } = taken.placed;
  const data = encodeSettling(taken.placed);
  // Before the approval is in a block, the trial below would run without its allowance and report
  // a refusal.
  if (approvalTx) await waitForBlock(chain, approvalTx.txHash);
  const refusal = await findRefusal(chain, data);
  if (refusal) throw new ServiceError(refusal);
  taken.txHash = await sendAsTrader(chain, contracts.Quandrel, data);
  taken.status = 'pending';
}

/** Both the app and the relayer send it: whoever is later is told that it is known. */
const sendApproval = ({ request }: EthereumChain, { rawTx }: { rawTx: string }) =>
  request('eth_sendRawTransaction', [rawTx]).catch((error: Error) => {
    if (!/already (imported|known)/.test(error.message)) throw new ServiceError(error.message);
  });

function checkPlaced({ order, xChainType, xChainReceiver, receiverAddress }: PlacedOrder): void {
  if (order.expirationTimeSeconds < getTime()) throw new ServiceError('order_expired');
  // Ether and tokens outside this list give undefined, and so must come without an xChainType.
  const bought = exchangeTokens.find(({ address }) => isSame(address, order.makerAssetAddress));
  if (bought?.xChainType !== xChainType) throw new ServiceError('invalid_xChainType');
  if (xChainType && !xChainReceiver) throw new ServiceError('invalid_xChainReceiver');
  if (!receiverAddress) throw new ServiceError('invalid_address');
}

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

/**
 * Takes a placed order: the relayer sends it, unless the user's wallet does. Rejects with a `ServiceError` when the
 * contracts would refuse it. An order that is placed again is not sent again.
 */
export async function settleOrder(
  { chains: { ethereum }, state }: World,
  placed: PlacedOrder,
  isRelayed: boolean,
): Promise<TakenOrder> {
  const { executeTxHash } = placed.order;
  const known = state.orders.get(executeTxHash);
  if (known) return known;
  checkPlaced(placed);
  const taken: TakenOrder = { placed, status: 'unbroadcast', timestamp: getTime() };
  // Stored before the first await, so that the same order placed meanwhile finds this entry and
  // isn't sent twice.
  state.orders.set(executeTxHash, taken);
  if (!isRelayed) {
    taken.txHash = placed.txHash;
    return taken;
  }
  try {
    // Without an approval the trade is tried here and its refusal reaches the caller. With one,
    // just the approval is sent now, and a refusal of the trade later shows as the status
    // "failed".
    if (placed.approvalTx) await sendApproval(ethereum, placed.approvalTx);
    else await relay(ethereum, taken);
  } catch (error) {
    // Forgotten again, so that the user can place the same order once more.
    state.orders.delete(executeTxHash);
    throw error;
  }
  // The trade follows in a later block than its approval.
  if (placed.approvalTx)
    relay(ethereum, taken).catch((error: Error) => {
      console.error(`local network: order ${executeTxHash}: ${error.message}`);
      finish(taken, 'failed');
    });
  return taken;
}

function finish(taken: TakenOrder, status: TakenOrder['status']): void {
  Object.assign(taken, { status, finishedTimestamp: getTime() });
}

/**
 * The first topic of a log is the hash of its event's signature.
 */
const SETTLED = id('Settled(bytes32,address,uint256)');

/** Hands out on its own chain what was bought, and takes back the tokens that stood for it. */
async function deliver({ chains, state }: World, { placed, received = 0n }: TakenOrder): Promise<void> {
  const { xChainType, xChainReceiver = '', receiverAddress, order } = placed;
  if (xChainType !== 'BITCOIN') return;
  payBitcoin(state, xChainType, xChainReceiver, Number(received));
  await redeem(chains.ethereum, order.makerAssetAddress, receiverAddress, received);
}

/** An expired trade would only burn its gas: the user has signed what replaces it. */
async function cancel({ request }: EthereumChain, taken: TakenOrder): Promise<void> {
  const { rawCancelTx } = taken.placed;
  // One cancellation is enough; its stored hash keeps later reads from sending it again.
  if (rawCancelTx && !taken.cancelTxHash)
    taken.cancelTxHash = await request<string>('eth_sendRawTransaction', [rawCancelTx]);
}

/** How a placed order stands on the chain now. */
export async function readSettlement(world: World, executeTxHash: string): Promise<TakenOrder | undefined> {
  const taken = world.state.orders.get(executeTxHash);
  if (!taken || taken.finishedTimestamp) return taken;
  const { ethereum } = world.chains;
  const { txHash = '', cancelTxHash = '', placed } = taken;
  const receipt = txHash && (await readReceipt(ethereum, txHash));
  const isCanceled = cancelTxHash && (await readReceipt(ethereum, cancelTxHash));
  const isSent = txHash && (await ethereum.request('eth_getTransactionByHash', [txHash]));
  const isExpired = placed.order.expirationTimeSeconds < getTime();
  // Another read may have finished the order during the awaits above; going on would deliver the
  // bitcoin twice.
  if (taken.finishedTimestamp) return taken;

  if (receipt) {
    // Finished before deliver is awaited, so that a read in between returns early.
    finish(taken, receipt.status === '0x1' ? 'success' : 'failed');
    const settled = receipt.logs.find(({ topics }) => topics[0] === SETTLED);
    if (settled) taken.received = BigInt(settled.data);
    await deliver(world, taken);
  } else if (isCanceled) {
    finish(taken, 'canceled');
  } else if (isSent) {
    // This is also where an order sent by the user's wallet leaves "unbroadcast".
    taken.status = 'pending';
    if (isExpired) await cancel(ethereum, taken);
  } else if (isExpired && !cancelTxHash) {
    // Once a cancellation is out, its receipt decides, not the clock.
    finish(taken, 'timeout');
  }
  return taken;
}
