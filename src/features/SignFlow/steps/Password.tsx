import { memo, useEffect, useRef, useState } from 'react';
import { Keyboard, Text, TouchableOpacity } from 'react-native';
import type { PasswordHandler } from '@/features/SignFlow/flowTypes';
import { getHeaderRightBtnForBiometryAuth } from '@/features/Wallet/manage/biometryAuth';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { LiveText } from '@/ui/LiveText';
import type { PopupHeaderSlot } from '@/ui/popup/PopupHeader';
import { color, StyleSheet } from '@/ui/style';
import { SignFlowConfirmButton } from './SignFlowConfirmButton';
import { SignPasswordField } from './SignPasswordField';
import { getLeaveControl, StepFrame } from './StepFrame';

interface Props {
  walletId: string;
  handleConfirm: PasswordHandler;
  handleCancel: () => void;
  index?: number;
  confirmText?: string;
  confirmColor?: string;
  /** In place of the control for biometric signing; null for none. */
  right?: PopupHeaderSlot | null;
}

const FORGOT_PASSWORD_ARTICLE = '360003123953';

/** Asks for the wallet's password. It forgets the password as soon as that has served or the user leaves. */
export const Password = memo(function Password({
  walletId,
  handleConfirm,
  handleCancel,
  index,
  confirmText = t('confirm'),
  confirmColor = color.secondery3,
  right = getHeaderRightBtnForBiometryAuth(walletId),
}: Props) {
  const [password, setPassword] = useState('');
  const [problem, setProblem] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);
  const [failures, setFailures] = useState(0);
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  const handleChange = (text: string) => {
    setPassword(text);
    setProblem(undefined);
  };

  const confirm = async () => {
    if (!password || isBusy) return;
    Keyboard.dismiss();
    setIsBusy(true);
    setProblem(undefined);
    const wrong = await handleConfirm(password);
    if (!isMounted.current) return;
    setIsBusy(false);
    setProblem(wrong);
    if (wrong) setFailures(failures + 1);
    else setPassword('');
  };

  const leave = () => {
    handleChange('');
    Keyboard.dismiss();
    handleCancel();
  };

  return (
    <StepFrame
      header={{ title: t('password'), left: getLeaveControl(index, leave), right }}
      footer={
        <SignFlowConfirmButton
          testID="transferConfirmPassword"
          title={confirmText}
          confirmColor={confirmColor}
          disabled={!password}
          loading={isBusy}
          onPress={confirm}
        />
      }
    >
      <SignPasswordField
        // A wrong password is typed anew at once.
        key={failures}
        autoFocus={index !== 0 || failures > 0}
        testID="transferPassword"
        placeholder={t('wallet_password')}
        value={password}
        onChangeText={handleChange}
        onSubmitEditing={confirm}
      />
      <LiveText accessibilityRole="alert" style={styles.problem}>
        {problem}
      </LiveText>
      <TouchableOpacity
        accessibilityRole="link"
        style={styles.link}
        onPress={() => toHelpCenter(t('forgot_password'), FORGOT_PASSWORD_ARTICLE)}
      >
        <Text style={styles.linkText}>{t('forgot_password')}</Text>
      </TouchableOpacity>
    </StepFrame>
  );
});

const styles = StyleSheet.create({
  problem: { minHeight: 19, marginTop: 8, color: color.red, fontSize: 13, lineHeight: 19 },
  link: { alignSelf: 'flex-end', paddingVertical: 8 },
  linkText: { color: color.blueText, fontSize: 13, lineHeight: 19 },
});
