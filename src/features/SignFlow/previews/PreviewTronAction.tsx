import { useMemo } from 'react';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getSigned } from '@/features/SignFlow/previews/coin';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { t } from '@/i18n/translate';
import {
  type ActionEnum,
  getActionType,
  isSupportTransferType,
  type TronContract,
} from '@/wallet/decoding/decode';
import { isAllowanceType, readTransfer } from '@/wallet/decoding/tronActions';
import { isToldTruly, readContracts } from '@/wallet/decoding/tronTransaction';
import { ActionPanel, toRows } from './ActionPanel';
import { AmountLine } from './AmountLine';
import { DAppInfoCard } from './DAppInfoCard';
import { PreviewFrame } from './PreviewFrame';
import { PreviewTronApprove, type TronActionProps } from './PreviewTronApprove';
import { RefusedRequest } from './RefusedRequest';
import { useReading } from './useReading';

function PreviewOther({ preview, contracts }: { preview: PreviewProps; contracts: TronContract[] }) {
  const groups = contracts.map(({ type = '', parameter }) => ({
    title: type,
    rows: toRows(parameter?.value),
  }));
  return (
    <PreviewFrame title={t('sign_tron_action')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} desc={preview.dappName} />
      <ActionPanel groups={groups} />
    </PreviewFrame>
  );
}

function PreviewTronTransfer({ preview, value, type }: TronActionProps<ActionEnum>) {
  const { isDone, result: info } = useReading(() => readTransfer(value, type));
  if (!isDone) return <PreviewLoading handleCancel={preview.handleCancel} />;
  if (!info) return <RefusedRequest {...preview} />;

  const { to, amount, symbol, tokenId, coins } = info;
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} desc={preview.dappName} />
      <AmountLine amount={tokenId ? '0' : amount} symbol={tokenId ? 'TRX' : symbol} />
      <RowLabel
        label={t('order_info')}
        value={tokenId ? `${symbol}: #${tokenId}` : t('transfer_$symbol', { symbol })}
      />
      {coins.map((coin) => (
        <RowLabel key={coin.symbol} label={t('payment_amount')} value={`${coin.amount} ${coin.symbol}`} />
      ))}
      <RowLabel label={t('payee_address')} value={to} />
      <RowLabel label={t('payer_address')} value={preview.from} />
    </PreviewFrame>
  );
}

export interface DappInfo {
  dappUrl?: string;
  dappName?: string;
  dappLogo?: string;
}

/** What the signed bytes do; nothing when they are no transaction, or the page has told otherwise. */
function readTruth(preview: PreviewProps): TronContract[] | undefined {
  const { raw_data_hex = '' } = (getSigned(preview).rawTx ?? {}) as { raw_data_hex?: string };
  try {
    const contracts = readContracts(raw_data_hex);
    const told = (preview.actions as TronContract[] | undefined) ?? contracts;
    return contracts.length > 0 && isToldTruly(told, contracts) ? contracts : undefined;
  } catch {
    return undefined;
  }
}

/** A Tron transaction that a page has built. */
export function PreviewTronAction(props: PreviewProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: who changes the amount shows what that builds
  const contracts = useMemo(() => readTruth(props), []);
  const { dappUrl, dappName, dappLogo } = (props.dappInfo ?? {}) as DappInfo;
  const preview = { ...props, dappUrl, dappName, dappLogo };
  if (!contracts) return <RefusedRequest {...preview} />;

  const { type } = getActionType(contracts);
  const value = contracts[0]?.parameter?.value ?? {};
  if (isAllowanceType(type)) return <PreviewTronApprove preview={preview} value={value} type={type} />;
  if (isSupportTransferType(type)) return <PreviewTronTransfer preview={preview} value={value} type={type} />;
  return <PreviewOther preview={preview} contracts={contracts} />;
}
