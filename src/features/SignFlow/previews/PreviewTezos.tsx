import { Text } from 'react-native';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type ParsedOperation, parseOperations } from '@/chains/tezos/parsing';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getSigned } from '@/features/SignFlow/previews/coin';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { t, tt } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { type ActionGroup, ActionPanel } from './ActionPanel';
import { DAppInfoCard } from './DAppInfoCard';
import { PreviewFrame } from './PreviewFrame';

/** What a page can say of its request, by the text of each label. */
export const PreviewTezosMessageTypeWithI18N = {
  delegationName: 'tezos_delegation_name',
  delegationAddress: 'tezos_delegation_address',
  undelegateName: 'tezos_undelegate_name',
  undelegateAddress: 'tezos_undelegate_address',
  amount: 'amount',
  fee: 'fee',
  delegation: 'delegation',
  undelegate: 'msg_undelegate',
} as const;

interface Message {
  type: string;
  value?: unknown;
}

const getLabel = (type: unknown) =>
  tt(PreviewTezosMessageTypeWithI18N[type as keyof typeof PreviewTezosMessageTypeWithI18N] ?? type ?? '');

const { symbol, decimal } = DEFAULT_TOKEN_LIST.TEZOS;
const formatMutez = (amount: string) => `${fromDecimalToUnit(amount, decimal).toFixed()} ${symbol}`;

function getKind({ kind, delegate }: ParsedOperation): string {
  if (kind === 'delegation') return t(delegate ? 'delegation' : 'msg_undelegate');
  return t(kind === 'transaction' ? 'transfer' : 'tezos_reveal');
}

function describeOperation(operation: ParsedOperation): ActionGroup {
  const { amount, destination, delegate, entrypoint, parameters, fee } = operation;
  const rows: [string, string | undefined][] = [
    [t('amount'), amount && formatMutez(amount)],
    [t('payee_address'), destination],
    [t('tezos_delegation_address'), delegate],
    [t('method'), entrypoint],
    [t('data'), parameters],
    [t('miner_fee'), formatMutez(fee)],
  ];
  return { title: getKind(operation), rows: rows.filter(([, value]) => value) };
}

/** What the signed bytes say; as they are where they can't be read. */
function describeBytes(bytes: string): ActionGroup[] {
  try {
    return parseOperations(bytes).map(describeOperation);
  } catch {
    return [{ title: '', rows: [[t('data'), bytes]] }];
  }
}

/** The page's own words about its operations, and below them what is signed. */
export function PreviewTezos(preview: PreviewProps) {
  const header = (preview.messageHeader ?? {}) as { name?: string; fee?: unknown };
  const messages = (preview.messages ?? []) as Message[];
  const { operationBytes } = getSigned(preview);
  const told = {
    title: getLabel(header.name),
    rows: messages.map(({ type, value }): [string, unknown] => [getLabel(type), value]),
  };
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <DAppInfoCard mini logo={preview.dappLogo} url={preview.dappUrl} desc={preview.dappName} />
      <ActionPanel groups={[told]} isRightAligned>
        <RowLabel label={t('fee')} value={String(header.fee ?? '')} isRightAligned />
      </ActionPanel>
      <Text accessibilityRole="header" style={styles.title}>
        {t('sign_detail')}
      </Text>
      <ActionPanel groups={describeBytes(String(operationBytes ?? ''))} isRightAligned />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  title: { marginTop: 20, color: color.t4, fontSize: 13, lineHeight: 18 },
});
