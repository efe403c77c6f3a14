import { decodeBase64, toUtf8String } from 'ethers/utils';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isAddress } from '@/base/chains';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { isHexString } from '@/chains/ethereum/callData';
import { assetDataUtils } from '@/features/Exchange/rules/orderProtocol';
import type { WalletRecord } from '@/store/models/types';
import { contracts } from './exchangeContracts';
import type { QuotedOrder } from './types';

interface Routers {
  uniswapV3: string;
  uniswapV2: string;
  sushiswap: string;
}

const UNISWAP = {
  uniswapV3: '0xe592427a0aece92de3edee1f18e0157c05861564',
  uniswapV2: '0x7a250d5630b4cf539739df2c5dacb4c659f2488d',
};

const ROUTERS: Record<string, Routers | undefined> = {
  1: { ...UNISWAP, sushiswap: '0xd9e1ce17f2641f24ae83637ab66a2cca9c378b9f' },
  5: { ...UNISWAP, sushiswap: '0x1b02da8cb0d097eb8d57a175b88c7d8b47997506' },
};

interface Route {
  path: string[];
  makerSpecificData: string;
}

/** Whole numbers as the encoders read them. */
export const toDigits = (value: Numeric): string => toBN(value).toFixed();

/** Encoders refuse an address whose capitals are no checksum. */
export const toLower = (address: string | undefined): string => (address ?? '').toLowerCase();

/** The route through the pools; none where the payload can't be read. */
export function decodeRoute(payload: string | undefined): Route | undefined {
  if (!payload) return undefined;
  try {
    const { path, makerSpecificData } = JSON.parse(toUtf8String(decodeBase64(payload)));
    if (!Array.isArray(path) || !path.every((hop) => is.string(hop) && isAddress(hop, 'ETHEREUM')))
      return undefined;
    return {
      path: path.map(toLower),
      makerSpecificData: isHexString(makerSpecificData) ? makerSpecificData : '0x',
    };
  } catch {
    return undefined;
  }
}

function findRoute({ payload, makerAddress }: QuotedOrder, chainId: Numeric): Route {
  const routers = ROUTERS[String(chainId)];
  const route = decodeRoute(payload);
  const isMaker = (router: string) => isUpperCaseEqual(makerAddress, router);
  if (routers && route && isMaker(routers.uniswapV3)) return route;
  const isPool = routers && (isMaker(routers.uniswapV2) || isMaker(routers.sushiswap));
  return { path: isPool && route ? route.path : [], makerSpecificData: '0x' };
}

type Method = 'toAMM' | 'toRFQ' | 'toPMM';

export const getFillOrderWithETHData = (method: Method, args: [data: string]): string =>
  contracts.userProxy.encodeFunctionData(method, args);

const getToken = (assetData: string) => assetDataUtils.decodeERC20AssetData(assetData).tokenAddress;

export const encodeAMMV1OrderData = (
  { address }: Pick<WalletRecord, 'address'>,
  order: QuotedOrder,
  receiver: string,
  salt: string,
  signature: string,
): string =>
  contracts.ammWrapper.encodeFunctionData(
    'trade(address,address,address,uint256,uint256,uint256,address,address,uint256,uint256,bytes)',
    [
      toLower(order.makerAddress),
      getToken(order.takerAssetData),
      getToken(order.makerAssetData),
      toDigits(order.takerAssetAmount),
      toDigits(order.makerAssetAmount),
      toDigits(order.feeFactor),
      toLower(address),
      toLower(receiver),
      salt,
      toDigits(order.expirationTimeSeconds),
      signature,
    ],
  );

export function encodeAMMV2OrderData(
  { address }: Pick<WalletRecord, 'address'>,
  order: QuotedOrder,
  receiver: string,
  salt: string,
  signature: string,
  chainId: Numeric,
): string {
  const { path, makerSpecificData } = findRoute(order, chainId);
  const trade = [
    toLower(order.makerAddress),
    toLower(order.takerAssetAddress),
    toLower(order.makerAssetAddress),
    toDigits(order.takerAssetAmount),
    toDigits(order.makerAssetAmount),
    toLower(address),
    toLower(receiver),
    salt,
    toDigits(order.expirationTimeSeconds),
  ];
  return contracts.ammWrapper.encodeFunctionData(
    'trade((address,address,address,uint256,uint256,address,address,uint256,uint256),uint256,bytes,bytes,address[])',
    [trade, toDigits(order.feeFactor), signature, makerSpecificData, path],
  );
}

export async function encodeRFQFillData(
  order: QuotedOrder,
  signature: string,
  receiver: string,
): Promise<string> {
  const fields = {
    takerAddr: toLower(order.takerAddress),
    makerAddr: toLower(order.makerAddress),
    takerAssetAddr: toLower(order.takerAssetAddress),
    makerAssetAddr: toLower(order.makerAssetAddress),
    takerAssetAmount: toDigits(order.takerAssetAmount),
    makerAssetAmount: toDigits(order.makerAssetAmount),
    receiverAddr: toLower(receiver),
    salt: toDigits(order.salt),
    deadline: toDigits(order.expirationTimeSeconds),
    feeFactor: toDigits(order.feeFactor),
  };
  return contracts.rfq.encodeFunctionData('fill', [fields, order.makerWalletSignature, signature]);
}

export const encodePmmFillData = (args: [salt: string, fillData: string, signature: string]): string =>
  contracts.pmm.encodeFunctionData('fill', args);

/** The call that the market maker's own exchange contract runs. */
export function encodeZeroExFillData(order: QuotedOrder): string {
  const fields = {
    makerAddress: toLower(order.makerAddress),
    takerAddress: toLower(order.takerAddress),
    feeRecipientAddress: toLower(order.feeRecipientAddress),
    senderAddress: toLower(order.senderAddress),
    makerAssetAmount: toDigits(order.makerAssetAmount),
    takerAssetAmount: toDigits(order.takerAssetAmount),
    makerFee: toDigits(order.makerFee),
    takerFee: toDigits(order.takerFee),
    expirationTimeSeconds: toDigits(order.expirationTimeSeconds),
    salt: toDigits(order.salt),
    makerAssetData: order.makerAssetData,
    takerAssetData: order.takerAssetData,
  };
  return contracts.exchangeV2.encodeFunctionData('fillOrKillOrder', [
    fields,
    fields.takerAssetAmount,
    order.makerWalletSignature,
  ]);
}
