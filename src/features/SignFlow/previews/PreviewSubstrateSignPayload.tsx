import { Text, View } from 'react-native';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { formatAmount } from '@/wallet/signer/facts/facts';
import { DAppInfoCard } from './DAppInfoCard';
import { ForeignWords } from './ForeignWords';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { Warning } from './Warning';

/** A call on Kusama or Polkadot that a page asks to sign. */
export function PreviewSubstrateSignPayload(preview: PreviewProps) {
  const { from, facts, dappLogo, dappUrl, dappName } = preview;
  const [call] = facts?.deeds ?? [];
  const tip = facts?.fee;
  const warning =
    call?.kind === 'blind'
      ? 'sign_hash_warning'
      : call?.kind === 'action' && call.holders && 'sign_handover_warning';
  return (
    <PreviewFrame title={t('pay_detail')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      {warning ? <Warning text={t(warning)} /> : null}
      <MessageBlock label={t('address')}>
        <Text style={blockText.plain}>{from}</Text>
      </MessageBlock>
      {tip ? (
        <MessageBlock label={t('tip_amount')}>
          <Text style={blockText.plain}>{`${formatAmount(tip.asset, tip.amount)} ${tip.asset.symbol}`}</Text>
        </MessageBlock>
      ) : null}
      <MessageBlock label={t('sign_message')}>
        {call?.kind === 'blind' ? <Text style={blockText.plain}>{call.data}</Text> : null}
        {call?.kind === 'action'
          ? call.rows.map(([label, text]) => (
              <View key={label} style={styles.node}>
                <Text style={styles.label}>{label}</Text>
                <Text style={blockText.plain}>{text}</Text>
              </View>
            ))
          : null}
      </MessageBlock>
      <ForeignWords name={dappName} />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  node: { marginBottom: 12 },
  label: { color: color.t4, fontSize: 12, lineHeight: 17 },
});
