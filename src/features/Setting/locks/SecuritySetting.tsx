/*
 * Offers one switch for locking the app, either biometric or by pattern, as SecuritySetting
 * chooses from the platform, the sensor and the stored locks. Both switches keep an own isOn, read
 * from the store when they mount, so they can show a position before the store agrees. Switching
 * on stores the lock only after a passed check or a pattern drawn twice. Switching off goes
 * through askToDisable and stores nothing until it is confirmed.
 */
import { useEffect, useReducer, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { is } from '@/base/is';
import { type TextKey, t, tt } from '@/i18n/translate';
import { makeGestureLock, updateGesturePassword } from '@/native/gestureLock';
import { updateAttempts, updateEnabledTouchID } from '@/store/deviceActions';
import { selectEnabledTouchID, selectGesturePassword } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';
import { List, Switch, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { SettingItem } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { hasFaceRecognition, touchIDAuth } from './touchIDAuth';

const failures: Partial<Record<string, TextKey>> = {
  SystemCancel: 'system_cancel',
  AuthenticationFailed: 'verify_fingerprint_failed',
  FingerprintScannerNotSupported: 'fingerprint_not_support',
  FingerprintScannerNotAvailable: 'fingerprint_not_available',
  FingerprintScannerNotEnrolled: 'fingerprint_not_enrolled',
  PasscodeNotSet: 'passcode_not_set',
};

/** Asks before a lock is switched off. */
const askToDisable = (question: TextKey, keep: () => void, disable: () => void) =>
  showAlert('', t(question), [
    { text: t('cancel'), style: 'cancel', onPress: keep },
    { text: t('confirm'), onPress: disable },
  ]);

/** The switch moves at once; the lock itself changes after the check or the answer. */
export function TouchIDSetting() {
  // The selector serves as the initial function and is read at mount; later changes elsewhere in
  // the store don't move this switch.
  const [isOn, setIsOn] = useState(selectEnabledTouchID);
  const isAsking = useRef(false);
  // Leaving the settings closes a prompt that is still open.
  useEffect(() => touchIDAuth.release, []);

  const store = (enabled: boolean) => {
    setIsOn(enabled);
    dispatch(updateEnabledTouchID(enabled));
  };

  const handleErrors = (error: Error) => {
    setIsOn(false);
    // Users who cancelled know why the switch went back, so they get no toast. An error name
    // without an entry shows its own message.
    if (error.name !== 'UserCancel') Toast.info(tt(failures[error.name] ?? error.message));
  };

  const confirmEnableTouchID = async () => {
    if (isAsking.current) return;
    isAsking.current = true;
    // handleErrors turns a refusal into a normal end, so the next line is reached and the switch
    // can ask again.
    await touchIDAuth.authenticate().then(() => store(true), handleErrors);
    isAsking.current = false;
  };

  const confirmDisableTouchID = () =>
    askToDisable(
      'disable_fingerprint',
      () => setIsOn(true),
      () => store(false),
    );

  const handleToggleTouchID = (next: boolean) => {
    setIsOn(next);
    if (next) void confirmEnableTouchID();
    else confirmDisableTouchID();
  };

  return (
    <SettingItem
      title={hasFaceRecognition() ? 'Face ID' : 'Touch ID'}
      hasArrow={false}
      extraAfter={<Switch testID="touchIDSwitch" value={isOn} onValueChange={handleToggleTouchID} />}
    />
  );
}

/**
 * An empty lock means that none is set. Wrong tries counted against the old lock mustn't burden
 * the new one, so the count starts at 0 either way.
 */
const toggleGesture = (lock: string) => {
  dispatch(updateGesturePassword(lock));
  dispatch(updateAttempts(0));
};

export function GestureSetting() {
  const [isOn, setIsOn] = useState(() => Boolean(selectGesturePassword()));
  // isOn is still true when the question opens, and setting it to true again would draw nothing; a
  // growing count always does.
  const [, drawAnew] = useReducer((count: number) => count + 1, 0);

  // Runs when the second drawing matches; the store receives what makeGestureLock answers.
  const confirmEnableGesture = async (pattern: string) => {
    setIsOn(true);
    toggleGesture(await makeGestureLock(pattern));
    Toast.info(t('set_success'));
  };

  const disableGesture = () => {
    setIsOn(false);
    toggleGesture('');
  };

  const handleToggleGesture = (next: boolean) => {
    if (!next) {
      // Until the answer the pattern still locks, so the switch, which has moved, goes back.
      drawAnew();
      askToDisable('disable_gesture', () => {}, disableGesture);
      return;
    }
    // On in advance, while the pattern is being drawn; handleCancel takes it back.
    setIsOn(true);
    NavigationService.navigate({
      screen: 'GesturePassword',
      passProps: { handleSuccess: confirmEnableGesture, handleCancel: () => setIsOn(false) },
    });
  };

  return (
    <SettingItem
      title={t('gesture_password')}
      hasArrow={false}
      extraAfter={<Switch testID="gestureSwitch" value={isOn} onValueChange={handleToggleGesture} />}
    />
  );
}

/** The switch of the lock that fits the phone. */
export function SecuritySetting() {
  const isTouchIDEnabled = useSelector(selectEnabledTouchID);
  const hasGesture = Boolean(useSelector(selectGesturePassword));
  // False until the check answers, so a phone other than an iPhone may show the pattern switch
  // first.
  const [hasSensor, setHasSensor] = useState(false);
  useEffect(() => {
    touchIDAuth.isSensorAvailable().then(
      () => setHasSensor(true),
      () => setHasSensor(false),
    );
  }, []);

  // Elsewhere than on iOS, a stored pattern keeps its own switch even beside a sensor, so it can
  // be switched off. An enabled biometric lock likewise keeps its switch when the sensor is
  // missing.
  const isBiometric = is.iOS() || isTouchIDEnabled || (hasSensor && !hasGesture);
  return <List>{isBiometric ? <TouchIDSetting /> : <GestureSetting />}</List>;
}
