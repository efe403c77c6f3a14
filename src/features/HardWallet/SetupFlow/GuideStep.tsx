/*
 * Shows what the user has to do on the device and looks at the outcome only when the button is
 * pressed. The check connects, reads the lifecycle state through deviceQueue and then branches:
 * 'ready' first opens a warning about the mnemonic, and closing that leads on, while another state
 * goes to onSuccess directly. A check that ends after the page was left changes nothing in the
 * flow.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { DottedLine } from '@/features/Common/pageParts';
import { getLifecycle, handleConnect } from '@/features/HardWallet/connection';
import { deviceQueue } from '@/features/HardWallet/deviceQueue';
import { alertError } from '@/features/HardWallet/gate';
import { DevicePageHeader, DeviceTipLine } from '@/features/HardWallet/pageParts';
import { t } from '@/i18n/translate';
import { Toast } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import type { StepProps } from './BindingStep';
import { SetupInfoModal } from './SetupInfoModal';

interface SetupStep {
  /**
   * Shown in the circle and used as the React key, so it must differ between steps.
   */
  num: number;
  title: string;
  lines: string[];
}

const SetupStepList = ({ steps }: { steps: SetupStep[] }) => (
  <>
    {steps.map(({ num, title, lines }) => (
      <View key={num} style={styles.step}>
        <View style={styles.number}>
          <Text style={styles.numberText}>{num}</Text>
        </View>
        <View style={styles.texts}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          {lines.map((line) => (
            <DottedLine key={line}>{line}</DottedLine>
          ))}
        </View>
      </View>
    ))}
  </>
);

/**
 * A function, so that the texts are looked up when the page renders and not once when the module
 * loads.
 */
const getSteps = (): SetupStep[] => [
  {
    num: 1,
    title: t('set_the_pin_code'),
    lines: [
      t('pin_code_used_to_unlock_torvi'),
      t('set_the_complex_pin_code'),
      t('please_do_not_enter_the_same_or_continuous_digital'),
    ],
  },
  {
    num: 2,
    title: t('create_wallet'),
    lines: [
      t('mnemonic_used_to_control_wallet'),
      t('mnemonic_used_to_generate_restore_wallet'),
      t('create_restore_wallet_need_about_2_minutes'),
    ],
  },
];

/** Tells what the user does on the device itself, and goes on when that is done. */
export function GuideStep({ device, onSuccess }: StepProps) {
  const [isLoading, setIsLoading] = useState(false);
  const [isWarning, setIsWarning] = useState(false);
  const isGone = useRef(false);
  useEffect(() => {
    // The ref outlives the cleanup when React runs the effect twice in development; without this
    // line the page would then count as left.
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  const next = async () => {
    // Drops a press while a check is running, and also while the warning is open, since isLoading
    // stays true until finish.
    if (isLoading) return;
    setIsLoading(true);
    Toast.loading(t('connecting'));
    try {
      const state = await deviceQueue.run(async () => {
        await handleConnect(device);
        return getLifecycle();
      });
      await Toast.hide();
      // Both the device and the hiding of the toast take time, in which the user may have left the
      // page.
      if (isGone.current) return;
      if (state === 'ready') {
        setIsWarning(true);
        return;
      }
      // If the device is still 'activated', the flow is given the status it already has: the page
      // stays, and the button can be pressed for another check.
      setIsLoading(false);
      onSuccess(state);
    } catch (error) {
      setIsLoading(false);
      await Toast.hide();
      if (!isGone.current) alertError(error);
    }
  };

  // Runs for the button and for a dismissal alike. The literal 'ready' holds because next opens
  // the window for that state alone.
  const finish = () => {
    setIsWarning(false);
    setIsLoading(false);
    onSuccess('ready');
  };

  return (
    <View style={styles.page}>
      <ScrollView style={styles.page} contentContainerStyle={styles.body}>
        <DevicePageHeader title={t('torvi_setting')} description={t('continue_to_the_following')} />
        <SetupStepList steps={getSteps()} />
        <DeviceTipLine text={t('recommend_select_create_wallet_tip')} />
      </ScrollView>
      <PrimaryActionButton testID="next" title={t('next')} loading={isLoading} onPress={next} />
      <SetupInfoModal
        visible={isWarning}
        icon={icon.securityNormal}
        title={t('security_warning')}
        lines={[
          t('mnemonic_used_to_generate_restore_wallet'),
          t('please_be_sure_to_backup'),
          t('please_do_not_leak_mnemonic'),
          t('please_do_not_lose_mnemonic'),
        ]}
        onPress={finish}
      />
    </View>
  );
}

/**
 * The number's radius of 12 is half its side of 24, which makes it a circle; change them together.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  body: { paddingHorizontal: 20, paddingBottom: 20 },
  step: { flexDirection: 'row', marginBottom: 24 },
  number: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: color.main,
  },
  numberText: { color: color.white, fontSize: 13, fontWeight: '600' },
  texts: { flex: 1, marginLeft: 12 },
  title: { color: color.t2, fontSize: 16, lineHeight: 24, fontWeight: '500' },
});
