import { Platform } from 'react-native';
import { CODEPUSH_CONFIG } from './buildConfig';

/** The deployments that this platform's build may follow: "staging", then "production". */
export const CODEPUSH_KEYS = CODEPUSH_CONFIG[Platform.OS === 'android' ? 'android' : 'ios'];

export const getDefaultCodepushKey = (): string =>
  CODEPUSH_KEYS.find(({ name }) => name === 'production')?.value ?? '';
