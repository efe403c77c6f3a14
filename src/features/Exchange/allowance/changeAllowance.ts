import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { toastInfo } from '@/features/Exchange/rules/toastInfo';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { showAlert } from '@/ui/dialog/showAlert';
import { createAllowancePending, describePending } from './allowancePendings';
import { getSpender, UNLIMITED_ALLOWANCE_IN_BASE_UNITS } from './approval';
import { type AllowanceToken, getClosedAllowance } from './readAllowance';
import { getPreviewParams, showTransactionSignFlow } from './signTransaction';

interface AllowanceRequest {
  protocol: string;
  token: AllowanceToken;
  /** Opens the allowance, else closes it. */
  enable: boolean;
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
}

interface Callbacks {
  beforeSign?: () => void;
  sendCallback?: (hash: string) => void;
  errorCallback?: (message: string) => void;
}

const getApprovedAmount = ({ token, enable }: AllowanceRequest) =>
  enable ? UNLIMITED_ALLOWANCE_IN_BASE_UNITS : getClosedAllowance(token);

const getMessage = (error: unknown): string =>
  (error as Error | undefined)?.message || JSON.stringify(error) || String(error);

/** Never rejects: the outcome reaches the callbacks. */
export async function changeAllowance(
  request: AllowanceRequest,
  { beforeSign, sendCallback, errorCallback }: Callbacks = {},
): Promise<void> {
  const { protocol, token, enable, currentWallet, currentNetwork } = request;
  const { contractAddress } = token;
  try {
    const preview = await getPreviewParams({
      chainType: currentWallet.chainType,
      contractAddress: ADDRESS_ETH,
      from: currentWallet.address,
      to: contractAddress,
      amount: '0',
      data: encodeApproveData(getSpender(), getApprovedAmount(request)),
      currentWallet,
      currentNetwork,
    });
    const walletAddress = preview.from.toLowerCase();

    const recordChange = (hash: string) => {
      const change = { walletAddress, contractAddress, protocol };
      const operateType = enable ? 'open' : 'close';
      dispatch(createAllowancePending({ ...change, tx: hash, operateType }));
      eventBus.emit('Allowance/change', { ...change, pendingTx: hash, enough: !enable });
      sendCallback?.(hash);
    };
    beforeSign?.();
    const options = { mode: 'allowance', sendCallback: recordChange };
    // Rejects only while another request is being signed: its sheet is what the user sees.
    showTransactionSignFlow({ ...preview, from: walletAddress }, options).catch(() => undefined);
  } catch (error) {
    const message = getMessage(error);
    errorCallback?.(message);
    showAlert(null, message);
  }
}

/** Tells that a change is on its way. */
export function showPendingNotice({ symbol }: Pick<AllowanceToken, 'symbol'>, enough: boolean): void {
  toastInfo(describePending(symbol, enough));
}
