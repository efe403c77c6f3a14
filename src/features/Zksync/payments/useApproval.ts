import { useEffect, useRef, useState } from 'react';
import { ADDRESS_ETH } from '@/base/constants';
import { type BigNumber, toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { getMatchdErrorMessage } from '@/features/Zksync/failures';
import { SyncWalletWrapper } from '@/features/Zksync/SyncWalletWrapper';
import { tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { type Approval, type ApproveStatus, getApproval, watchApproval } from './approveStatus';

export type ShownStatus = ApproveStatus | 'unchecked' | 'justApproved';

interface Shown extends Omit<Approval, 'status'> {
  status: ShownStatus;
}

const NOTHING = toBN(0);

/** Whether zkSync's contract may take this amount of the token, in base units, and the way to allow it. */
export function useApproval(
  wallet: WalletRecord,
  token: ZksyncToken,
  network: NetworkRecord,
  amount: BigNumber,
) {
  const isEther = token.address === ADDRESS_ETH;
  const [shown, setShown] = useState<Shown>({ status: isEther ? 'approved' : 'unchecked', allowed: NOTHING });
  const stopWatch = useRef(() => {});
  const isGone = useRef(false);
  const isBusy = useRef(false);

  const getAccount = () => SyncWalletWrapper.at(wallet.address, network);

  const check = useRef(async (isMined = false) => {
    const account = await getAccount();
    const allowance = {
      chainId: account.chainId,
      walletAddress: wallet.address,
      spender: await account.getMainZkSyncContractAddress(),
      tokenAddress: token.address,
    };
    const show = ({ status, allowed }: Approval, isChange: boolean) =>
      setShown({ status: isChange && status === 'approved' ? 'justApproved' : status, allowed });
    const found = await getApproval(allowance, isMined);
    if (isGone.current) return;
    show(found, isMined);
    stopWatch.current();
    if (isMined && found.status === 'approved') return;
    stopWatch.current = watchApproval(allowance, found, (next) => show(next, true));
  }).current;

  useEffect(() => {
    isGone.current = false;
    // Without an answer the button keeps waiting.
    if (!isEther) {
      check().catch((error) => {
        if (messageOf(error) === 'invalid_contract_address') showAlert(null, tt(messageOf(error)));
      });
    }
    return () => {
      isGone.current = true;
      stopWatch.current();
    };
  }, [isEther, check]);

  /** Whether the old allowance, where the token's contract changes none, is gone and the page still there. */
  async function closeOld(account: SyncWalletWrapper): Promise<boolean> {
    const isInTheWay = shown.allowed.gt(0) && (await account.isApprovalRefused(token.address));
    if (!isInTheWay || isGone.current) return !isGone.current;
    const closing = await account.approveERC20TokenDeposits(token, NOTHING);
    const isClosed = await closing.wait().then(
      () => true,
      () => false,
    );
    if (!isClosed) await check();
    return isClosed && !isGone.current;
  }

  async function approve(): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    const report = { symbol: token.symbol, spender: '' };
    stopWatch.current();
    setShown({ status: 'approving', allowed: NOTHING });
    try {
      const account = await getAccount();
      report.spender = await account.getMainZkSyncContractAddress();
      // A contract that takes no deposit at all needs no allowance.
      const least = { tokenAddress: ADDRESS_ETH, to: wallet.address, value: '1' };
      await account.estimateDepositGas(least).catch(() => {
        throw new Error('zksync_unavailable');
      });
      if (!(await closeOld(account))) return;
      const sent = await account.approveERC20TokenDeposits(token);
      // The approval is on its way: whatever the wait meets, the chain tells what has become of it.
      await sent.wait().then(
        () => check(true),
        () => check(),
      );
      track('wallet_zksync_approve', { ...report, is_success: true });
    } catch (error) {
      // What was allowed before may still be enough for less.
      await check().catch(() => setShown({ status: 'unapproved', allowed: NOTHING }));
      if (messageOf(error) === 'user_canceled') return;
      showAlert(null, tt(getMatchdErrorMessage(error)));
      track('wallet_zksync_approve', { ...report, is_success: false });
    } finally {
      isBusy.current = false;
    }
  }

  const isAllowed = shown.status === 'approved' || shown.status === 'justApproved';
  const isShort = !isEther && isAllowed && shown.allowed.lt(amount);
  return { status: isShort ? 'unapproved' : shown.status, approve };
}
