import { useRef, useState } from 'react';
import { t } from '@/i18n/translate';
import { verifyGestureLock } from '@/native/gestureLock';
import { updateAttempts } from '@/store/deviceActions';
import { selectAttempts, selectGesturePassword } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { DoorBase, DoorHeader } from './DoorBase';
import { GesturePad } from './GesturePad';
import { ATTEMPTS_LIMIT, MIN_POINTS } from './pattern';
import { type LockProps, prepareUnlock } from './unlock';

function DoorGestureScreen({ isCover }: LockProps) {
  const [message, setMessage] = useState('');
  const isChecking = useRef(false);

  const check = async (pattern: string) => {
    const unlock = prepareUnlock({ isCover });
    const attempts = selectAttempts();
    // Counted before the answer is known: who ends the app in between has used the attempt.
    dispatch(updateAttempts(attempts + 1));
    if (await verifyGestureLock(pattern, selectGesturePassword())) {
      setMessage('');
      dispatch(updateAttempts(0));
      unlock();
    } else {
      setMessage(t('wrong_gesture'));
    }
  };

  const onFinish = (pattern: string) => {
    if (isChecking.current) return;
    if (selectAttempts() >= ATTEMPTS_LIMIT) {
      return setMessage(t('gesture_is_expired_signin_with_password'));
    }
    if (pattern.length < MIN_POINTS) {
      return setMessage(t('connect_$num_point_at_least', { num: MIN_POINTS }));
    }
    isChecking.current = true;
    void check(pattern).finally(() => {
      isChecking.current = false;
    });
  };

  return (
    <DoorBase isCover={isCover}>
      <GesturePad header={<DoorHeader message={message} />} onFinish={onFinish} />
    </DoorBase>
  );
}

DoorGestureScreen.navigationOptions = { headerShown: false, gestureEnabled: false, animation: 'none' };

/** The lock that a drawn pattern opens. */
export const DoorGesture = withScreenComponent(DoorGestureScreen);
