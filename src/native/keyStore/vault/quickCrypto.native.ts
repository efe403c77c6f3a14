import { buildModule } from '../../buildModules';

/** The library that needs this native module ends the app where the build lacks it. */
export const hasQuickCrypto = buildModule('NitroModules') !== undefined;

export const quickCrypto = () => import('react-native-quick-crypto');
