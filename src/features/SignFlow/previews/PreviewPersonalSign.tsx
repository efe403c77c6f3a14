import { ScrollView, Text } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { getHostFromUrl } from '@/base/url';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import { StyleSheet } from '@/ui/style';
import { DAppInfoCard } from './DAppInfoCard';
import { ForeignWords } from './ForeignWords';
import { blockText, MessageBlock } from './MessageBlock';
import { PreviewFrame } from './PreviewFrame';
import { Warning } from './Warning';

/** Web addresses take every second place. */
const splitLinks = (text: string) => text.split(/(https?:\/\/[^\s<>"']*[^\s<>"'.,;:!?)\]}])/i);

/** How messages begin that log in at a site, as EIP-4361 has it. */
const LOGIN = /^([a-z][a-z\d+.-]*:\/\/)?(\S+) wants you to sign in with your Ethereum account:/i;

/** Whoever has a login for another site could use the account there. */
function isForeignLogin(text: string, asker: string | undefined): boolean {
  const site = getHostFromUrl(`https://${LOGIN.exec(text)?.[2] ?? ''}`).replace(/^www\./, '');
  // A peer of WalletConnect that names no web address is "-".
  const host = asker === '-' ? '' : getHostFromUrl(asker);
  const isWithin = (one: string, other: string) => `.${one}`.endsWith(`.${other}`);
  return Boolean(site && host) && !isWithin(site, host) && !isWithin(host, site);
}

export function PreviewPersonalSign(preview: PreviewProps) {
  const { chainType, address = '', facts, dappLogo, dappUrl, dappName } = preview;
  const [deed] = facts?.deeds ?? [];
  const { text, warning } =
    deed?.kind === 'message' ? deed : { text: deed?.kind === 'blind' ? deed.data : '' };

  return (
    <PreviewFrame title={t('message_sign')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      {warning ? <Warning text={t(warning)} /> : null}
      {isForeignLogin(text, dappUrl) ? <Warning text={t('sign_foreign_login_warning')} /> : null}
      {deed?.kind === 'blind' ? (
        <Warning text={t(preview.isForeign ? 'sign_hash_warning' : 'sign_scanned_hash_warning')} />
      ) : null}
      <MessageBlock label={t('address')}>
        <Text style={blockText.plain}>{toChecksumAddress(address, chainType)}</Text>
      </MessageBlock>
      <MessageBlock label={t('message')}>
        <ScrollView nestedScrollEnabled style={styles.message}>
          <Text style={blockText.plain}>
            {splitLinks(text).map((part, index) =>
              index % 2 === 1 ? (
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
      </MessageBlock>
      <ForeignWords name={dappName} />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({ message: { flexGrow: 0, maxHeight: 200 } });
