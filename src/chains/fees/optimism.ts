import { AbiCoder } from 'ethers/abi';
import { id } from 'ethers/hash';
import { Transaction } from 'ethers/transaction';
import { type ChainId, isEqualChainId } from '@/base/caip2';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { type Numeric, toBN } from '@/base/math';
import { createEthClient } from '@/services/http/ethRpcClient';
import type { Amount } from '@/store/models/types';

/** The networks that publish their transactions on Ethereum by way of the Optimism contracts. */
const chainIds = {
  Optimism: 10,
  'Optimism Goerli': 420,
  'OP Sepolia': 11155420,
  Base: 8453,
  'Base Sepolia': 84532,
  Unichain: 130,
  'World Chain': 480,
  Soneium: 1868,
  Mode: 34443,
  Ink: 57073,
  Blast: 81457,
  Zora: 7777777,
};

export const OVM_GAS_PRICE_ORACLE = '0x420000000000000000000000000000000000000F';

/** The fee may rise until the transaction is published. */
const L1_FEE_SCALAR = 1.2;

export interface UnsignedTx {
  nonce: Numeric;
  gasLimit: Numeric;
  gasPrice: Numeric;
  value: Numeric;
  data: string;
  to: string;
}

export const isOptimistic = (
  chainType: ChainType | null | undefined,
  chainId: ChainId | null | undefined,
): boolean =>
  isEthereum(chainType) && Object.values(chainIds).some((known) => isEqualChainId(known, chainId));

function toBigint(value: Numeric): bigint {
  const number = toBN(value);
  if (!number.isInteger() || number.isNegative()) throw new Error('invalid_number');
  return BigInt(number.toFixed());
}

/** The legacy form, without signature and chain id. */
const serialize = ({ nonce, gasLimit, gasPrice, value, data, to }: UnsignedTx) =>
  Transaction.from({
    type: 0,
    nonce: Number(toBigint(nonce)),
    gasLimit: toBigint(gasLimit),
    gasPrice: toBigint(gasPrice),
    value: toBigint(value),
    data,
    to,
  }).unsignedSerialized;

/** What publishing the transaction on layer 1 costs, in wei. */
export async function getL1Fee(tx: UnsignedTx, rpcUrl: string): Promise<Amount> {
  const coder = AbiCoder.defaultAbiCoder();
  const data = id('getL1Fee(bytes)').slice(0, 10) + coder.encode(['bytes'], [serialize(tx)]).slice(2);
  const answer = await createEthClient(rpcUrl).request<string>('eth_call', [
    { to: OVM_GAS_PRICE_ORACLE, data },
    'latest',
  ]);
  return String(coder.decode(['uint256'], answer)[0]);
}

/** Not rounded: it may have a fraction. */
export const getL1FeeWithBuffer = async (tx: UnsignedTx, rpcUrl: string, factor: Numeric = L1_FEE_SCALAR) =>
  toBN(await getL1Fee(tx, rpcUrl))
    .times(toBN(factor))
    .toFixed();

export const calcTotalFee = (gas: Numeric, gasPrice: Numeric, l1Fee: Numeric): Amount =>
  toBN(gas).times(toBN(gasPrice)).plus(toBN(l1Fee)).toFixed();
