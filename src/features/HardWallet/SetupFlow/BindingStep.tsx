/*
 * Binds the device with a code that the device displays and the user types in. Showing the page
 * asks for that display; a completed input or the button then leads to bind, which checks the
 * code, sends it to the device and stores it. A device that was unbound gets its code shown once
 * more for backup, while a rebound one moves straight to goOn, which reads the new lifecycle state
 * and hands it to onSuccess. The user can leave during a wait, so isGone is checked when the
 * answer comes.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, ScrollView, Text, View } from 'react-native';
import { messageOf } from '@/base/text';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { BackToHomeModal } from '@/features/HardWallet/BackToHomeModal';
import { bindingCodes } from '@/features/HardWallet/bindingCodes';
import { type Device, getLifecycle, handleConnect } from '@/features/HardWallet/connection';
import { deviceQueue } from '@/features/HardWallet/deviceQueue';
import { alertError } from '@/features/HardWallet/gate';
import { DevicePageHeader, DeviceTipLine } from '@/features/HardWallet/pageParts';
import { type TextKey, t, tt } from '@/i18n/translate';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { color, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { bindAcquire, bindCheck, displayBindingCode } from '@/wallet/hardware/torvi';
import { type BindingCodeHandle, BindingCodeInput } from './BindingCodeInput';
import { SetupInfoModal } from './SetupInfoModal';

/** Without the characters that look like others. */
const CODE = /^[A-HJ-NP-Z2-9]{8}$/i;

/**
 * The lines also serve as React keys, so a list must not name the same text twice.
 */
const instructions: Record<'unbound' | 'bound_other', TextKey[]> = {
  unbound: [
    'one_to_one_binding_between_torvi_and_velmora',
    'check_the_binding_code_and_backup',
    'enter_the_binding_code',
  ],
  bound_other: [
    'one_to_one_binding_between_torvi_and_velmora',
    'please_enter_binding_code_to_rebind',
    'to_view_binding_code',
  ],
};

export interface StepProps {
  device: Device;
  /**
   * Takes the lifecycle state that comes next. HardWalletSetupFlow passes its state setter here,
   * so a call with another state swaps the page.
   */
  onSuccess: (next: string) => void;
}

/** Ties the device to this phone with the code that it shows. */
export function BindingStep({ device, status, onSuccess }: StepProps & { status: string }) {
  const [isLoading, setIsLoading] = useState(false);
  const [isCodeShown, setIsCodeShown] = useState(false);
  // The last full code from the input. As a ref it can be read by bind in the same call that wrote
  // it, where state would still give the older value.
  const authCode = useRef('');
  // Blocks a second bind at once, whereas a change of isLoading is seen only after the next
  // render. After a success it stays set until showSuccess runs its callback.
  const isBinding = useRef(false);
  const isGone = useRef(false);
  const input = useRef<BindingCodeHandle>(null);
  // Fixed for the life of the page, as the flow keys this step by status.
  const isNew = status === 'unbound';

  /** Nothing waits for the answer: the device may give it only when its user has read the code. */
  const showCode = useRef(() => {
    // Runs outside deviceQueue, unlike the other device calls here. The closure comes from the
    // first render, which does no harm as it reads only a ref and imports.
    displayBindingCode().catch((error) => {
      if (!isGone.current) alertError(error);
    });
  });
  useEffect(() => {
    // In development, React's Strict Mode runs the cleanup and then the effect again on the same
    // refs, so the flag has to be put back.
    isGone.current = false;
    showCode.current();
    return () => {
      isGone.current = true;
    };
  }, []);

  // Runs work through deviceQueue under a loading toast. The work returns what is to follow
  // instead of doing it, so that this happens after the toast is hidden and only while the page is
  // still there.
  const runLoading = async (work: () => Promise<() => void>) => {
    Toast.loading(t('loading'));
    setIsLoading(true);
    try {
      const goOn = await deviceQueue.run(work);
      await Toast.hide();
      if (isGone.current) return;
      setIsLoading(false);
      goOn();
    } catch (error) {
      await Toast.hide();
      if (isGone.current) return;
      setIsLoading(false);
      alertError(error);
    }
  };

  const goOn = () =>
    runLoading(async () => {
      const next = await getLifecycle();
      return () => onSuccess(next);
    });

  const showCodeAgain = () =>
    runLoading(async () => {
      await bindCheck();
      return () => {
        showCode.current();
        // Emptying the text first makes the first cell the active one when the focus returns.
        input.current?.setText('');
        input.current?.focus();
      };
    });

  // Only an unbound device gets the way back to a new display of its code; a wrong code while
  // rebinding ends in the plain alert.
  const tellFailure = (error: unknown) => {
    const message = messageOf(error);
    if (message === 'torvi_in_menu_page') BackToHomeModal();
    else if (message === 'authcode_error' && isNew)
      showAlert(null, t(message), [{ text: t('confirm'), onPress: () => void showCodeAgain() }]);
    else showAlert(null, tt(message));
  };

  const bind = async () => {
    Keyboard.dismiss();
    const code = authCode.current;
    // Takes eight characters in either case: 'ABCD2345' passes, while 'ABCD1234' fails on its 1.
    // I, O and 0 are refused too.
    if (!CODE.test(code)) {
      showAlert(null, t('authcode_error'));
      return;
    }
    if (isBinding.current) return;
    isBinding.current = true;
    setIsLoading(true);
    Toast.loading(t('binding'));
    try {
      await deviceQueue.run(async () => {
        await handleConnect(device);
        await bindAcquire(code);
        // Comes after bindAcquire, so a binding that fails leaves no code stored under the
        // device's id.
        await bindingCodes.set(device.id, code);
      });
    } catch (error) {
      isBinding.current = false;
      await Toast.hide();
      if (isGone.current) return;
      setIsLoading(false);
      tellFailure(error);
      return;
    }
    // isLoading stays on through the toast and, for a new device, through the code window as well;
    // runLoading turns it off when goOn has its answer.
    showSuccess(t('auth_successful'), () => {
      isBinding.current = false;
      if (isGone.current) return;
      if (isNew) setIsCodeShown(true);
      else void goOn();
    });
  };

  const closeCode = () => {
    setIsCodeShown(false);
    void goOn();
  };

  return (
    <View style={styles.page}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body} style={styles.page}>
        {isNew ? (
          <DevicePageHeader title={t('torvi_unbound')} />
        ) : (
          <DevicePageHeader
            title={t('torvi_bound_other')}
            description={t('please_input_auth_code_bind_new')}
          />
        )}
        <BindingCodeInput
          ref={input}
          space={0}
          autoFocus
          keyboardType="ascii-capable"
          accessibilityLabel={t('auth_code')}
          cellStyle={styles.cell}
          activeCellStyle={styles.activeCell}
          firstCellStyle={styles.firstCell}
          lastCellStyle={styles.lastCell}
          onFulfill={(code) => {
            authCode.current = code;
            void bind();
          }}
        />
        <Text accessibilityRole="header" style={styles.title}>
          {t('auth_code_instruction')}
        </Text>
        {instructions[isNew ? 'unbound' : 'bound_other'].map((line, index) => (
          <Text key={line} style={styles.line}>
            {`${index + 1}. ${t(line)}`}
          </Text>
        ))}
        {!isNew && (
          <View style={styles.tips}>
            <DeviceTipLine text={t('please_check_the_velmora_app')} />
            <DeviceTipLine text={t('if_missing_binding_code_please_contact_us')} />
          </View>
        )}
      </ScrollView>
      <PrimaryActionButton testID="next" title={t('next')} loading={isLoading} onPress={() => void bind()} />
      <SetupInfoModal
        visible={isCodeShown}
        title={t('auth_code')}
        header={
          <View style={styles.codeHeader}>
            <Text accessibilityRole="header" style={styles.codeTitle}>
              {t('auth_code')}
            </Text>
            <Text testID="boundCode" style={styles.code}>
              {authCode.current.toUpperCase()}
            </Text>
          </View>
        }
        lines={[
          t('one_to_one_binding_between_torvi_and_velmora'),
          t('if_replacement_of_phone_need_to_binding_again'),
          t('reset_torvi_binding_code_regenerate_please_backup'),
        ]}
        onPress={closeCode}
      />
    </View>
  );
}

const RADIUS = 8;

/**
 * cellStyle comes after size in the style list of a cell, so the width of 38 wins over the default
 * 40, and eight joined cells make a row 304 wide.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  body: { paddingBottom: 20 },
  cell: { width: 38, height: 52 },
  activeCell: { backgroundColor: color.shallowBlue },
  firstCell: { borderTopLeftRadius: RADIUS, borderBottomLeftRadius: RADIUS },
  lastCell: { borderTopRightRadius: RADIUS, borderBottomRightRadius: RADIUS },
  title: {
    marginTop: 32,
    marginBottom: 6,
    marginHorizontal: 20,
    color: color.t2,
    fontSize: 16,
    fontWeight: '500',
  },
  line: { marginTop: 8, marginHorizontal: 20, color: color.t4, fontSize: 14, lineHeight: 21 },
  tips: { marginTop: 4, marginLeft: 36, marginRight: 20 },
  codeHeader: { alignItems: 'center', marginBottom: 8 },
  codeTitle: { color: color.t4, fontSize: 14 },
  code: {
    marginTop: 6,
    color: color.t2,
    fontSize: 28,
    lineHeight: 38,
    fontWeight: '600',
    letterSpacing: 3,
  },
});
