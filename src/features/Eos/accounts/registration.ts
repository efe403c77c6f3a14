import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { isETHAddress } from '@/base/addresses/addresses';
import { ULMET_ADDRESS } from '@/base/buildConfig';
import { type ChainId, isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH, ETHEREUM_BLOCK_GAS_LIMIT } from '@/base/constants';
import { doNothing } from '@/base/errorReporter';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { type BigNumber, toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { withTimeout } from '@/base/withTimeout';
import { t, tt } from '@/i18n/translate';
import { type EosCreation, eosApi } from '@/services/api/eos';
import { genAssetTokenId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import type { CreatingEosAccount } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { getAssetBalanceBN, selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { selectWalletsByAddress } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import type { SendError } from '@/wallet/senders/SendDispatcher';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { getWalletAndAssetToken } from '@/wallet/transfer/transfer';
import { transferSend } from '@/wallet/transfer/transferSend';

const isWithin = (value: BigNumber, least: number, most = Number.POSITIVE_INFINITY) =>
  value.gte(least) && value.lte(most);

function readCreation(answer: Partial<EosCreation> | null, address: string): EosCreation | undefined {
  const { receiverAddress = '', needEth = '', gas = '', quota, freeCreation } = answer ?? {};
  const isValid =
    isETHAddress(receiverAddress) &&
    isWithin(toBN(needEth), 0) &&
    isWithin(toBN(gas), 1, ETHEREUM_BLOCK_GAS_LIMIT) &&
    typeof quota === 'number';
  if (!isValid) return undefined;
  // Only a plain "no" opens the way without a price.
  return { address, receiverAddress, needEth, gas, quota, freeCreation: freeCreation !== false };
}

/** What a registration costs that the address pays; nothing when the service can't tell. */
export async function getEOSCreation({ address }: { address: string }): Promise<EosCreation | undefined> {
  try {
    return readCreation(await eosApi.getCreationByEth(address), address);
  } catch {
    return undefined;
  }
}

export const getUlmetBalance = (wallet: WalletRecord, chainId?: ChainId): number =>
  ULMET_ADDRESS ? getAssetBalanceBN(ULMET_ADDRESS, wallet, chainId).toNumber() : 0;

/** Holders of enough ULMET pay only the network's fee. */
export const isFreeOfCharge = (
  { freeCreation, quota }: EosCreation,
  wallet: WalletRecord,
  chainId?: ChainId,
): boolean => !freeCreation && quota <= getUlmetBalance(wallet, chainId);

/** Finds the payment again, also when it is sped up. */
export type SentPayment = Pick<CreatingEosAccount, 'txHash' | 'payer' | 'nonce'>;

interface Outcome {
  /** False when the page has gone that wants the account. */
  isWanted?: () => boolean;
  onError: (error: unknown) => void;
  /** The payment is on its way. */
  onSuccess: (payment: SentPayment) => void;
}

interface Payment {
  to: string;
  /** In ETH. */
  value: EosCreation['needEth'];
  data: string;
  gas: EosCreation['gas'];
}

/** Asks for the signature of a payment and sends it. */
export function sendEther(
  chainId: ChainId,
  wallet: WalletRecord,
  { to, value, data, gas }: Payment,
  onSuccess: Outcome['onSuccess'],
): void {
  const { chainType, address: from } = wallet;
  const { selectedAssetToken } = getWalletAndAssetToken(chainId, chainType, ADDRESS_ETH, from);
  const { decimal, symbol, unit } = selectedAssetToken;
  const amount = fromUnitToDecimal(value, decimal).toFixed(0);
  let isSending = false;

  const onSignComplete = async (signResult: unknown, signed: SendParams, isHardware?: true) => {
    if (isSending) return;
    isSending = true;
    const closeSheet = signFlowService.holdSheet();
    const record: SendParams = { ...signed, mode: 'transfer', unit, symbol };
    const payment: SentPayment = { payer: from, nonce: record.nonce };
    try {
      payment.txHash = await transferSend(signResult as SignedResult, record);
    } catch (error) {
      const { message, isUnknown } = error as SendError;
      isSending = isUnknown === true;
      // The sheet of a hardware wallet tells of the failure and closes by itself.
      if (isHardware && !isUnknown) throw error;
      await closeSheet();
      // The payment may have arrived all the same.
      if (isUnknown) onSuccess({ ...payment, txHash: (signResult as SignedResult<'ETHEREUM'>).hash });
      Toast.info(message || t('unknown_error'));
      return;
    }
    await closeSheet();
    onSuccess(payment);
  };

  const signParams: TransactionParams<'ETHEREUM'> = {
    chainType: chainTypes.ETHEREUM,
    chainId,
    to,
    gas,
    value: amount,
    data,
  };
  const previewParams: PreviewParams = {
    from,
    contractAddress: ADDRESS_ETH,
    decimal,
    symbol,
    unit,
    orderInfo: t(amount === '0' ? 'register_eos_by_ulmet' : 'register_eos_by_eth'),
  };
  const options: SignFlowOptions = { previewType: 'PreviewTransfer', throwError: true, onSignComplete };
  signFlowService.ethereumSignTransaction(signParams, previewParams, options).catch((error) => {
    const message = messageOf(error);
    if (message !== 'user_canceled') Toast.info(tt(message));
  });
}

interface Registration extends Outcome {
  creation: EosCreation;
  accountName: string;
}

/** The service reads from the payment which account it is for. */
const describeAccount = (...parts: string[]) => `0x${bytesToHex(utf8ToBytes(parts.join('-')))}`;

const TOO_POOR = 'need_switch_wallet_because_of_balance';

/** Why the wallet can't pay; nothing when it can. */
function findObstacle(wallet: WalletRecord, chainId: ChainId, price: EosCreation['needEth']) {
  if (!isEqualChainId(chainId, MAINNET_CHAIN_ID)) return 'wrong_chainid_switch_to_mainnet';
  if (wallet.chainType !== chainTypes.ETHEREUM) return 'need_to_switch_to_eth_wallet_to_register';
  // The network's fee has to be paid in any case.
  const canPay = getAssetBalanceBN(ADDRESS_ETH, wallet, chainId).gt(price);
  return canPay ? undefined : TOO_POOR;
}

const LONGEST_REFRESH = 3000;

/** Reads the balances anew that pay for an account; without an answer the known ones count. */
async function refreshBalances({ chainType, address: walletAddress }: WalletRecord, chainId: ChainId) {
  const tokens = [ADDRESS_ETH, ULMET_ADDRESS].flatMap((tokenAddress) => {
    const id = genAssetTokenId({ chainType, chainId, walletAddress, tokenAddress });
    return (tokenAddress && selectAssetTokenById(id)) || [];
  });
  const refresh = () => dispatch(updateBatchAssetTokenBalanceChunk(tokens));
  await withTimeout(refresh, LONGEST_REFRESH).catch(doNothing);
}

export async function registerEosAccountByEth(
  wallet: WalletRecord,
  chainId: ChainId,
  registration: Registration & { ownerKey: string; activeKey: string },
): Promise<void> {
  const { ownerKey, activeKey, creation, accountName, onError, onSuccess } = registration;
  const getValue = () => (isFreeOfCharge(creation, wallet, chainId) ? 0 : creation.needEth);
  try {
    if (findObstacle(wallet, chainId, getValue()) === TOO_POOR) await refreshBalances(wallet, chainId);
    if (registration.isWanted?.() === false) return;
    const value = getValue();
    const obstacle = findObstacle(wallet, chainId, value);
    if (obstacle) throw new Error(obstacle);
    const data = describeAccount(accountName, ownerKey, activeKey);
    const { receiverAddress: to, gas } = creation;
    sendEther(chainId, wallet, { to, value, data, gas }, onSuccess);
  } catch (error) {
    onError(error);
  }
}

/** Pays from the wallet that the terms are for. */
export async function pay({
  publicKey,
  chainId,
  ...registration
}: Registration & { publicKey: string; chainId: ChainId }): Promise<void> {
  const [wallet] = selectWalletsByAddress(registration.creation.address);
  if (!wallet) return;
  await registerEosAccountByEth(wallet, chainId, {
    ...registration,
    ownerKey: publicKey,
    activeKey: publicKey,
  });
}
