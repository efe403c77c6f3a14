import { useEffect, useRef, useState } from 'react';
import { ADDRESS_ETH } from '@/base/constants';
import { messageOf } from '@/base/text';
import { getMatchdErrorMessage } from '@/features/Zksync/failures';
import { SyncWalletWrapper } from '@/features/Zksync/SyncWalletWrapper';
import { tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { type ApproveStatus, getApproveStatus, watchApproveStatus } from './approveStatus';

export type ShownStatus = keyof typeof ApproveStatus | 'unchecked' | 'justApproved';

/** Whether zkSync's contract may take the token, and the way to allow it. */
export function useApproval(wallet: WalletRecord, token: ZksyncToken, network: NetworkRecord) {
  const isEther = token.address === ADDRESS_ETH;
  const [status, setStatus] = useState<ShownStatus>(isEther ? 'approved' : 'unchecked');
  const stopWatch = useRef(() => {});
  const isGone = useRef(false);
  const isBusy = useRef(false);

  const getAccount = () => SyncWalletWrapper.at(wallet.address, network);

  const check = useRef(async () => {
    const account = await getAccount();
    const allowance = {
      chainId: account.chainId,
      walletAddress: wallet.address,
      spender: await account.getMainZkSyncContractAddress(),
      tokenAddress: token.address,
    };
    const found = await getApproveStatus(allowance);
    if (isGone.current) return;
    setStatus(found);
    stopWatch.current();
    stopWatch.current = watchApproveStatus(allowance, found, (next) =>
      setStatus(next === 'approved' ? 'justApproved' : next),
    );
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

  async function approve(): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    const report = { symbol: token.symbol, spender: '' };
    stopWatch.current();
    setStatus('approving');
    try {
      const account = await getAccount();
      report.spender = await account.getMainZkSyncContractAddress();
      const sent = await account.approveERC20TokenDeposits(token);
      // The approval is on its way: whatever the wait meets, the chain tells what has become of it.
      await sent.wait().then(
        () => setStatus('justApproved'),
        () => check(),
      );
      track('wallet_zksync_approve', { ...report, is_success: true });
    } catch (error) {
      setStatus('unapproved');
      if (messageOf(error) === 'user_canceled') return;
      showAlert(null, tt(getMatchdErrorMessage(error)));
      track('wallet_zksync_approve', { ...report, is_success: false });
    } finally {
      isBusy.current = false;
    }
  }

  return { status, approve };
}
