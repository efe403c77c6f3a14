import { useState } from 'react';
import { ScrollView, Text } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { ellipsis, spellOutMarks } from '@/base/text';
import { convertHexToText } from '@/chains/ethereum/callData';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import { StyleSheet } from '@/ui/style';
import { isTypedDataMethod } from '@/wallet/signer/seal';
import { DAppInfoCard } from './DAppInfoCard';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { Warning } from './Warning';

const SHOWN_LENGTH = 400;
const UNREADABLE = '\ufffd';
const HASH = /^(0x)?[\da-f]{64}$/i;

/** Text without "0x" is signed as it is, and bytes that are no text can only be shown as they are. */
function toMessageText(message: string, isHex: unknown): string {
  const isBytes = isHex || /^0x([\da-fA-F]{2})+$/.test(message);
  const text = isBytes ? convertHexToText(message) : message;
  return text.includes(UNREADABLE) ? message : text;
}

/** Web addresses take every second place. */
const splitLinks = (text: string) => text.split(/(https?:\/\/[^\s<>"']*[^\s<>"'.,;:!?)\]}])/i);

export function PreviewPersonalSign(preview: PreviewProps) {
  const { chainType, address = '', message = '', isHex, signMethod, dappLogo, dappUrl, dappName } = preview;
  const [isWhole, setIsWhole] = useState(false);
  const text = spellOutMarks(toMessageText(message, isHex));
  // A cold device gets no more of typed data; the same could stand for a payment.
  const isHashAlone = isTypedDataMethod(signMethod as string | undefined) && HASH.test(message);
  const isCut = !isWhole && text.length > SHOWN_LENGTH;
  // One that is cut would lead elsewhere.
  const links = splitLinks(text).filter((_part, index) => index % 2 === 1);

  return (
    <PreviewFrame title={t('message_sign')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} desc={dappName} />
      <MessageBlock label={t('address')}>
        <Text style={blockText.plain}>{toChecksumAddress(address, chainType)}</Text>
      </MessageBlock>
      <MessageBlock label={t('message')}>
        <ScrollView nestedScrollEnabled style={styles.message}>
          <Text style={blockText.plain}>
            {splitLinks(isCut ? ellipsis(text, SHOWN_LENGTH) : text).map((part, index) =>
              links.includes(part) ? (
                <Text
                  // biome-ignore lint/suspicious/noArrayIndexKey: the same address can stand there twice
                  key={`${index} ${part}`}
                  accessibilityRole="link"
                  style={blockText.link}
                  onPress={() => toPostView(part, '')}
                >
                  {part}
                </Text>
              ) : (
                part
              ),
            )}
          </Text>
        </ScrollView>
        {isCut ? (
          <Text
            accessibilityRole="button"
            style={[blockText.link, styles.more]}
            onPress={() => setIsWhole(true)}
          >
            {t('unfold')}
          </Text>
        ) : null}
      </MessageBlock>
      {isHashAlone ? <Warning text={t('sign_scanned_hash_warning')} /> : null}
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  message: { flexGrow: 0, maxHeight: 200 },
  more: { marginTop: 8 },
});
