/*
 * Puts swap orders through the app's own signing and placing code and settles them on a local
 * network with an Ethereum node. A trade is turned into a signed order by sign, and settle places
 * it and mines blocks until the relayer reports an end. One network serves the whole run, so
 * balances and allowances carry over from test to test, while the store is set up before each one.
 * The tests therefore depend on their order: the first trades open the allowances that later sales
 * of tokens use.
 */
import { Wallet } from 'ethers';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { isApprovalRefused, updateApproveGasAsync } from '@/features/Exchange/allowance/approval';
import { placeOrderOrApproveSwapAsync } from '@/features/Exchange/orders/signing/placeOrder';
import { sealOffer } from '@/features/Exchange/orders/signing/sealOffer';
import { signHandlerAsync } from '@/features/Exchange/orders/signing/signHandler';
import type { SignedOrder } from '@/features/Exchange/orders/signing/types';
import { calcMinimalReceivedAmount, calcReceivedAmount } from '@/features/Exchange/rules/orderMath';
import type { SendOrderMode } from '@/features/Exchange/rules/sendOrderModes';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import type { OrderProtocol, TradableToken } from '@/services/exchange/types';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { quandrelReducer } from '@/store/slices/quandrel';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { token } from './ethereum/chains';
import { exchangeTokens, giveTokens } from './ethereum/exchange';
import { type LocalNetwork, startLocalNetwork } from './network';
import {
  exchangeContracts,
  makeOrder,
  type PlacedOrder,
  readSettlement,
  settleOrder,
  type World,
} from './services/exchangeRelayer';
import { makeState } from './services/state';

/**
 * The mock factories below run before ordinary constants exist, so what they share has to be
 * hoisted with them. The address is filled in by beforeAll and the handler by beforeEach.
 */
const exchange = vi.hoisted(() => ({ url: '', post: async (_body: object, _headers: object) => ({}) }));

vi.mock('@/native', async () => {
  const { testKeyStore } = await import('@/native/keyStore/testKeyStore');
  const parts = testKeyStore();
  return { nativeModule: (name: 'KpxAPI' | 'WalletAPI') => parts[name] };
});
vi.mock('@/services/exchange/quandrelApi', () => {
  // Looks up the handler on each call. Handing over exchange.post itself would keep the empty
  // answer it has here, and no order would reach the relayer.
  const post = (body: object, headers: object) => exchange.post(body, headers);
  return { quandrelApi: { placeOrder: post, approveAndSwap: post } };
});
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
vi.mock('@/services/http/hosts', () => ({
  // Built on each call, because the address is unknown until the network has started.
  getBlockchainHost: (service: string) => `${exchange.url}/hosts/${service}`,
  getWalletJsonrpcV3Host: () => `${exchange.url}/hosts/wallet/jsonrpc`,
}));
vi.mock('@/store/localData/globalSelectors', () => ({
  selectIsOffline: () => false,
  selectDiffTime: () => 0,
  // There the exchange names its contracts.
  selectEnv: () => 'DEVELOPMENT',
  selectFeeGearsByChain: () => undefined,
}));
// Empty modules keep hardware and interface code from loading. Vitest throws when a missing export
// is read, so a tested path that starts to use one of these fails visibly.
vi.mock('@/wallet/hardware/torvi', () => ({}));
vi.mock('@/wallet/transfer/accountHistoryToast', () => ({}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: {} }));
vi.mock('@/ui/toast/successToast', () => ({}));
vi.mock('@/ui/dialog/showAlert', () => ({}));
vi.mock('@/ui/dialog/showBottomConfirm', () => ({}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: {} }));
vi.mock('@/services/analytics/analytics', () => ({ track: () => undefined }));
vi.mock('@/i18n/translate', () => ({ t: (key: string) => key, hasTranslation: () => true }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { loading: () => ({ hide: async () => {} }), hide: vi.fn() } }));

let network: LocalNetwork;
let world: World;
let wallet: WalletRecord;
let chain: NetworkRecord;

/**
 * Carries the address and the decimals under both pairs of field names, since the chain helpers
 * and the app's token type name them differently.
 */
const toToken = (fields: { address: string; symbol: string; decimals: number; xChainType?: string }) =>
  ({ ...fields, contractAddress: fields.address, decimal: fields.decimals }) as unknown as TradableToken;

const ETH = toToken({ address: ADDRESS_ETH, symbol: 'ETH', decimals: 18 });
const TSD = toToken(token);
const [QDX, BTC] = exchangeTokens.map(toToken) as [TradableToken, TradableToken];

beforeAll(async () => {
  network = await startLocalNetwork({ port: 0 });
  world = { chains: network, state: network.state };
  exchange.url = network.url;
  const url = network.ethereumUrl;
  chain = { ...mainnet, selectedRpc: url, rpcUrlObjs: [{ url }] };
  ethRpcClient.setProvider(url);
  const { id: fileId, address } = await legacyKeyStore.importWalletFromMnemonic({
    ...{ name: 'me', passwordHint: '', source: 'MNEMONIC', overwrite: true },
    ...{ mnemonic: PHRASE, password: PASSWORD, path: "m/44'/60'/0'/0/0" },
    ...{ chainType: 'ETHEREUM', network: 'MAINNET', segWit: '' },
  });
  // One whole QDX at 18 decimals, for the trade that sells it. That trade needs only 1,234,567 of
  // the smallest units.
  await giveTokens(network.ethereum, QDX.contractAddress, address, 10n ** 18n);
  wallet = { chainType: 'ETHEREUM', address, fileId, source: 'MNEMONIC' } as WalletRecord;
});

afterAll(() => network.close());

beforeEach(() => {
  startWalletStore([chain]);
  dispatch(createWallet({ wallet, network: chain }));
  // These balances are only records in the store. The tests read the real ones from the chain
  // through balanceOf.
  for (const { contractAddress, symbol, decimal } of [ETH, TSD, QDX, BTC])
    dispatch(
      createAssetToken({
        ...{ chainType: 'ETHEREUM', chainId: 1, walletAddress: wallet.address },
        ...{ address: contractAddress, symbol, decimal, balance: '9000000000000000000' },
      }),
    );
  const quandrel = { ...quandrelReducer(undefined, { type: 'START' }), ...exchangeContracts() };
  // The original function is taken out before it is replaced; calling storeAccessor.getState
  // inside the new one would recurse without end. The quandrel part is fixed from here on, so
  // actions dispatched to that slice do not show.
  const { getState } = storeAccessor;
  storeAccessor.getState = () => ({ ...getState(), quandrel });
  // A refused order resolves with success false and the message instead of rejecting, so the app
  // meets it as an answer of the exchange. The header is text, hence the comparison with 'true'.
  exchange.post = async (body, headers) => {
    const isRelayed = (headers as Record<string, string>)['X-SEND-BY-RELAYER'] === 'true';
    return settleOrder(world, body as PlacedOrder, isRelayed).then(
      () => ({ success: true }),
      ({ message }) => ({ success: false, message }),
    );
  };
});

/**
 * Ether has no token contract, so its balance is that of the account itself.
 */
const balanceOf = (owner: string, { contractAddress }: TradableToken) =>
  contractAddress === ADDRESS_ETH
    ? network.ethereum.getBalance(owner)
    : network.ethereum.getTokenBalance(owner, contractAddress);

interface Trade {
  protocol: OrderProtocol;
  mode?: SendOrderMode;
  sold: TradableToken;
  bought: TradableToken;
  needApprove?: boolean;
  xChainReceiver?: string;
}

/**
 * Lifetime of each order. The expiry test moves the clocks by twice this, 120 seconds, to be
 * clearly past it.
 */
const ORDER_SECONDS = 60;

/** Odd amounts, which show every rounding. */
const SOLD = 1_234_567n;
/**
 * Both amounts count the smallest unit of whatever token is traded: this one is 9.87654321 BTC at
 * 8 decimals, but less than a billionth of an ether.
 */
const BOUGHT = 987_654_321n;

async function sign({ protocol, mode = 'SendOrderBySelf', sold, bought, ...trade }: Trade) {
  // A new address starts with nothing, so its later balance is exactly what the order delivered
  // and needs no reading beforehand.
  const payeeAddress = Wallet.createRandom().address;
  const makerOrder = await makeOrder(world, {
    ...{ protocol, userAddress: wallet.address, soldAmount: SOLD, boughtAmount: BOUGHT, feeFactor: 37 },
    ...{ sold: sold.contractAddress, bought: bought.contractAddress },
    expirationTimeSeconds: Math.floor(Date.now() / 1000) + ORDER_SECONDS,
  });
  const offer = { makerToken: sold, makerOrder, slippage: 1 };
  const fees = { maxFeePerGas: '40000000000', maxPriorityFeePerGas: '2000000000' };
  const approveFees = { gas: 60_000, gasPrice: '40000000000' };
  // Seals and params are fed from the same offer, fees and mode, so both describe one order. The
  // approval fees enter the seals only if an approval is wanted, while params always hold them and
  // tell the cases apart by needApprove. The nonce counts pending transactions too, so an order
  // can be signed while earlier ones wait for a block.
  const signed = await signHandlerAsync({
    seals: sealOffer({
      ...{ ...offer, fees, wallet, network: chain, receiver: payeeAddress, sendOrderMode: mode },
      ...{ gas: 500_000, approveFees: trade.needApprove ? approveFees : undefined },
    }),
    params: {
      ...{ ...offer, ...fees, approveFees, takerToken: bought, payeeAddress },
      nonce: Number(await network.ethereum.request('eth_getTransactionCount', [wallet.address, 'pending'])),
      refuelAndNeedApprove: { needApprove: trade.needApprove },
      xChainReceiver: trade.xChainReceiver,
    },
    ...{ currentWallet: wallet, currentNetwork: chain, password: PASSWORD, sendOrderMode: mode },
  });
  return { makerOrder, payeeAddress, order: { ...signed, rate: '800', sendOrderMode: mode } };
}

/** Places the order and answers how it ends. */
async function settle(order: Parameters<typeof placeOrderOrApproveSwapAsync>[0]) {
  await placeOrderOrApproveSwapAsync(order);
  // The failing expect is what makes waitFor try again, and each try mines another block. By
  // default it gives up after a second. Any finished status is returned, so callers check for
  // success themselves.
  return vi.waitFor(async () => {
    await network.ethereum.mine();
    const settlement = await readSettlement(world, order.order.executeTxHash);
    expect(settlement?.finishedTimestamp).toBeDefined();
    return settlement;
  });
}

const PROTOCOLS: OrderProtocol[] = ['AMMV1', 'AMMV2', 'RFQV1', 'PMMV5'];
/**
 * Gives 14 trades: the two with approvals, then three for each of the four protocols. Ether is
 * sold only in the default mode, where the user sends the transaction.
 */
const trades = (): Trade[] => [
  // The first two open the allowance that the others use.
  { protocol: 'AMMV1', mode: 'SendOrderByRelayer', sold: TSD, bought: QDX, needApprove: true },
  { protocol: 'RFQV1', sold: QDX, bought: TSD, needApprove: true },
  ...PROTOCOLS.flatMap((protocol): Trade[] => [
    { protocol, sold: ETH, bought: TSD },
    { protocol, sold: TSD, bought: ETH },
    { protocol, sold: TSD, bought: ETH, mode: 'SendOrderByRelayer' },
  ]),
];

test.each(trades())('$protocol settles $sold.symbol for $bought.symbol ($mode)', async (trade) => {
  const { sold, bought } = trade;
  const { address } = wallet;
  const { makerOrder, payeeAddress, order } = await sign(trade);
  const before = await balanceOf(address, sold);
  const settlement = await settle(order);
  expect(settlement?.status).toBe('success');

  const received = await balanceOf(payeeAddress, bought);
  // Exact equality holds the chain to the app's own rounding; the next check holds it to the
  // minimum at a slippage of 1.
  expect(received).toBe(BigInt(calcReceivedAmount(makerOrder)));
  expect(received).toBeGreaterThanOrEqual(BigInt(calcMinimalReceivedAmount(makerOrder, 1)));
  const receipt = await network.ethereum.request<{ gasUsed: string; effectiveGasPrice: string }>(
    'eth_getTransactionReceipt',
    [settlement?.txHash],
  );
  // Gas is paid in ether, so it shows in the measured balance only when ether is what was sold. No
  // trade in ether has an approval, so the gas of one receipt is enough.
  const gas = sold === ETH ? BigInt(receipt.gasUsed) * BigInt(receipt.effectiveGasPrice) : 0n;
  expect(before - (await balanceOf(address, sold))).toBe(SOLD + gas);

  // Most trades have no approval, and its missing hash is dropped before the comparison.
  const sent = [order.approvalTx?.txHash, order.txHash].filter(Boolean);
  expect(selectAllTxs().map(({ txHash }) => txHash)).toEqual(expect.arrayContaining(sent));
  expect(JSON.stringify(selectAllTxs())).not.toContain(PASSWORD);
});

test('a token that changes no open allowance refuses another one', async () => {
  // Both tokens have an open allowance by now, from the first two trades. The updates are awaited
  // because isApprovalRefused answers at once from what they found.
  await updateApproveGasAsync(QDX.contractAddress, true, wallet.address);
  await updateApproveGasAsync(TSD.contractAddress, true, wallet.address);
  const isRefused = [QDX, TSD].map((sold) => isApprovalRefused(sold.contractAddress, wallet.address));
  expect(isRefused).toEqual([true, false]);
});

test('what is delivered on another chain arrives there', async () => {
  const xChainReceiver = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
  const { makerOrder, payeeAddress, order } = await sign({
    ...{ protocol: 'RFQV1', sold: TSD, bought: BTC, xChainReceiver },
  });
  expect(await settle(order)).toMatchObject({ status: 'success' });
  // The array must match in length too, so exactly one coin may have been delivered in the whole
  // run.
  expect(network.state.bitcoin.coins).toMatchObject([{ amount: Number(calcReceivedAmount(makerOrder)) }]);
  // Gives transactions that still wait a block. After it the payee must hold no BTC token on
  // Ethereum, or the amount would exist on both chains.
  await network.ethereum.mine();
  expect(await balanceOf(payeeAddress, BTC)).toBe(0n);
});

/**
 * A 32-byte word as it stands in call data: SOLD is 12d687 in hex, led by 58 zeros. Replacing the
 * full word keeps the data's length and leaves chance matches of the short digits alone.
 */
const toHexWord = (amount: bigint) => amount.toString(16).padStart(64, '0');

/** The user pays more than was signed. */
const raise = ({ order, ...placed }: SignedOrder) => ({
  ...placed,
  order: {
    ...order,
    takerAssetAmount: String(SOLD + 1n),
    signedTxData: order.signedTxData.replaceAll(toHexWord(SOLD), toHexWord(SOLD + 1n)),
  },
});

test.each(PROTOCOLS)('%s refuses a changed amount and a second settling', async (protocol) => {
  const { order, payeeAddress } = await sign({
    protocol,
    sold: TSD,
    bought: ETH,
    mode: 'SendOrderByRelayer',
  });
  // The refusal must leave no trace, since the untouched order is settled right after it.
  await expect(settleOrder(world, raise(order) as unknown as PlacedOrder, true)).rejects.toThrow(
    'wrong signature',
  );
  await settle(order);
  const received = await balanceOf(payeeAddress, ETH);
  // With a fresh state the relayer remembers no earlier order, so the refusal cannot rest on its
  // own records.
  const forgetful = { ...world, state: makeState() };
  await expect(settleOrder(forgetful, order as unknown as PlacedOrder, true)).rejects.toThrow('before');
  expect(await balanceOf(payeeAddress, ETH)).toBe(received);
});

test('an order that expires before its block is refused, or canceled by what the user has signed', async () => {
  const { ethereum } = network;
  // Keeps the orders waiting until their time has run out; blocks then come only from the calls to
  // mine.
  ethereum.holdBlocks(true);
  // One may be under way.
  await ethereum.mine();
  const sent: Awaited<ReturnType<typeof sign>>[] = [];
  for (const protocol of PROTOCOLS) {
    // Signing and placing alternate because the nonce is read from the pending count. Signed all
    // at once, the orders would share one.
    const trade = await sign({ protocol, sold: ETH, bought: TSD });
    await placeOrderOrApproveSwapAsync(trade.order);
    sent.push(trade);
  }
  // Only Date is replaced, so the timers that requests and waiting depend on keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * ORDER_SECONDS * 1000 });
  onTestFinished(() => void vi.useRealTimers());
  // The node has its own clock, which stamps the next block. Without this step the orders would
  // still be in time there.
  await ethereum.request('evm_increaseTime', [2 * ORDER_SECONDS]);
  const read = ({ order }: (typeof sent)[number]) => readSettlement(world, order.order.executeTxHash);
  const last = sent.at(-1) as (typeof sent)[number];
  expect(await read(last)).toMatchObject({ status: 'pending' });
  await ethereum.mine();
  // Released before the last checks, so their failure does not leave the shared network without
  // blocks.
  ethereum.holdBlocks(false);
  const statuses = await Promise.all(sent.map(async (trade) => (await read(trade))?.status));
  // In the order of PROTOCOLS: the first three fail, and PMMV5 ends as canceled.
  expect(statuses).toEqual(['failed', 'failed', 'failed', 'canceled']);
  for (const { payeeAddress } of sent) expect(await balanceOf(payeeAddress, TSD)).toBe(0n);
});
