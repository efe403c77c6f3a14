import { PermissionsAndroid, Platform } from 'react-native';
import type { PermissionState } from './permissionState';

const LAST_LEVEL_THAT_ASKS = 32;

/** Android 13 and later let apps share pictures without asking. */
export async function requestStoragePermission(): Promise<PermissionState> {
  if (Number(Platform.Version) > LAST_LEVEL_THAT_ASKS) return 'granted';
  const { GRANTED, NEVER_ASK_AGAIN } = PermissionsAndroid.RESULTS;
  const answer = await PermissionsAndroid.request('android.permission.WRITE_EXTERNAL_STORAGE');
  if (answer === GRANTED) return 'granted';
  return answer === NEVER_ASK_AGAIN ? 'blocked' : 'denied';
}
