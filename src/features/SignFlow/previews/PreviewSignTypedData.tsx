import { bytesToHex } from '@noble/hashes/utils.js';
import { useMemo } from 'react';
import { ScrollView, Text } from 'react-native';
import type { ChainId } from '@/base/caip2';
import { is } from '@/base/is';
import { spellOutMarks, textOf } from '@/base/text';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { readSignedData, type TypedData, typedDataHash } from '@/native/keyStore/chains/typedData';
import type { NetworkRecord } from '@/store/models/types';
import { StyleSheet } from '@/ui/style';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { DAppInfoCard } from './DAppInfoCard';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { RefusedRequest } from './RefusedRequest';

function getHash(typedData: unknown): string | undefined {
  try {
    return bytesToHex(typedDataHash(typeof typedData === 'string' ? typedData : JSON.stringify(typedData)));
  } catch {
    return undefined;
  }
}

/** The signature holds on the chain that it names, wherever the wallet is. */
function findNetwork(chainId: unknown): NetworkRecord | undefined {
  if (is.nil(chainId)) return undefined;
  return findEthereumNetwork(chainId as ChainId) ?? ({ chainName: `Chain ID ${chainId}` } as NetworkRecord);
}

export function PreviewSignTypedData(preview: PreviewProps) {
  const { address, message: signed, dappLogo, dappUrl } = preview;
  const typedData = preview.typedData as TypedData | undefined;
  const hash = useMemo(() => getHash(typedData), [typedData]);
  if (hash && hash !== getHash(signed)) return <RefusedRequest {...preview} />;

  const { domain, message } = hash && typedData ? readSignedData(typedData) : { message: typedData };
  const network = findNetwork(domain?.chainId) ?? preview.currentNetwork;
  const contract = textOf(domain?.verifyingContract);
  return (
    <PreviewFrame title={t('message_sign')} preview={{ ...preview, currentNetwork: network }}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} desc={domain?.name} />
      <MessageBlock label={t('address')}>
        <Text style={blockText.plain}>{address}</Text>
      </MessageBlock>
      {contract ? (
        <MessageBlock label={t('contract')}>
          <Text style={blockText.plain}>{contract}</Text>
        </MessageBlock>
      ) : null}
      <MessageBlock label={t('message')}>
        <ScrollView horizontal>
          <ScrollView nestedScrollEnabled style={styles.message}>
            <Text style={blockText.plain}>{spellOutMarks(JSON.stringify(message, null, 2) ?? '')}</Text>
          </ScrollView>
        </ScrollView>
      </MessageBlock>
      {hash ? null : (
        <MessageBlock label={t('data')}>
          <Text style={blockText.plain}>{signed}</Text>
        </MessageBlock>
      )}
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({ message: { flexGrow: 0, maxHeight: 200 } });
