import { Text, View } from 'react-native';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getSigned } from '@/features/SignFlow/previews/coin';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { t, tt } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, StyleSheet } from '@/ui/style';
import { readSignedActions, type ToldAction } from '@/wallet/decoding/eosTransaction';
import { type ActionGroup, ActionPanel, toRows } from './ActionPanel';
import { DAppInfoCard } from './DAppInfoCard';
import { PreviewFrame } from './PreviewFrame';
import { RefusedRequest } from './RefusedRequest';
import { useReading } from './useReading';
import { Warning } from './Warning';

function DappName({ name, source }: { name?: unknown; source?: unknown }) {
  if (!name || !source) return null;
  return (
    <View style={styles.dapp}>
      <Image source={{ uri: String(source) }} style={styles.icon} />
      <Text style={styles.name}>{String(name)}</Text>
    </View>
  );
}

/** The message that is signed belongs to the picture, also where no action names it. */
function getMessageGroup({ message }: PreviewProps, told: ToldAction[]): ActionGroup[] {
  const isTold = told.some(({ data }) => Object.values(data).includes(message));
  return message && !isTold ? [{ title: t('message'), rows: [[t('data'), message]] }] : [];
}

export function PreviewEosAction(preview: PreviewProps) {
  const { protocol, dappName, dappIcon, dappUrl, dappLogo, isHex } = preview;
  const told = (preview.actions ?? []) as ToldAction[];
  const { isDone, result: signed, error } = useReading(() => readSignedActions(getSigned(preview), told));
  if (!isDone) return <PreviewLoading handleCancel={preview.handleCancel} />;
  if (error) return <RefusedRequest {...preview} />;

  const actions = (signed ?? told).map(({ name, data }, index) => ({
    title: tt(name),
    // Such a request adds what the payment is for.
    rows: toRows(protocol ? { ...told[index]?.data, ...data } : data),
  }));
  return (
    <PreviewFrame title={protocol ? String(protocol) : tt('sign_eos_action')} preview={preview}>
      <ActionPanel
        top={
          <>
            {dappUrl ? (
              <DAppInfoCard mini logo={dappLogo} url={dappUrl} desc={dappName} />
            ) : (
              <DappName name={dappName} source={dappIcon} />
            )}
            {/* The bare hash of a payment is all that its signature needs. */}
            {isHex && !signed ? <Warning text={t('sign_hash_warning')} /> : null}
          </>
        }
        groups={signed ? actions : [...actions, ...getMessageGroup(preview, told)]}
      />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  dapp: { alignItems: 'center', paddingBottom: 8 },
  icon: { width: 40, height: 40, borderRadius: 8 },
  name: { marginTop: 8, color: color.t2, fontSize: 15, lineHeight: 21, textAlign: 'center' },
});
