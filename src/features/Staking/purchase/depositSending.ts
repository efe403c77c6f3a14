import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { chainTypes } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import type { EthereumOperations } from '@/chains/ethereum/client';
import { matchEthSendMsg } from '@/chains/failures/sendErrors';
import { tt } from '@/i18n/translate';
import { formatPendingTx } from '@/services/api/walletApi';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { TxType } from '@/store/transactions/historyTx';
import { txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { getNodeOf, isHeldBy } from '@/wallet/senders/ethereumNode';
import { checkRefusedPayments, keepRefused } from '@/wallet/senders/refusedPayments';
import { dropRow, getExactTimestamp, keepRow } from '@/wallet/senders/sentRows';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { getContractAddress } from './depositData';
import type { DepositRequest, SignedDeposit } from './depositSigning';
import { ETHER_DECIMALS } from './payment';
import { hexPrefix } from './withdrawalCredential';

interface Deposit {
  signed: SignedDeposit;
  wallet: WalletRecord;
  /** The ether that pays. */
  token: AssetTokenRecord;
  chainId: number | string;
}

export interface DepositProblem {
  message: string;
  /** The node has surely not taken the deposit; otherwise it may have left. */
  isRefused: boolean;
}

type Guard = <Result>(task: () => Promise<Result>) => Promise<Result>;

/**
 * Deposits that a node has called refused, though they have been made or may have been: another one of the same
 * amount could be the second that the user pays for.
 */
export async function findEarlierDeposits({
  address,
  value,
  chainId,
}: Pick<DepositRequest, 'address' | 'value' | 'chainId'>): Promise<Tx[]> {
  const network = findEthereumNetwork(chainId);
  if (!network) throw new Error('invalid_chainId');
  const nonce = await getNodeOf({ chainId }).getNonce(address);
  const { made, doubtful } = await checkRefusedPayments(network, address, nonce);
  return [...made, ...doubtful].filter(
    ({ counterparty, amount }) =>
      isUpperCaseEqual(counterparty, getContractAddress(chainId)) && toBN(amount || 0).eq(value),
  );
}

/** Without the signed bytes: nobody sends the deposit once more after the user may have bought again. */
const makeRow = ({ signed, wallet, token, chainId }: Deposit): Tx => ({
  ...formatPendingTx({
    txHash: signed.hash,
    nonce: signed.nonce,
    gas: signed.gas,
    fee: signed.fee,
    from: wallet.address,
    target: signed.payment.to,
    value: signed.payment.amount,
    memo: '',
    token: token.address,
    symbol: signed.payment.asset.symbol,
    decimal: ETHER_DECIMALS,
    txType: TxType.SEND,
    direction: 'SEND',
    status: txStatus.pending,
    chainType: chainTypes.ETHEREUM,
    chainId,
    caip2: selectNetworkByWallet(wallet).caip2,
    timestamp: getExactTimestamp(),
  }),
  isLocal: true,
});

async function findProblem(
  node: EthereumOperations,
  hash: string,
  error: unknown,
): Promise<DepositProblem | undefined> {
  const { imported, isUnknown, message } = matchEthSendMsg(error);
  const isHeld = imported || (await isHeldBy(node, hash));
  if (isHeld) return undefined;
  return { message: tt(message), isRefused: isHeld === false && !isUnknown };
}

/**
 * Sends the deposit, which is in the history before it can leave: nobody is to pay twice unknowingly. Resolves with
 * what went wrong, if anything.
 */
export async function sendDeposit(deposit: Deposit, guard: Guard): Promise<DepositProblem | undefined> {
  const { hash, sign } = deposit.signed;
  const node = getNodeOf({ chainId: deposit.chainId });
  const row = makeRow(deposit);
  const { id } = await keepRow(row);
  try {
    await guard(() => node.sendRawTransaction(hexPrefix(sign)));
    return undefined;
  } catch (error) {
    const problem = await findProblem(node, hash, error);
    if (problem?.isRefused) {
      await keepRefused(row);
      await dropRow(id);
    }
    return problem;
  }
}
