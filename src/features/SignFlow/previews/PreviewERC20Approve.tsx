import { encodeApproveData } from '@/chains/ethereum/callData';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { askAllowance } from '@/features/SignFlow/steps/askAllowance';
import { t } from '@/i18n/translate';
import { findRights, type Right } from '@/wallet/signer/facts/facts';
import { ApproveFrame } from './ApproveFrame';
import type { ApproveRow } from './ApproveRowList';
import { DAppInfoCard } from './DAppInfoCard';
import { describeToldToken, formatAllowance } from './describeDeed';
import { ForeignWords } from './ForeignWords';
import { describeEthereumFee } from './fees';
import { RefusedRequest } from './RefusedRequest';

function Content({ preview, right }: { preview: PreviewProps; right: Right }) {
  const { chainType, facts, onChangeData } = preview;
  const { holder, asset, change, isEnd = false } = right;
  const { symbol, decimal, contract } = asset;
  const token = describeToldToken(right);
  const fee = describeEthereumFee(preview, { chainType, symbol, address: contract });
  const rows: ApproveRow[] = [
    { key: t('allowance_address'), value: holder },
    {
      key: t('allowance_amount'),
      value: formatAllowance(right),
      isEditable: !isEnd && !change && Boolean(decimal),
      onPress: () =>
        askAllowance(decimal ?? 0, (amount) => onChangeData?.(encodeApproveData(holder, amount))),
    },
    ...(token ? [{ key: t('contract'), value: token }] : []),
    { key: t('miner_fee'), value: fee.value, onlyPress: Boolean(fee.onPress), onPress: fee.onPress },
  ];
  return (
    <ApproveFrame
      preview={preview}
      isCancel={isEnd}
      asker={<DAppInfoCard mini logo={preview.logo} url={preview.dappUrl} />}
      description={t(isEnd ? 'request_cancel_$token_allowance' : 'request_$token_allowance', {
        token: symbol,
      })}
      rows={rows}
      others={facts?.deeds.filter((deed) => deed !== right) ?? []}
    >
      {preview.isForeign ? <ForeignWords name={preview.dappName} purpose={preview.orderInfo} /> : null}
    </ApproveFrame>
  );
}

/** Who may spend how much of a token from now on. */
export function PreviewERC20Approve(preview: PreviewProps) {
  const [right] = preview.facts ? findRights(preview.facts) : [];
  return right ? <Content preview={preview} right={right} /> : <RefusedRequest {...preview} />;
}
