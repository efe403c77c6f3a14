/*
 * Shows the lock screen that the device's biometric sensor opens, at the app's start or over the
 * running app. When it comes up it looks for a sensor and opens the prompt by itself; the button
 * opens it again later. Success goes through prepareUnlock to the navigation, while a failure
 * becomes a text in DoorHeader and the lock stays.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { DoorBase, DoorHeader } from './DoorBase';
import { hasFaceRecognition, touchIDAuth } from './touchIDAuth';
import { type LockProps, prepareUnlock } from './unlock';

const messages: Partial<Record<string, TextKey>> = {
  AuthenticationFailed: 'verify_fingerprint_failed',
  FingerprintScannerNotSupported: 'fingerprint_not_available_use_password',
  PasscodeNotSet: 'passcode_not_set',
};

function DoorTouchIDScreen({ isCover }: LockProps) {
  const [message, setMessage] = useState('');
  // A ref and not state, so that a second tap sees it before any new render and opens no second
  // prompt.
  const isAsking = useRef(false);

  const handleTouchIDFailed = (error: Error) => {
    touchIDAuth.release();
    // A name that the table lacks, such as UserCancel, leaves the message as it was.
    const text = messages[error.name];
    if (text) setMessage(t(text));
  };

  const showTouchID = () => {
    if (isAsking.current) return;
    isAsking.current = true;
    touchIDAuth
      .authenticate()
      .then(() => prepareUnlock({ isCover })(), handleTouchIDFailed)
      .finally(() => {
        // Runs after success and failure alike; otherwise the button would do nothing after the
        // first refusal.
        isAsking.current = false;
      });
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen comes up
  useEffect(() => {
    // The sensor check may answer after the screen has gone, and without this flag a prompt would
    // then open with no lock behind it.
    let isGone = false;
    touchIDAuth.isSensorAvailable().then(
      () => isGone || showTouchID(),
      () => setMessage(t('fingerprint_not_available_use_password')),
    );
    return () => {
      isGone = true;
      touchIDAuth.release();
    };
  }, []);

  return (
    <DoorBase isCover={isCover}>
      <View style={styles.content}>
        <DoorHeader message={message} />
        <Pressable accessibilityRole="button" testID="touchIn" onPress={showTouchID} style={styles.prompt}>
          <Image source={hasFaceRecognition() ? icon.faceid : icon.fingerPrint} style={styles.icon} />
          <Text style={styles.text}>{t('touch_in')}</Text>
        </Pressable>
      </View>
    </DoorBase>
  );
}

DoorTouchIDScreen.navigationOptions = { headerShown: false, gestureEnabled: false, animation: 'none' };

/** The lock that the device's sensor opens. */
export const DoorTouchID = withScreenComponent(DoorTouchIDScreen);

const styles = StyleSheet.create({
  content: { flex: 1, alignItems: 'center', justifyContent: 'space-evenly' },
  prompt: { alignItems: 'center', padding: 16 },
  icon: { width: 64, height: 64 },
  text: { marginTop: 16, color: color.t2, fontSize: 15, lineHeight: 22 },
});
