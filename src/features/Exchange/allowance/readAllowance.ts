import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { encodeApproveQueryData } from '@/chains/ethereum/callData';
import { ethereumClient, readQuantity } from '@/chains/ethereum/client';
import { isPositive } from '@/features/Exchange/rules/orderMath';
import { getQuandrelTokenAllowance } from '@/features/ExchangeOrders/service/quandrelApi';
import type { TradableToken } from '@/features/ExchangeOrders/service/types';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import { genAllowancePendingId } from '@/store/models/ids';
import type { AllowancePendingRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { dispatch } from '@/store/storeAccessor';
import { getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';
import { deleteAllowancePending, selectAllowancePendingById } from './allowancePendings';
import { getSpender } from './approval';

export type AllowanceToken = Pick<TradableToken, 'contractAddress' | 'symbol' | 'decimal'>;

export interface AllowanceAndPending {
  /** The exchange may take the amount asked about. */
  enough: boolean;
  /** The hash of a change that has not settled, else the empty text. */
  pendingTx: string;
}

interface AllowanceQuery {
  token: AllowanceToken;
  walletAddress: string;
  protocol: string;
}

/** Seconds after which a change that no node knows is given up. */
const PENDING_LIFETIME = 900;

async function readFromChain({ token, walletAddress }: AllowanceQuery): Promise<BigNumber> {
  const data = encodeApproveQueryData(getSpender(), walletAddress);
  const call = { to: token.contractAddress, data };
  const answer = await ethRpcClient.request<string>('eth_call', [call, 'latest']);
  return answer === '0x' ? toBN(0) : readQuantity(answer);
}

/** In base units. */
export async function getAllowanceAsync(query: AllowanceQuery): Promise<BigNumber> {
  try {
    return await readFromChain(query);
  } catch {
    const { token, walletAddress } = query;
    const params = { tokenAddress: token.contractAddress, userAddress: walletAddress };
    return toBN((await getQuandrelTokenAllowance(params)).allowance);
  }
}

const isSettled = ({ operateType, timestamp }: AllowancePendingRecord, enough: boolean): boolean =>
  operateType === (enough ? 'open' : 'close') || timestamp + PENDING_LIFETIME < getTimestamp();

async function isMined(hash: string): Promise<boolean> {
  const receipt = await ethereumClient.getTransactionReceipt(hash);
  return (receipt?.blockNumber ?? 0) > 0;
}

/** The amount is in whole units. */
export async function getAllowanceAndPendingAsync({
  amount,
  ...query
}: AllowanceQuery & { amount: Numeric }): Promise<AllowanceAndPending> {
  if (!isPositive(amount)) return { enough: false, pendingTx: '' };
  const { token, walletAddress, protocol } = query;
  const readEnough = async () =>
    fromDecimalToUnit(await getAllowanceAsync(query), token.decimal).isGreaterThanOrEqualTo(toBN(amount));

  const enough = await readEnough();
  const id = genAllowancePendingId(walletAddress, protocol, token.contractAddress);
  const pending = selectAllowancePendingById(id);
  if (!pending) return { enough, pendingTx: '' };
  if (isSettled(pending, enough)) {
    dispatch(deleteAllowancePending({ id }));
    return { enough, pendingTx: '' };
  }

  try {
    if (!(await isMined(pending.tx))) return { enough, pendingTx: pending.tx };
    const enoughNow = await readEnough();
    // The user can have sent another change meanwhile.
    const current = selectAllowancePendingById(id);
    if (current && current.tx !== pending.tx) return { enough: enoughNow, pendingTx: current.tx };
    dispatch(deleteAllowancePending({ id }));
    return { enough: enoughNow, pendingTx: '' };
  } catch {
    return { enough, pendingTx: pending.tx };
  }
}

/** Whether the exchange may take all that the wallet holds, for each token in turn. */
export const getAllAllowanceAndPendingsByTokensAsync = ({
  tokens,
  protocol,
  currentWallet,
  currentNetwork,
}: {
  tokens: AllowanceToken[];
  protocol: string;
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
}): Promise<AllowanceAndPending[]> =>
  Promise.all(
    tokens.map((token) => {
      const amount = getSourceTokenBalanceBN(token.contractAddress, currentWallet, currentNetwork.chainId);
      return getAllowanceAndPendingAsync({ token, protocol, amount, walletAddress: currentWallet.address });
    }),
  );
