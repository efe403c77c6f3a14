import { Platform } from 'react-native';

/** For `useNativeDriver`: a browser animates in script. */
export const nativeDriver = Platform.OS !== 'web';
