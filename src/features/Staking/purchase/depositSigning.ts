import { chainTypes } from '@/base/chainTypes';
import { RoundingMode, toBN } from '@/base/math';
import { generateTxHashBySignature, toHex } from '@/chains/ethereum/callData';
import { type EthereumOperations, ethereumClient } from '@/chains/ethereum/client';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { findFastestGear } from '@/chains/fees/fastestGear';
import { getFeeGears } from '@/chains/fees/feeGears';
import { isPriceAbsurd } from '@/features/SignFlow/flows/feeCheck';
import { t } from '@/i18n/translate';
import type { FeeGear } from '@/store/models/types';
import { getFreeNonce } from '@/store/transactions/nonce';
import { selectWalletsByAddress } from '@/store/wallets/walletSelectors';
import { checkShown } from '@/wallet/signer/facts/checkShown';
import { findPayments, type Payment } from '@/wallet/signer/facts/facts';
import { readFactsOffline } from '@/wallet/signer/facts/readFacts';
import { seal } from '@/wallet/signer/seal';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { signByMode } from '@/wallet/signer/signer';
import { validateSignInput } from '@/wallet/signer/signInput';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { signModes } from '@/wallet/signRequest/signRequest';
import { getContractAddress } from './depositData';
import type { Bill } from './payer';
import { toWei } from './payment';
import { hexPrefix } from './withdrawalCredential';

const { ETHEREUM } = chainTypes;
const GAS_MARGIN = 1.1;

interface DepositCall {
  from: string;
  to: string;
  /** In wei. */
  value: string;
  data: string;
}

export interface DepositRequest {
  /** Who pays. */
  address: string;
  password: string;
  data: string;
  /** In wei. */
  value: string;
  chainId: number | string;
  /** What the user has confirmed. */
  shown: SealedTransactionOf<'ETHEREUM'>;
}

export interface SignedDeposit {
  /** As it was signed. */
  payment: Payment;
  sign: string;
  hash: string;
  type: number;
  nonce: number;
  maxFeePerGas: FeeGear['maxFeePerGas'];
  maxPriorityFeePerGas: FeeGear['maxPriorityFeePerGas'];
  gas: string;
  /** The most that it can cost, in wei. */
  fee: string;
}

/** The gas limit, with a reserve for what changes until the deposit is mined. */
export async function estimateGas(
  { value, ...call }: DepositCall,
  node: Pick<EthereumOperations, 'getEstimateGas'> = ethereumClient,
): Promise<number> {
  const estimate = await node.getEstimateGas({ ...call, value: toHex(value) });
  return toBN(estimate).times(GAS_MARGIN).integerValue(RoundingMode.ROUND_CEIL).toNumber();
}

/** The gear that is mined first. */
export async function getFastestGear(chainId: DepositRequest['chainId']): Promise<FeeGear> {
  const { gears } = await getFeeGears(ETHEREUM, chainId);
  const fastest = findFastestGear(gears);
  if (!fastest) throw new Error('Cannot find gears');
  return fastest;
}

/** Stands for the validators, which are assigned only once the purchase has begun. */
const UNKNOWN_DATA = '0x00';

/** The deposit as the bill shows it; what is signed in the end must read the same. */
export function sealDeposit(
  { address, amount, fee }: Bill,
  chainId: DepositRequest['chainId'],
): SealedTransactionOf<'ETHEREUM'> {
  return seal({
    chainType: ETHEREUM,
    address,
    chainId,
    to: getContractAddress(chainId),
    value: toWei(amount),
    data: UNKNOWN_DATA,
    // The bill names the fee as a whole.
    gas: toWei(fee),
    gasPrice: 1,
  });
}

/** Signs the deposit at the fastest fee, without a sheet: the user has confirmed the purchase. */
export async function sign(request: DepositRequest): Promise<SignedDeposit> {
  const { address, password, data, value, chainId, shown } = request;
  const { maxFeePerGas, maxPriorityFeePerGas } = await getFastestGear(chainId);
  const [wallet] = selectWalletsByAddress(address);
  if (!wallet) throw new Error(t('cannot_find_wallet_by_address'));
  const contractAddress = getContractAddress(chainId);
  // The user may switch to another network meanwhile.
  const network = findEthereumNetwork(chainId);
  if (!network) throw new Error(t('invalid_chainId'));
  if (await isPriceAbsurd({ network, fields: { maxFeePerGas } })) throw new Error('excessive_feeData');
  const node = createNetworkNode(network);

  const place = { walletAddress: address, chainType: ETHEREUM, chainId };
  const nonce = getFreeNonce({ ...place, nonce: await node.getNonce(address) });
  const call = { from: address, to: contractAddress, value, data };
  const gas = String(await estimateGas(call, node));
  const fees = { type: TX_ENVELOPE_TYPES.EIP1559, nonce, maxFeePerGas, maxPriorityFeePerGas, gas };
  const params = {
    ...call,
    ...fees,
    contractAddress,
    password,
    chainId,
    fileId: wallet.fileId,
    symbol: 'ETH',
    chainType: ETHEREUM,
  };
  validateSignInput(signModes.onlineTransaction, params, params);
  const sealed = seal(getEthereumParams(params, wallet));
  checkShown(sealed, shown);
  const [payment] = findPayments(readFactsOffline(sealed));
  if (!payment) throw new Error('invalid_tx');
  const signed = (await signByMode(sealed, { password })) as {
    sign: string;
    hash?: string;
  };
  return {
    ...fees,
    payment,
    sign: signed.sign,
    hash: signed.hash || generateTxHashBySignature(hexPrefix(signed.sign)),
    fee: toBN(gas).times(toBN(maxFeePerGas)).toFixed(0),
  };
}
