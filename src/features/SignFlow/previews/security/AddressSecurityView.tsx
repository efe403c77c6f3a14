/*
 * Looks up the risk of a receiver or spender and shows a sheet only when the lookup returns a
 * type. The effect starts the lookup, and a loading step stands in until it ends. No finding calls
 * onPass at once; a finding is kept in state, reported to analytics and drawn as a warning. An
 * approval to an unknown address gets a sheet of its own, and the other findings take icon, texts
 * and button from one table.
 */
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from '@/features/SignFlow/steps/StepFrame';
import { t } from '@/i18n/translate';
import { analytics } from '@/services/analytics/analytics';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { BulletLine } from './BulletLine';
import { DefaultApproveSecurity, type SecurityNetwork } from './DefaultApproveSecurity';
import { getSecurityType, SecurityType } from './securityType';

/**
 * Indexed by the SecurityType that was found, so its keys must match the values of that type. The
 * texts are translation keys, not words to show.
 */
const ApproveInfo = {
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

/**
 * Shown for an unknown address in place of the address and its source. Approvals of that type
 * leave earlier, so only transfers get here.
 */
const advice = [
  'do_not_approve_an_unverified_address',
  'maximum_tokens_controlled_by_authorized_address',
  'do_not_approve_airdrop_address',
];

export interface SecurityViewProps {
  network: SecurityNetwork;
  methodType: 'dapp_transfer' | 'dapp_approve';
  dappUrl: string;
  /** The receiver or the spender. */
  address: string;
  /** An address that is not on the whitelist counts as unknown. */
  hasWhitelist: boolean;
  onCancel: () => void;
  /**
   * Called without a press when the lookup finds nothing, and otherwise by the confirming button.
   */
  onPass: () => void;
}

/** Looks the address up, and asks the user when something speaks against it. */
export function AddressSecurityView(props: SecurityViewProps) {
  const { network, methodType, dappUrl, address, hasWhitelist, onCancel, onPass } = props;
  // Undefined as long as nothing has been found, which is what keeps the loading step on screen.
  const [type, setType] = useState<SecurityType>();
  // Holds the newest props for the effect. The caller may pass a new onPass at each render; as a
  // dependency it would start the lookup again every time, and without the ref an outdated one
  // could be called.
  const latest = useRef(props);
  latest.current = props;

  useEffect(() => {
    // Belongs to this run of the effect alone. The cleanup clears it, so an answer for an earlier
    // address, or one that comes after unmounting, neither passes nor warns.
    let isOpen = true;
    const { caip2, chainType } = network;
    void getSecurityType({ address, caip2 }, hasWhitelist).then((found) => {
      if (!isOpen) return;
      // The type stays unset here, so the loading step remains until the parent replaces this
      // view.
      if (!found) return latest.current.onPass();
      setType(found);
      const request = { type: found, methodType, to: address, referrer: dappUrl };
      analytics.track('risk_alert', { chainType, caip2, ...request });
    });
    return () => {
      isOpen = false;
    };
  }, [network, address, hasWhitelist, methodType, dappUrl]);

  if (!type) return <PreviewLoading handleCancel={onCancel} />;
  // Must come before the table lookup, which has an entry for unknown too and would draw the
  // general sheet.
  if (methodType === 'dapp_approve' && type === SecurityType.unknown) {
    return (
      <DefaultApproveSecurity network={network} address={address} onCancel={onCancel} onConfirm={onPass} />
    );
  }
  // For a blocked address the button reads as understood and cancels, so this sheet offers no way
  // to go on.
  const info = ApproveInfo[type];
  return (
    <StepFrame
      header={{ title: t(info.title), left: getLeaveControl(0, onCancel) }}
      footer={
        <SignFlowConfirmButton
          title={t(info.button)}
          onPress={type === SecurityType.block ? onCancel : onPass}
        />
      }
    >
      <View style={styles.top}>
        <Image source={info.icon} style={styles.icon} />
        <Text style={styles.text}>{t(info.text)}</Text>
      </View>
      {type === SecurityType.unknown ? (
        advice.map((key) => (
          <BulletLine key={key} text={t(key)} style={styles.advice} textStyle={styles.adviceText} />
        ))
      ) : (
        <>
          <Text style={styles.address}>{address}</Text>
          <Text style={styles.source}>
            {t('source_of_request')} {dappUrl}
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
