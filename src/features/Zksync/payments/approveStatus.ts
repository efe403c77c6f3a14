import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import { toBN } from '@/base/math';
import { decodeApproveData, encodeApproveQueryData, isERC20TokenApprove } from '@/chains/ethereum/callData';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import { genWalletId } from '@/store/models/ids';
import { TxStatus } from '@/store/transactions/statuses';
import { selectTxsByWalletId } from '@/store/transactions/txSelectors';

export const ApproveStatus = {
  approved: 'approved',
  unapproved: 'unapproved',
  approving: 'approving',
} as const;
type Status = keyof typeof ApproveStatus;

interface Allowance {
  chainId: number;
  walletAddress: string;
  spender: string;
  tokenAddress: string;
}

function isApproving({ chainId, walletAddress, spender, tokenAddress }: Allowance): boolean {
  return selectTxsByWalletId(genWalletId(chainTypes.ETHEREUM, walletAddress)).some((tx) => {
    const { to, data } = tx.rawSignParams ?? {};
    return (
      tx.status === TxStatus.PENDING &&
      Number(tx.chainId) === chainId &&
      isUpperCaseEqual(to, tokenAddress) &&
      isERC20TokenApprove(data) &&
      isUpperCaseEqual(decodeApproveData(data)?.spenderAddress, spender)
    );
  });
}

async function readStatus(allowance: Allowance): Promise<Status> {
  if (isApproving(allowance)) return ApproveStatus.approving;
  const { spender, walletAddress, tokenAddress } = allowance;
  const call = { from: ADDRESS_ETH, to: tokenAddress, data: encodeApproveQueryData(spender, walletAddress) };
  const answer = await ethRpcClient.request<string>('eth_call', [call, 'latest']);
  return answer !== '0x' && toBN(answer).gt(0) ? ApproveStatus.approved : ApproveStatus.unapproved;
}

/** Whether zkSync's contract may take a token; while nobody can say, it may not. */
export const getApproveStatus = (allowance: Allowance): Promise<Status> =>
  readStatus(allowance).catch(() => ApproveStatus.unapproved);

/** Tells of the first block with another status than the one shown; gives the function that ends the watch. */
export function watchApproveStatus(
  allowance: Allowance,
  shown: Status,
  onChange: (status: Status) => void,
): () => void {
  let isWatching = true;
  const stop = () => {
    isWatching = false;
    eventBus.off('block/update', check);
  };
  async function check() {
    // What couldn't be read shows with the next block.
    const status = await readStatus(allowance).catch(() => shown);
    if (!isWatching || status === shown) return;
    stop();
    onChange(status);
  }
  eventBus.on('block/update', check);
  return stop;
}
