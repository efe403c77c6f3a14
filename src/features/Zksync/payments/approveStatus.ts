import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import { type BigNumber, toBN } from '@/base/math';
import { decodeApproveData, encodeApproveQueryData, isERC20TokenApprove } from '@/chains/ethereum/callData';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import { genWalletId } from '@/store/models/ids';
import { TxStatus } from '@/store/transactions/statuses';
import { selectTxsByWalletId } from '@/store/transactions/txSelectors';

export type ApproveStatus = 'approved' | 'unapproved' | 'approving';

export interface Approval {
  status: ApproveStatus;
  /** In base units. */
  allowed: BigNumber;
}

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

const NOTHING = toBN(0);

async function readApproval(allowance: Allowance, isMined = false): Promise<Approval> {
  if (!isMined && isApproving(allowance)) return { status: 'approving', allowed: NOTHING };
  const { spender, walletAddress, tokenAddress } = allowance;
  const call = { from: ADDRESS_ETH, to: tokenAddress, data: encodeApproveQueryData(spender, walletAddress) };
  const answer = await ethRpcClient.request<string>('eth_call', [call, 'latest']);
  const allowed = answer === '0x' ? NOTHING : toBN(answer);
  return { status: allowed.gt(0) ? 'approved' : 'unapproved', allowed };
}

/**
 * How much zkSync's contract may take of a token; while nobody can say, it is nothing. Once an approval is mined, its
 * own record, which may still wait, says nothing.
 */
export const getApproval = (allowance: Allowance, isMined: boolean): Promise<Approval> =>
  readApproval(allowance, isMined).catch(() => ({ status: 'unapproved', allowed: NOTHING }));

/** Tells of the first block with another status than the one shown; gives the function that ends the watch. */
export function watchApproval(
  allowance: Allowance,
  shown: Approval,
  onChange: (approval: Approval) => void,
): () => void {
  let isWatching = true;
  const stop = () => {
    isWatching = false;
    eventBus.off('block/update', check);
  };
  async function check() {
    // What couldn't be read shows with the next block.
    const approval = await readApproval(allowance).catch(() => shown);
    if (!isWatching || approval.status === shown.status) return;
    stop();
    onChange(approval);
  }
  eventBus.on('block/update', check);
  return stop;
}
