import {
  APPROVE_METHOD_ID,
  DECREASE_ALLOWANCE_METHOD_ID,
  DECREASE_APPROVAL_METHOD_ID,
} from '@/base/constants';
import { toBN } from '@/base/math';
import { isolateText } from '@/base/text';
import { type DecodedApprove, decodeApproveData, encodeApproveData } from '@/chains/ethereum/callData';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getCoinPayment } from '@/features/SignFlow/previews/coin';
import { askAllowance } from '@/features/SignFlow/steps/askAllowance';
import { t } from '@/i18n/translate';
import { formatApproveValue } from '@/wallet/decoding/decode';
import { ApproveFrame } from './ApproveFrame';
import type { ApproveRow } from './ApproveRowList';
import { DAppInfoCard } from './DAppInfoCard';
import { describeEthereumFee } from './fees';
import { RefusedRequest } from './RefusedRequest';

const decreases = [DECREASE_ALLOWANCE_METHOD_ID, DECREASE_APPROVAL_METHOD_ID];

/** Only a plain approval sets the allowance; the other calls change what there is. */
function formatChange(data: string, amount: string): string {
  if (data.startsWith(APPROVE_METHOD_ID)) return amount;
  const isDecrease = decreases.some((methodId) => data.startsWith(methodId));
  return t(isDecrease ? 'decrease_$amount' : 'increase_$amount', { amount });
}

/**
 * Whether the call ends an allowance. Of a collection, whose contract has no decimals, 0 is its first piece, which the
 * spender could take from now on; and nothing more or less leaves an allowance as it is.
 */
const isEnd = ({ data, decimal }: PreviewProps, { value }: DecodedApprove) =>
  Boolean(decimal && data?.startsWith(APPROVE_METHOD_ID)) && toBN(value).isZero();

function Content({ preview, call }: { preview: PreviewProps; call: DecodedApprove }) {
  const { chainType, contractAddress, symbol, decimal, onChangeData } = preview;
  const { spenderAddress, value } = call;
  const data = preview.data ?? '';
  const isCancel = isEnd(preview, call);
  const coins = getCoinPayment(preview);
  const fee = describeEthereumFee(preview, { chainType, symbol, address: contractAddress });

  const rows: ApproveRow[] = [
    { key: t('allowance_address'), value: spenderAddress },
    {
      key: t('allowance_amount'),
      value: formatChange(data, formatApproveValue(value, symbol, decimal)),
      isEditable: !isCancel && Boolean(decimal) && data.startsWith(APPROVE_METHOD_ID),
      onPress: () =>
        askAllowance(decimal ?? 0, (amount) => onChangeData?.(encodeApproveData(spenderAddress, amount))),
    },
    ...(coins ? [{ key: t('payment_amount'), value: coins }] : []),
    { key: t('miner_fee'), value: fee.value, onlyPress: Boolean(fee.onPress), onPress: fee.onPress },
  ];
  return (
    <ApproveFrame
      preview={preview}
      isCancel={isCancel}
      asker={<DAppInfoCard mini logo={preview.logo} url={preview.dappUrl} />}
      description={t(isCancel ? 'request_cancel_$token_allowance' : 'request_$token_allowance', {
        token: isolateText(symbol || 'UNKNOWN'),
      })}
      rows={rows}
    />
  );
}

/** Who may spend how much of a token from now on. */
export function PreviewERC20Approve(preview: PreviewProps) {
  const call = decodeApproveData(preview.data);
  if (!call) return <RefusedRequest {...preview} />;
  return <Content preview={preview} call={call} />;
}
