import { isolateText, textOf } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { StyleSheet } from '@/ui/style';
import { DAppInfoCard } from './DAppInfoCard';
import { DeedPanel } from './DeedPanel';
import { ForeignWords } from './ForeignWords';
import { PreviewFrame } from './PreviewFrame';

/** EOS actions, or a message that a site asks to sign. */
export function PreviewEosAction(preview: PreviewProps) {
  const { facts = { deeds: [] }, protocol, dappName, dappIcon, dappUrl, dappLogo, from } = preview;
  /** Where the signature goes. */
  const loginUrl = isolateText(textOf(preview.loginUrl));
  return (
    <PreviewFrame title={protocol || t('sign_eos_action')} preview={preview}>
      <DAppInfoCard mini logo={dappLogo} url={dappUrl} />
      {!dappUrl && dappName && dappIcon ? <Image source={{ uri: dappIcon }} style={styles.icon} /> : null}
      <DeedPanel facts={facts} chainType={preview.chainType} messageTitle={protocol ? 'login' : 'sign'} />
      {loginUrl ? (
        <>
          <RowLabel label={t('wallet')} value={from} />
          <RowLabel label={t('domain')} value={loginUrl} numberOfLines={2} />
        </>
      ) : null}
      <ForeignWords name={dappName} purpose={preview.orderInfo} />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  icon: { alignSelf: 'center', width: 40, height: 40, borderRadius: 8, marginBottom: 8 },
});
