/*
 * Builds the EIP-712 typed data of 0x orders and transactions, and reads the token address out of
 * ERC-20 asset data. Values are first turned into texts, then joined with their types and the
 * domain by createTypedData. getTransactionHex goes one step further and hashes the result as
 * JSON. The type tables and the domain must agree with the contracts, or signatures won't verify.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { typedDataHash } from '@/native/keyStore/chains/typedData';
import { randomBytes } from '@/platform/randomBytes';

interface Field {
  name: string;
  type: string;
}

type Types = Record<string, Field[]>;

/** The last byte of a signature tells the contracts how to check it. */
export const SignatureType = {
  Illegal: 0,
  Invalid: 1,
  EIP712: 2,
  EthSign: 3,
  Wallet: 4,
  Validator: 5,
  PreSigned: 6,
} as const;

const fields = (type: string, ...names: string[]): Field[] => names.map((name) => ({ name, type }));

const DOMAIN_FIELDS = [...fields('string', 'name', 'version'), ...fields('address', 'verifyingContract')];

/**
 * EIP-712 hashes the names, types and order of these fields, so moving or renaming one changes the
 * hash of every order.
 */
const ORDER_TYPES: Types = {
  Order: [
    ...fields('address', 'makerAddress', 'takerAddress', 'feeRecipientAddress', 'senderAddress'),
    ...fields('uint256', 'makerAssetAmount', 'takerAssetAmount', 'makerFee', 'takerFee'),
    ...fields('uint256', 'expirationTimeSeconds', 'salt'),
    ...fields('bytes', 'makerAssetData', 'takerAssetData'),
  ],
};

const TRANSACTION_TYPES: Types = {
  ZeroExTransaction: [
    ...fields('uint256', 'salt'),
    ...fields('address', 'signerAddress'),
    ...fields('bytes', 'data'),
  ],
};

export interface ZeroExTransaction {
  salt: Numeric;
  signerAddress: string;
  data: string;
}

export interface ZeroExOrder {
  exchangeAddress: string;
  [field: string]: Numeric;
}

/**
 * Texts such as addresses and bytes pass unchanged. Numbers become plain decimals without an
 * exponent: 1e21 turns into '1000000000000000000000'.
 */
const toText = (value: Numeric): string => (typeof value === 'string' ? value : toBN(value).toFixed());

const toTexts = (values: object): Record<string, string> =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, toText(value)]));

const createTypedData = (
  primaryType: string,
  types: Types,
  message: Record<string, string>,
  verifyingContract: string,
) => ({
  types: { EIP712Domain: DOMAIN_FIELDS, ...types },
  domain: { name: '0x Protocol', version: '2', verifyingContract },
  message,
  primaryType,
});

export const eip712Utils = {
  createTypedData,
  // exchangeAddress becomes the verifying contract of the domain. It also stays in the message,
  // though the Order type doesn't list it.
  createOrderTypedData: (order: ZeroExOrder) =>
    createTypedData('Order', ORDER_TYPES, toTexts(order), order.exchangeAddress),
  createZeroExTransactionTypedData: (transaction: ZeroExTransaction, exchangeAddress: string) =>
    createTypedData('ZeroExTransaction', TRANSACTION_TYPES, toTexts(transaction), exchangeAddress),
};

/** What the user signs of a transaction that the exchange contract runs. */
export function getTransactionHex(
  exchangeAddress: string,
  data: string,
  salt: Numeric,
  signerAddress: string,
): string {
  const transaction = { salt, signerAddress, data };
  const typedData = eip712Utils.createZeroExTransactionTypedData(transaction, exchangeAddress);
  return `0x${bytesToHex(typedDataHash(JSON.stringify(typedData)))}`;
}

/**
 * 32 bytes span the whole range of a uint256, from 0 to 2^256 - 1.
 */
export const generatePseudoRandomSalt = (): BigNumber => new BigNumber(bytesToHex(randomBytes(32)), 16);

/**
 * Four bytes of proxy id, then the address padded with 12 zero bytes to a 32-byte word. The
 * anchors refuse anything shorter, longer or padded otherwise.
 */
const ERC20_ASSET = /^(0xf47261b0)0{24}([\da-f]{40})$/i;

export const assetDataUtils = {
  decodeERC20AssetData(assetData: string): { assetProxyId: string; tokenAddress: string } {
    // Without a match the empty array leaves both parts undefined, so the check below throws
    // instead of returning half a result.
    const [, assetProxyId, address] = ERC20_ASSET.exec(assetData) ?? [];
    if (!assetProxyId || !address) throw new Error('invalid_asset_data');
    return { assetProxyId: assetProxyId.toLowerCase(), tokenAddress: `0x${address.toLowerCase()}` };
  },
};
