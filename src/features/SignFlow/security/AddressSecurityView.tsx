import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { shortenAddress } from '@/base/url';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from '@/features/SignFlow/steps/StepFrame';
import { type TextKey, t } from '@/i18n/translate';
import { analytics } from '@/services/analytics/analytics';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { BulletLine } from './BulletLine';
import { DefaultApproveSecurity, type SecurityNetwork } from './DefaultApproveSecurity';
import { findRisk, type Risk, type Suspects } from './findRisk';

interface Advice {
  icon: ImageSource;
  title: TextKey;
  text: TextKey;
  button: TextKey;
}

const ApproveInfo: Record<Risk['type'], Advice> = {
  normal: { icon: icon.securityNormal, title: 'risk_tip', text: 'address_is_reverted', button: 'confirm' },
  warning: { icon: icon.securityWarning, title: 'risk_tip', text: 'address_need_confirm', button: 'confirm' },
  block: { icon: icon.securityBlock, title: 'risk_tip', text: 'address_is_block', button: 'understood' },
  unknown: {
    icon: icon.securityUnknown,
    title: 'security_recommend',
    text: 'lookup_security_recommend',
    button: 'confirm',
  },
};

const advice: TextKey[] = [
  'do_not_approve_an_unverified_address',
  'maximum_tokens_controlled_by_authorized_address',
  'do_not_approve_airdrop_address',
];

interface Props {
  network: SecurityNetwork;
  /** Of whoever asks. */
  host: string;
  suspects: Suspects;
  onCancel: () => void;
  onPass: () => void;
}

/** Looks the addresses up, and asks the user when something speaks against one. */
export function AddressSecurityView(props: Props) {
  const { network, host, onCancel, onPass } = props;
  const [risk, setRisk] = useState<Risk>();
  const latest = useRef(props);
  latest.current = props;

  useEffect(() => {
    let isOpen = true;
    const { suspects, network, host: referrer } = latest.current;
    const { caip2, chainType } = network;
    void findRisk(suspects, caip2).then((found) => {
      if (!isOpen) return;
      if (!found) return latest.current.onPass();
      setRisk(found);
      const { type, spenders } = found;
      const methodType = spenders.length > 0 ? 'dapp_approve' : 'dapp_transfer';
      const request = { type, methodType, referrer };
      analytics.track('risk_alert', { chainType, caip2, ...request });
    });
    return () => {
      isOpen = false;
    };
  }, []);

  if (!risk) return <PreviewLoading handleCancel={onCancel} />;
  const { type, addresses, spenders } = risk;
  if (type === 'unknown' && spenders.length > 0) {
    return (
      <DefaultApproveSecurity network={network} spenders={spenders} onCancel={onCancel} onConfirm={onPass} />
    );
  }
  const info = ApproveInfo[type];
  return (
    <StepFrame
      header={{ title: t(info.title), left: getLeaveControl(0, onCancel) }}
      footer={<SignFlowConfirmButton title={t(info.button)} onPress={type === 'block' ? onCancel : onPass} />}
    >
      <View style={styles.top}>
        <Image source={info.icon} style={styles.icon} />
        <Text style={styles.text}>{t(info.text)}</Text>
      </View>
      {type === 'unknown' ? (
        advice.map((key) => (
          <BulletLine key={key} text={t(key)} style={styles.advice} textStyle={styles.adviceText} />
        ))
      ) : (
        <>
          <Text style={styles.address}>{addresses.join('\n')}</Text>
          <Text style={styles.source}>
            {t('source_of_request')} {shortenAddress(host) || '-'}
          </Text>
        </>
      )}
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  top: { alignItems: 'center', paddingBottom: 16 },
  icon: { width: 72, height: 72, marginBottom: 12 },
  text: { color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  advice: { marginBottom: 8 },
  adviceText: { color: color.t4, fontSize: 14, lineHeight: 20 },
  address: {
    padding: 12,
    borderRadius: 6,
    backgroundColor: color.t9,
    color: color.t2,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
  },
  source: { marginTop: 12, color: color.t4, fontSize: 12, lineHeight: 17, textAlign: 'center' },
});
