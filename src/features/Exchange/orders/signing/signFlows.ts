import { TypedDataEncoder } from 'ethers/hash';
import { concat, dataSlice } from 'ethers/utils';
import type { Numeric } from '@/base/math';
import { isAMM } from '@/features/Exchange/rules/orderMath';
import { SignatureType } from '@/features/Exchange/rules/orderProtocol';
import type { OrderProtocol } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { type FindContract, readContractAddresses } from './exchangeContracts';
import { toDigits, toLower } from './fillData';
import { sealTypedData, signTypedDataAsync } from './signTypedData';
import type { QuotedOrder, Secrets } from './types';

type Types = Record<string, { name: string; type: string }[]>;

interface Domain {
  name: string;
  version: string;
  chainId: number;
  verifyingContract: string;
}

export interface OrderTypedData {
  domain: Domain;
  types: Types;
  value: Record<string, string>;
}

const EMPTY_WORD = `0x${'00'.repeat(32)}`;

const fields = (type: string, ...names: string[]) => names.map((name) => ({ name, type }));

const ASSET_FIELDS = [
  ...fields('address', 'makerAddr', 'takerAssetAddr', 'makerAssetAddr'),
  ...fields('uint256', 'takerAssetAmount', 'makerAssetAmount'),
];

const getAssetValues = (order: QuotedOrder) => ({
  makerAddr: toLower(order.makerAddress),
  takerAssetAddr: toLower(order.takerAssetAddress),
  makerAssetAddr: toLower(order.makerAssetAddress),
  takerAssetAmount: toDigits(order.takerAssetAmount),
  makerAssetAmount: toDigits(order.makerAssetAmount),
  salt: toDigits(order.salt),
  deadline: toDigits(order.expirationTimeSeconds),
});

const createDomain = (chainId: Numeric, verifyingContract: string): Domain => ({
  name: 'Quandrel',
  version: 'v5',
  chainId: Number(chainId),
  verifyingContract,
});

function getPrimaryType(types: Types): string {
  try {
    return TypedDataEncoder.getPrimaryType(types);
  } catch {
    throw new Error('none primaryType found');
  }
}

const toMessage = ({ domain, types, value }: OrderTypedData) => ({
  eip712HashHex: TypedDataEncoder.encode(domain, types, value),
  typedData: JSON.stringify({ domain, types, primaryType: getPrimaryType(types), message: value }),
});

/** Signs an order as typed data of the exchange's own contracts. */
export abstract class BaseSignFlow {
  protected signatureType: number = SignatureType.Invalid;

  constructor(
    readonly protocol: OrderProtocol,
    readonly wallet: WalletRecord,
    protected readonly findContract: FindContract = readContractAddresses(),
  ) {}

  abstract createTypedData(
    chainId: Numeric,
    order: QuotedOrder,
    signer: string,
    receiver: string,
  ): OrderTypedData;

  /** What `signOrder` signs, from which the order can be read. */
  sealOrder(chainId: Numeric, order: QuotedOrder, receiver: string) {
    const { wallet } = this;
    return sealTypedData({
      wallet,
      ...toMessage(this.createTypedData(chainId, order, wallet.address, receiver)),
    });
  }

  async signOrder(
    chainId: Numeric,
    order: QuotedOrder,
    { receiverAddress }: { receiverAddress: string },
    password: string,
    derivedKey?: string,
  ) {
    const { address } = this.wallet;
    const { domain, types, value } = this.createTypedData(chainId, order, address, receiverAddress);
    const executeHash = this.encodeTxHash(types, value);
    const signature = await this.getEIP712Sig(domain, types, value, { password, derivedKey });
    return { order, userSalt: toDigits(order.salt), signature, executeHash };
  }

  encodeTxHash(types: Types, value: OrderTypedData['value']): string {
    return TypedDataEncoder.hashStruct(getPrimaryType(types), types, value);
  }

  signTypedData(domain: Domain, types: Types, value: OrderTypedData['value'], secrets: Secrets) {
    return this._signTypedData(domain, types, value, secrets);
  }

  async _signTypedData(
    domain: Domain,
    types: Types,
    value: OrderTypedData['value'],
    secrets: Secrets,
  ): Promise<string> {
    const { wallet } = this;
    return signTypedDataAsync({ wallet, ...toMessage({ domain, types, value }), ...secrets });
  }

  async getEIP712Sig(
    domain: Domain,
    types: Types,
    value: OrderTypedData['value'],
    secrets: Secrets,
  ): Promise<string> {
    const signature = await this.signTypedData(domain, types, value, secrets);
    return concat([dataSlice(signature, 0, 65), EMPTY_WORD, new Uint8Array([this.signatureType])]);
  }
}

/** For orders that pools fill. */
export class SignAMMFlow extends BaseSignFlow {
  protected override signatureType = SignatureType.EIP712;

  createTypedData(chainId: Numeric, order: QuotedOrder, signer: string, receiver: string): OrderTypedData {
    return {
      domain: createDomain(chainId, this.findContract('AMMWrapper')),
      types: {
        tradeWithPermit: [
          ...ASSET_FIELDS,
          ...fields('address', 'userAddr', 'receiverAddr'),
          ...fields('uint256', 'salt', 'deadline'),
        ],
      },
      value: { ...getAssetValues(order), userAddr: toLower(signer), receiverAddr: toLower(receiver) },
    };
  }
}

/** For a market maker's firm quotes. */
export class RFQSignFlow extends BaseSignFlow {
  protected override signatureType = SignatureType.EIP712;

  createTypedData(chainId: Numeric, order: QuotedOrder, signer: string, receiver: string): OrderTypedData {
    return {
      domain: createDomain(chainId, this.findContract('RFQ')),
      types: {
        fillWithPermit: [
          ...ASSET_FIELDS,
          ...fields('address', 'takerAddr', 'receiverAddr'),
          ...fields('uint256', 'salt', 'deadline', 'feeFactor'),
        ],
      },
      value: {
        ...getAssetValues(order),
        takerAddr: toLower(signer),
        receiverAddr: toLower(receiver),
        feeFactor: toDigits(order.feeFactor),
      },
    };
  }
}

/** Nothing for the orders that the market maker's own exchange fills: they are signed as its transactions. */
export function makeSignFlow(
  protocol: OrderProtocol,
  wallet: WalletRecord,
  findContract: FindContract,
): BaseSignFlow | undefined {
  if (isAMM(protocol)) return new SignAMMFlow(protocol, wallet, findContract);
  return protocol === 'RFQV1' ? new RFQSignFlow(protocol, wallet, findContract) : undefined;
}
