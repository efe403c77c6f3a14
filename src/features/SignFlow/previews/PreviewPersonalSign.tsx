import { useState } from 'react';
import { ScrollView, Text } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { ellipsis } from '@/base/text';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import { StyleSheet } from '@/ui/style';
import { DAppInfoCard } from './DAppInfoCard';
import { ForeignWords } from './ForeignWords';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { Warning } from './Warning';

const SHOWN_LENGTH = 400;

/** Web addresses take every second place. */
const splitLinks = (text: string) => text.split(/(https?:\/\/[^\s<>"']*[^\s<>"'.,;:!?)\]}])/i);

export function PreviewPersonalSign(preview: PreviewProps) {
  const { chainType, address = '', facts, dappLogo, dappUrl, dappName } = preview;
  const [isWhole, setIsWhole] = useState(false);
  const [deed] = facts?.deeds ?? [];
  const { text, warning } =
    deed?.kind === 'message' ? deed : { text: deed?.kind === 'blind' ? deed.data : '' };
  const isCut = !isWhole && text.length > SHOWN_LENGTH;
  // One that is cut would lead elsewhere.
  const links = splitLinks(text).filter((_part, index) => index % 2 === 1);

  return (
    <PreviewFrame title={t('message_sign')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      {warning ? <Warning text={t(warning)} /> : null}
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
      {deed?.kind === 'blind' ? <Warning text={t('sign_scanned_hash_warning')} /> : null}
      <ForeignWords name={dappName} />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  message: { flexGrow: 0, maxHeight: 200 },
  more: { marginTop: 8 },
});
