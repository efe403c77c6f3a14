import { Interface } from 'ethers/abi';
import { getAddress } from 'ethers/address';
import { keccak256 } from 'ethers/crypto';
import { TypedDataEncoder, verifyTypedData } from 'ethers/hash';
import { recoverAddress, Transaction } from 'ethers/transaction';
import { concat, dataSlice, encodeBase64, toUtf8Bytes } from 'ethers/utils';
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { ethereumClient } from '@/chains/ethereum/client';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import type { OrderProtocol, TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { quandrelReducer } from '@/store/slices/quandrel';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { formatHWSignPreviewParams } from '@/wallet/signer/deviceTexts';
import { estimateFillOrderGasAsync, getCancelTxFees } from './orderTransactions';
import { sealOffer } from './sealOffer';
import { type SignHandlerInput, signHandlerAsync } from './signHandler';
import type { QuotedOrder } from './types';

vi.mock('@/native', () => import('@/native/keyStore/testNative'));
vi.mock('@/wallet/hardware/torvi', () => ({}));
vi.mock('@/wallet/senders/SendDispatcher', () => ({}));
vi.mock('@/wallet/transfer/accountHistoryToast', () => ({}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: {} }));
vi.mock('@/ui/toast/successToast', () => ({}));
vi.mock('@/ui/dialog/showAlert', () => ({}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: {} }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { loading: vi.fn(), hide: vi.fn() } }));

const at = (digits: string) => `0x${digits.repeat(20)}`;
const WETH = '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';
const [WRAPPER, RFQ, PMM, EXCHANGE, ALLOWANCE, ZERO_EX] = ['a1', 'a2', 'a3', 'a4', 'a5', 'a6'].map(at) as [
  string,
  string,
  string,
  string,
  string,
  string,
];
const [MAKER, PAYEE] = [at('b1'), at('b2')];
const UNISWAP_V3 = '0xE592427A0AEce92De3Edee1F18E0157C05861564';
const ETH = { symbol: 'ETH', contractAddress: ADDRESS_ETH, decimal: 18 } as TradableToken;
const TOKEN = { symbol: 'USDC', contractAddress: USDC, decimal: 6 } as TradableToken;
/** More digits than a float holds. */
const SOLD = '1234567890123456789';

let wallet: WalletRecord;

beforeAll(async () => {
  const { id: fileId, address } = await legacyKeyStore.importWalletFromMnemonic({
    ...{ name: 'me', passwordHint: '', source: 'MNEMONIC', overwrite: true },
    ...{ mnemonic: PHRASE, password: PASSWORD, path: "m/44'/60'/0'/0/0" },
    ...{ chainType: 'ETHEREUM', network: 'MAINNET', segWit: '' },
  });
  wallet = { chainType: 'ETHEREUM', address, fileId, source: 'MNEMONIC' } as WalletRecord;
});

beforeEach(() => {
  startWalletStore();
  dispatch(createWallet({ wallet, network: mainnet }));
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: wallet.address } as const;
  const balance = '9000000000000000000';
  dispatch(createAssetToken({ ...place, address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, balance }));
  dispatch(createAssetToken({ ...place, address: USDC, symbol: 'USDC', decimal: 6, balance }));
  const quandrel = {
    ...quandrelReducer(undefined, { type: 'START' }),
    addressBookV5: { AMMWrapper: WRAPPER, RFQ, PMM, Quandrel: EXCHANGE, AllowanceTarget: ALLOWANCE },
    exchangeContractAddress: ZERO_EX,
    wethContractAddress: WETH,
  };
  const { getState } = storeAccessor;
  storeAccessor.getState = () => ({ ...getState(), quandrel });
  vi.spyOn(ethereumClient, 'getEstimateGas').mockResolvedValue(100_000);
});

const assetData = (address: string) => `0xf47261b0${'0'.repeat(24)}${address.slice(2).toLowerCase()}`;

function quote(protocol: OrderProtocol, sold: string, bought: string, fields: Partial<QuotedOrder> = {}) {
  return {
    ...{ protocol, makerAddress: MAKER, takerAddress: wallet.address },
    ...{ takerAssetAddress: sold, makerAssetAddress: bought },
    ...{ takerAssetData: assetData(sold), makerAssetData: assetData(bought) },
    ...{ takerAssetAmount: SOLD, makerAssetAmount: '400', feeFactor: 250 },
    ...{ salt: '98765432109876543210', expirationTimeSeconds: '1893456000' },
    ...{ makerWalletSignature: '0x1234', makerFee: '0', takerFee: '0' },
    ...{ feeRecipientAddress: ADDRESS_ETH, senderAddress: PMM },
    ...fields,
  } satisfies QuotedOrder;
}

type Params = Partial<SignHandlerInput['params']>;

const complete = (params: Params) => ({
  ...{ makerToken: ETH, takerToken: TOKEN, makerOrder: quote('AMMV2', ADDRESS_ETH, USDC) },
  ...{ nonce: '7', maxFeePerGas: '100', maxPriorityFeePerGas: '3', slippage: 1 },
  ...params,
});

/** What the sheet has shown of the order. */
function show(given: Params, sendOrderMode: SignHandlerInput['sendOrderMode'] = 'SendOrderBySelf') {
  const params = complete(given);
  const { makerOrder, makerToken, slippage, maxFeePerGas, maxPriorityFeePerGas } = params;
  return sealOffer({
    ...{ makerOrder, makerToken, slippage, wallet, network: mainnet, sendOrderMode, gas: 100_000 },
    fees: { maxFeePerGas, maxPriorityFeePerGas },
    receiver: params.payeeAddress ?? wallet.address,
    approveFees: params.refuelAndNeedApprove?.needApprove ? params.approveFees : undefined,
  });
}

const sign = (params: Params, fields: Partial<SignHandlerInput> = {}) =>
  signHandlerAsync({
    params: complete(params),
    seals: show(params, fields.sendOrderMode),
    ...{ currentWallet: wallet, currentNetwork: mainnet, password: PASSWORD },
    sendOrderMode: 'SendOrderBySelf',
    ...fields,
  });

const toTexts = (value: unknown): unknown =>
  Array.isArray(value) ? value.map(toTexts) : String(value).toLowerCase();

const decode = (signature: string, data = '') =>
  toTexts([...new Interface([`function ${signature}`]).decodeFunctionData(dataSlice(data, 0, 4), data)]);

const typed = (list: string) =>
  list.split(',').map((field) => {
    const [type = '', name = ''] = field.split(' ');
    return { type, name };
  });
const ASSETS =
  'address makerAddr,address takerAssetAddr,address makerAssetAddr,uint256 takerAssetAmount,uint256 makerAssetAmount';
const domainOf = (verifyingContract: string) => ({
  name: 'Quandrel',
  version: 'v5',
  chainId: 1,
  verifyingContract,
});
const AMM_TYPES = {
  tradeWithPermit: typed(`${ASSETS},address userAddr,address receiverAddr,uint256 salt,uint256 deadline`),
};
const RFQ_TYPES = {
  fillWithPermit: typed(
    `${ASSETS},address takerAddr,address receiverAddr,uint256 salt,uint256 deadline,uint256 feeFactor`,
  ),
};

test('a pool order for ether: signature, trade and the transaction that replaces it', async () => {
  const path = [WETH, USDC.toLowerCase()];
  const payload = encodeBase64(toUtf8Bytes(JSON.stringify({ path, makerSpecificData: '0xbeef' })));
  const makerOrder = quote('AMMV2', ADDRESS_ETH, USDC, { payload, makerAddress: UNISWAP_V3 });
  const signed = await sign({ makerOrder, payeeAddress: PAYEE });

  const value = {
    ...{ makerAddr: UNISWAP_V3, takerAssetAddr: ADDRESS_ETH, makerAssetAddr: USDC },
    ...{ takerAssetAmount: SOLD, makerAssetAmount: '386', userAddr: wallet.address, receiverAddr: PAYEE },
    ...{ salt: makerOrder.salt, deadline: '1893456000' },
  };
  const { takerWalletSignature: signature, executeTxHash } = signed.order;
  expect(verifyTypedData(domainOf(WRAPPER), AMM_TYPES, value, dataSlice(signature, 0, 65))).toBe(
    wallet.address,
  );
  expect(dataSlice(signature, 65)).toBe(`0x${'00'.repeat(32)}02`);
  expect(executeTxHash).toBe(TypedDataEncoder.hashStruct('tradeWithPermit', AMM_TYPES, value));
  expect(signed).toMatchObject({ receiverAddress: PAYEE, nonce: 7, order: { makerAssetAmount: '386' } });

  const fill = Transaction.from(signed.rawTx);
  expect(fill).toMatchObject({
    from: wallet.address,
    nonce: 7,
    value: BigInt(SOLD),
    gasLimit: 130_000n,
    hash: signed.txHash,
  });
  expect(fill.to?.toLowerCase()).toBe(EXCHANGE);
  const [trade] = decode('toAMM(bytes)', fill.data) as [string];
  const tuple = [
    value.makerAddr,
    ADDRESS_ETH,
    USDC,
    SOLD,
    '386',
    wallet.address,
    PAYEE,
    value.salt,
    value.deadline,
  ];
  expect(
    decode(
      'trade((address,address,address,uint256,uint256,address,address,uint256,uint256),uint256,bytes,bytes,address[])',
      trade,
    ),
  ).toEqual([tuple.map((field) => String(field).toLowerCase()), '250', signature, '0xbeef', path]);

  const cancel = Transaction.from(signed.rawCancelTx);
  expect(cancel).toMatchObject({ to: wallet.address, nonce: 7, value: 0n, data: '0x', gasLimit: 21_000n });
  expect(cancel).toMatchObject({ maxFeePerGas: 111n, maxPriorityFeePerGas: 4n });
  expect(JSON.stringify(signed)).not.toContain(PASSWORD);
});

test('a firm quote for a token that must be approved first', async () => {
  const makerOrder = quote('RFQV1', USDC, WETH);
  const approval = {
    refuelAndNeedApprove: { needApprove: true },
    approveFees: { gas: 60_000, gasPrice: '50' },
  };
  const signed = await sign({ makerOrder, makerToken: TOKEN, takerToken: ETH, ...approval });
  const value = {
    ...{ makerAddr: MAKER, takerAssetAddr: USDC, makerAssetAddr: WETH },
    ...{ takerAssetAmount: SOLD, makerAssetAmount: '400', takerAddr: wallet.address },
    ...{ receiverAddr: wallet.address, salt: makerOrder.salt, deadline: '1893456000', feeFactor: '250' },
  };
  const signature = signed.order.takerWalletSignature;
  expect(verifyTypedData(domainOf(RFQ), RFQ_TYPES, value, dataSlice(signature, 0, 65))).toBe(wallet.address);

  const fill = Transaction.from(signed.rawTx);
  expect([signed.nonce, fill.nonce, fill.value]).toEqual([7, 8, 0n]);
  const [inner] = decode('toRFQ(bytes)', fill.data) as [string];
  const order = [
    wallet.address,
    MAKER,
    USDC,
    WETH,
    SOLD,
    '400',
    wallet.address,
    value.salt,
    value.deadline,
    '250',
  ];
  expect(
    decode(
      'fill((address,address,address,address,uint256,uint256,address,uint256,uint256,uint256),bytes,bytes)',
      inner,
    ),
  ).toEqual([order.map((field) => String(field).toLowerCase()), '0x1234', signature]);

  const approve = Transaction.from(signed.approvalTx?.rawTx);
  expect(approve).toMatchObject({ to: USDC, nonce: 7, gasPrice: 50n, type: 0 });
  expect(decode('approve(address,uint256)', approve.data)).toEqual([ALLOWANCE, String(2n ** 256n - 1n)]);
});

test("a market maker's order is signed together with its receiver", async () => {
  const makerOrder = quote('PMMV5', WETH, USDC);
  const signed = await sign({ makerOrder, payeeAddress: PAYEE });
  const { executeTxHash, signedTxData, signedTxSalt, takerWalletSignature: signature } = signed.order;
  expect(dataSlice(signedTxData, 0, 4)).toBe('0x64a3bc15');
  const types = { ZeroExTransaction: typed('uint256 salt,address signerAddress,bytes data') };
  const domain = { name: '0x Protocol', version: '2', verifyingContract: ZERO_EX };
  const value = { salt: signedTxSalt, signerAddress: PMM, data: signedTxData };
  expect(executeTxHash).toBe(TypedDataEncoder.hash(domain, types, value));
  const raw = concat([dataSlice(signature, 1, 65), dataSlice(signature, 0, 1)]);
  expect(recoverAddress(keccak256(concat([executeTxHash, PAYEE])), raw)).toBe(wallet.address);
  expect(dataSlice(signature, 65)).toBe(`${PAYEE}04`);
  const [inner] = decode('toPMM(bytes)', Transaction.from(signed.rawTx).data) as [string];
  expect(decode('fill(uint256,bytes,bytes)', inner)).toEqual([signedTxSalt, signedTxData, signature]);
});

test('a pool of the first kind is told the tokens of the asset data', async () => {
  const makerOrder = quote('AMMV1', USDC, ADDRESS_ETH);
  const signed = await sign({ makerOrder, makerToken: TOKEN, takerToken: ETH });
  const [trade] = decode('toAMM(bytes)', Transaction.from(signed.rawTx).data) as [string];
  const { address } = wallet;
  const fields = [MAKER, USDC, ADDRESS_ETH, SOLD, '386', '250', address, address, makerOrder.salt];
  expect(
    decode(
      'trade(address,address,address,uint256,uint256,uint256,address,address,uint256,uint256,bytes)',
      trade,
    ),
  ).toEqual(toTexts([...fields, '1893456000', signed.order.takerWalletSignature]));
});

test('the hardware wallet tells what is given for what, and who gets it', async () => {
  const { order } = show({ payeeAddress: PAYEE });
  expect(order && (await formatHWSignPreviewParams(order))).toMatchObject({
    payment: '1.234567890123456789 ETH for 0.000386 USDC',
    receiver: getAddress(PAYEE),
    sender: wallet.address,
  });
});

test('an order that the exchange sends carries no transaction but the approval', async () => {
  const signed = await sign(
    {
      ...{ makerOrder: quote('AMMV1', USDC, ADDRESS_ETH), makerToken: TOKEN },
      takerToken: { ...ETH, xChainType: 'BITCOIN' },
      ...{ xChainReceiver: ' 1Me ', refuelAndNeedApprove: { needApprove: true } },
      approveFees: { gas: 60_000, gasPrice: '50' },
    },
    { sendOrderMode: 'SendOrderByRelayer' },
  );
  expect(signed).toMatchObject({ xChainType: 'BITCOIN', xChainReceiver: '1Me' });
  for (const field of ['nonce', 'rawTx', 'txHash', 'rawCancelTx']) expect(signed).not.toHaveProperty(field);
  expect(Transaction.from(signed.approvalTx?.rawTx).nonce).toBe(7);
});

test.each<[string, () => Partial<SignHandlerInput['params']>, string]>([
  ['buys another token', () => ({ makerOrder: quote('AMMV2', ADDRESS_ETH, MAKER) }), 'token_not_match'],
  ['sells another token', () => ({ makerOrder: quote('RFQV1', MAKER, USDC) }), 'token_not_match'],
  [
    'has an unknown protocol',
    () => ({ makerOrder: quote('X' as never, ADDRESS_ETH, USDC) }),
    'unknown protocol X',
  ],
  ['has no nonce', () => ({ nonce: undefined }), 'invalid_nonce'],
  ['has no fee', () => ({ maxFeePerGas: undefined }), 'invalid_feeData'],
])('nothing is signed for an order that %s', async (_name, params, message) => {
  const { nativeModule } = await import('@/native');
  const signer = vi.spyOn(nativeModule('WalletAPI'), 'sign');
  await expect(sign(params())).rejects.toThrow(message);
  expect(signer).not.toHaveBeenCalled();
});

describe('what the sheet has shown holds', () => {
  const changeContracts = (addresses: object) => {
    const state = storeAccessor.getState();
    const addressBookV5 = { ...state.quandrel.addressBookV5, ...addresses };
    storeAccessor.getState = () => ({ ...state, quandrel: { ...state.quandrel, addressBookV5 } });
  };

  test('where the exchange names other contracts after the press', async () => {
    const seals = show({});
    changeContracts({ Quandrel: MAKER, AMMWrapper: MAKER, AllowanceTarget: MAKER });
    const signed = await sign({}, { seals });
    expect(Transaction.from(signed.rawTx).to?.toLowerCase()).toBe(EXCHANGE);
  });

  test.each<[string, () => Params, string]>([
    ['to somebody else', () => ({ payeeAddress: PAYEE }), 'invalid_tx'],
    ['for less', () => ({ slippage: 50 }), 'invalid_tx'],
    [
      'for more',
      () => ({ makerOrder: quote('AMMV2', ADDRESS_ETH, USDC, { takerAssetAmount: `${SOLD}0` }) }),
      'invalid_tx',
    ],
    ['at a far higher fee', () => ({ maxFeePerGas: '200' }), 'excessive_feeData'],
  ])('no trade is signed %s', async (_name, params, message) => {
    const { nativeModule } = await import('@/native');
    const signer = vi.spyOn(nativeModule('WalletAPI'), 'signTransaction');
    await expect(sign(params(), { seals: show({}) })).rejects.toThrow(message);
    expect(signer).not.toHaveBeenCalled();
  });
});

test.each([
  [{ gasPrice: 101 }, { gasPrice: '113' }],
  [
    { maxFeePerGas: 100, maxPriorityFeePerGas: '0' },
    { maxFeePerGas: '111', maxPriorityFeePerGas: '1' },
  ],
])('the fees of a replacement of %o are higher, and whole', (fees, raised) =>
  expect(getCancelTxFees(fees)).toEqual(raised),
);

const twoHops = encodeBase64(toUtf8Bytes(JSON.stringify({ path: [WETH, USDC] })));
test.each([
  [100_000, false, {}, 130_000],
  [100_000, true, {}, 150_000],
  [300_000, true, {}, 360_000],
  [null, false, { gasLimits: ['200000', '350000'] }, 350_000],
  [null, false, { gasLimits: ['200000', '350000'], payload: twoHops }, 455_000],
  [null, false, { payload: 'no route' }, 500_000],
])(
  'an estimate of %s (buying VEXIL: %s) with %o gives %i gas',
  async (estimate, isBuyingVexil, given, gas) => {
    const { gasLimits = [], payload } = given as { gasLimits?: string[]; payload?: string };
    const node = vi.spyOn(ethereumClient, 'getEstimateGas');
    if (estimate) node.mockResolvedValue(estimate);
    else node.mockRejectedValue(new Error('offline'));
    const request = {
      ...{ decimalAmount: '0', data: '0x', to: EXCHANGE, currentWallet: wallet, isBuyingVexil },
      makerOrder: quote('AMMV2', ADDRESS_ETH, USDC, { payload }),
      makerToken: { ...ETH, gasLimit: gasLimits[0] },
      takerToken: { ...TOKEN, gasLimit: gasLimits[1] },
    };
    expect(await estimateFillOrderGasAsync(request)).toBe(gas);
  },
);

test('a trade that the chain would refuse is not signed, unless its own approval comes first', async () => {
  const refusal = Object.assign(new Error('execution reverted: less than the minimum'), { code: 3 });
  vi.spyOn(ethereumClient, 'getEstimateGas').mockRejectedValue(refusal);
  const trade = {
    makerOrder: quote('AMMV2', USDC, ADDRESS_ETH),
    makerToken: { ...TOKEN, gasLimit: 150_000 },
    takerToken: ETH,
  };
  await expect(sign(trade)).rejects.toThrow('trade_refused_by_chain');
  const approveFees = { gas: 50_000, gasPrice: '100' };
  const signed = await sign({ ...trade, approveFees, refuelAndNeedApprove: { needApprove: true } });
  expect(signed.rawTx).toBeTruthy();
});
