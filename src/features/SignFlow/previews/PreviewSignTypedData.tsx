import { ScrollView, Text } from 'react-native';
import { textOf } from '@/base/text';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { readSignedData, type TypedData } from '@/native/keyStore/chains/typedData';
import type { NetworkRecord } from '@/store/models/types';
import { StyleSheet } from '@/ui/style';
import type { Deed } from '@/wallet/signer/facts/facts';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedRows } from './DeedRows';
import { ForeignWords } from './ForeignWords';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { Warning } from './Warning';

/** The signature holds on the chain that it names, wherever the wallet is. */
function findNetwork(chainId?: number): NetworkRecord | undefined {
  if (chainId === undefined) return undefined;
  return findEthereumNetwork(chainId) ?? ({ chainName: `Chain ID ${chainId}` } as NetworkRecord);
}

/** Typed data: what they allow stands above their text. Data that nobody can read are signed by their hash alone. */
export function PreviewSignTypedData(preview: PreviewProps) {
  const { address, chainType, facts, dappLogo, dappUrl, dappName } = preview;
  const typedData = preview.typedData as TypedData | undefined;
  const deeds = facts?.deeds ?? [];
  const message = deeds.find((deed) => deed.kind === 'message');
  const { domain } = typedData && message ? readSignedData(typedData) : {};
  const network = findNetwork(facts?.chainId) ?? preview.currentNetwork;
  const contract = textOf(domain?.verifyingContract);
  const text = (
    <>
      {message ? (
        <MessageBlock label={t('message')}>
          <ScrollView horizontal>
            <ScrollView nestedScrollEnabled style={styles.message}>
              <Text style={blockText.plain}>{message.text}</Text>
            </ScrollView>
          </ScrollView>
        </MessageBlock>
      ) : null}
      <ForeignWords name={dappName ?? domain?.name} />
    </>
  );
  // Where the wallet can't read all of it, such as the order that a permit is for, the text alone tells what is signed.
  const hasOrder = Boolean(message?.named?.length) && deeds.some(({ kind }) => kind === 'right');
  const isOpen = (deed: Deed) =>
    ['call', 'blind'].includes(deed.kind) || (deed.kind === 'trade' && deed.bought.length === 0);
  const isRead = deeds.length > 1 && !hasOrder && !deeds.some(isOpen);
  return (
    <PreviewFrame
      title={t('message_sign')}
      preview={{ ...preview, currentNetwork: network }}
      appendix={isRead && text}
    >
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      {message?.warning ? <Warning text={t(message.warning)} /> : null}
      {deeds.map((deed, index) =>
        deed.kind === 'message' ? null : (
          // biome-ignore lint/suspicious/noArrayIndexKey: deeds have their places
          <DeedRows key={index} deed={deed} chainType={chainType} />
        ),
      )}
      <MessageBlock label={t('address')}>
        <Text style={blockText.plain}>{address}</Text>
      </MessageBlock>
      {contract ? (
        <MessageBlock label={t('contract')}>
          <Text style={blockText.plain}>{contract}</Text>
        </MessageBlock>
      ) : null}
      {!isRead && text}
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({ message: { flexGrow: 0, maxHeight: 200 } });
