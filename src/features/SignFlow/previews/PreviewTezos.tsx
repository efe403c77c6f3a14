import { Text } from 'react-native';
import { isolateText } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { type TextKey, t, tt } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedPanel } from './DeedPanel';
import { ForeignWords } from './ForeignWords';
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
} as const satisfies Record<string, TextKey>;

/** A page could write its own label. */
const MAX_LABEL = 40;

interface Message {
  type: string;
  value?: unknown;
}

const getLabel = (type: unknown) =>
  tt(PreviewTezosMessageTypeWithI18N[type as keyof typeof PreviewTezosMessageTypeWithI18N] ?? type ?? '');

/** What is signed, and below it the page's own words about it. */
export function PreviewTezos(preview: PreviewProps) {
  const { facts = { deeds: [] }, dappLogo, dappUrl, dappName } = preview;
  const header = (preview.messageHeader ?? {}) as { name?: string; fee?: unknown };
  const messages = (preview.messages ?? []) as Message[];
  const words = [
    ...messages.map(({ type, value }) => [getLabel(type), value]),
    ...(header.fee === undefined ? [] : [[t('fee'), header.fee]]),
  ];
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      <DeedPanel facts={facts} chainType={preview.chainType} isRightAligned />
      {words.length > 0 ? (
        <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
          {isolateText(String(getLabel(header.name)))}
        </Text>
      ) : null}
      {words.map(([label, value], index) => (
        <RowLabel
          // biome-ignore lint/suspicious/noArrayIndexKey: the page's rows stay where they are
          key={index}
          label={isolateText(String(label)).slice(0, MAX_LABEL)}
          value={isolateText(String(value ?? ''))}
          numberOfLines={2}
          isRightAligned
        />
      ))}
      <ForeignWords name={dappName} />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  title: { marginTop: 20, color: color.t4, fontSize: 13, lineHeight: 18 },
});
