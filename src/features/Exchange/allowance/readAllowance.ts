import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { encodeApproveQueryData } from '@/chains/ethereum/callData';
import { ethereumClient, readQuantity } from '@/chains/ethereum/client';
import { isPositive } from '@/features/Exchange/rules/orderMath';
import { getQuandrelTokenAllowance } from '@/services/exchange/quandrelApi';
import type { TradableToken } from '@/services/exchange/types';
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
  /** The exchange may take the amount asked about; without one, anything. */
  enough: boolean;
  /** The hash of a change that has not settled, else the empty text. */
  pendingTx: string;
  /** In base units; missing while a change is on its way. */
  allowance?: BigNumber;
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

/** What is left of an allowance that is closed: BNB's contract refuses an approval of nothing. */
export const getClosedAllowance = ({ symbol }: Partial<AllowanceToken>): BigNumber =>
  toBN(symbol?.toUpperCase() === 'BNB' ? 1 : 0);

/** Whether an allowance in base units covers the amount in whole units; without one, any that is open does. */
export const isEnough = (allowance: BigNumber, token: Partial<AllowanceToken>, amount: Numeric): boolean =>
  isPositive(amount)
    ? fromDecimalToUnit(allowance, token.decimal).isGreaterThanOrEqualTo(toBN(amount))
    : allowance.isGreaterThan(getClosedAllowance(token));

const isExpired = ({ timestamp }: AllowancePendingRecord): boolean =>
  timestamp + PENDING_LIFETIME < getTimestamp();

async function isMined(hash: string): Promise<boolean> {
  const receipt = await ethereumClient.getTransactionReceipt(hash);
  return (receipt?.blockNumber ?? 0) > 0;
}

/** While a change is on its way, the state is the one before it. */
const toPendingState = ({ tx, operateType }: AllowancePendingRecord): AllowanceAndPending => ({
  enough: operateType === 'close',
  pendingTx: tx,
});

/** The amount is in whole units. */
export async function getAllowanceAndPendingAsync({
  amount,
  ...query
}: AllowanceQuery & { amount?: Numeric }): Promise<AllowanceAndPending> {
  const { token, walletAddress, protocol } = query;
  const readState = async (): Promise<AllowanceAndPending> => {
    const allowance = await getAllowanceAsync(query);
    return { enough: isEnough(allowance, token, amount), pendingTx: '', allowance };
  };

  const state = await readState();
  const id = genAllowancePendingId(walletAddress, protocol, token.contractAddress);
  const pending = selectAllowancePendingById(id);
  if (!pending) return state;
  if (isExpired(pending)) {
    dispatch(deleteAllowancePending({ id }));
    return state;
  }

  try {
    if (!(await isMined(pending.tx))) return toPendingState(pending);
    const latest = await readState();
    // The user can have sent another change meanwhile.
    const current = selectAllowancePendingById(id);
    if (current && current.tx !== pending.tx) return toPendingState(current);
    dispatch(deleteAllowancePending({ id }));
    return latest;
  } catch {
    return toPendingState(pending);
  }
}

/** Nodes refuse whoever asks more at the same time. */
const AT_ONCE = 5;

export const isHeld = (
  { contractAddress }: AllowanceToken,
  wallet: WalletRecord,
  { chainId }: NetworkRecord,
): boolean => getSourceTokenBalanceBN(contractAddress, wallet, chainId).isGreaterThan(0);

/**
 * Whether the exchange may take anything of each token, in their order. Nothing for a token that the wallet doesn't
 * hold and that gives no answer.
 */
export async function getAllAllowanceAndPendingsByTokensAsync({
  tokens,
  protocol,
  currentWallet,
  currentNetwork,
}: {
  tokens: AllowanceToken[];
  protocol: string;
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
}): Promise<(AllowanceAndPending | undefined)[]> {
  const read = (token: AllowanceToken) =>
    getAllowanceAndPendingAsync({ token, protocol, walletAddress: currentWallet.address }).catch((error) => {
      if (isHeld(token, currentWallet, currentNetwork)) throw error;
      return undefined;
    });
  const states: (AllowanceAndPending | undefined)[] = [];
  for (let start = 0; start < tokens.length; start += AT_ONCE) {
    states.push(...(await Promise.all(tokens.slice(start, start + AT_ONCE).map(read))));
  }
  return states;
}
