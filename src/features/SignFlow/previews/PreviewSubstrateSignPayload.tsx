import { ScrollView, Text, View } from 'react-native';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import type { DecodedMethod } from '@/chains/substrate/client';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getSigned } from '@/features/SignFlow/previews/coin';
import { t } from '@/i18n/translate';
import { LottieLoading } from '@/ui/buttons/LottieLoading';
import { color, StyleSheet } from '@/ui/style';
import { DAppInfoCard } from './DAppInfoCard';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { RefusedRequest } from './RefusedRequest';
import { useReading } from './useReading';

function formatMethod({ sectionName, methodName, meta }: DecodedMethod['method']): string {
  const names = meta ? `(${meta.args.map(({ name }) => name).join(', ')})` : '';
  return `${sectionName}.${methodName}${names}`;
}

/** It is paid on top of the fee, in whatever height a page asks for. */
function formatTip(tip: Numeric, chainType: 'KUSAMA' | 'POLKADOT'): string {
  const { decimal, symbol } = DEFAULT_TOKEN_LIST[chainType];
  return `${fromDecimalToUnit(tip, decimal).toFixed()} ${symbol}`;
}

/** The assembly service reads the call; an answer in another form counts as none. */
async function readCall(chainType: 'KUSAMA' | 'POLKADOT', method: string) {
  const decoded = await chainClients[chainType].decodeMethod({ chainType, method });
  if (!decoded.args || !decoded.method) return undefined;
  return { method: formatMethod(decoded.method), args: JSON.stringify(decoded.args, null, 2) };
}

const Node = ({ label, text }: { label: string; text: string }) => (
  <View style={styles.node}>
    <Text style={styles.label}>{label}</Text>
    <Text style={blockText.plain}>{text}</Text>
  </View>
);

/** A call on Kusama or Polkadot that a page asks to sign. */
export function PreviewSubstrateSignPayload(preview: PreviewProps) {
  const { from, dappLogo, dappUrl, dappName } = preview;
  const chainType = preview.chainType === 'KUSAMA' ? 'KUSAMA' : 'POLKADOT';
  const { method: signed, tip } = getSigned(preview);
  const method = String(signed ?? '');
  const { isDone, result: call } = useReading(() => readCall(chainType, method));

  if (preview.method !== undefined && preview.method !== signed) return <RefusedRequest {...preview} />;

  const renderCall = () => {
    if (!isDone) return <LottieLoading style={styles.loading} />;
    if (!call) return <Text style={blockText.plain}>{method}</Text>;
    return (
      <>
        <Node label="method" text={call.method} />
        <Node label="args" text={call.args} />
      </>
    );
  };
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} desc={dappName} />
      <MessageBlock label={t('address')}>
        <Text style={blockText.plain}>{from}</Text>
      </MessageBlock>
      {toBN(tip as Numeric).gt(0) ? (
        <MessageBlock label={t('tip_amount')}>
          <Text style={blockText.plain}>{formatTip(tip as Numeric, chainType)}</Text>
        </MessageBlock>
      ) : null}
      <MessageBlock label={t('sign_message')} style={styles.block} boxStyle={styles.box}>
        <ScrollView horizontal contentContainerStyle={styles.content}>
          <ScrollView nestedScrollEnabled>{renderCall()}</ScrollView>
        </ScrollView>
      </MessageBlock>
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  // Takes what the full screen leaves, and on a small one scrolls with the page.
  block: { flexGrow: 1, flexShrink: 0, flexBasis: 120 },
  box: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minHeight: 80 },
  content: { flexGrow: 1 },
  loading: { alignSelf: 'center' },
  node: { marginBottom: 12 },
  label: { color: color.t4, fontSize: 12, lineHeight: 17 },
});
