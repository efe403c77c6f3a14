import { t } from '@/i18n/translate';
import { getBiometricMode } from '@/platform/biometrics';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { randomBytes } from '@/platform/randomBytes';
import { secureStorage } from '@/platform/secureStorage';
import { setting } from '@/platform/settings';
import { createKeyStore } from './createKeyStore';
import { defaultCost, runScrypt } from './vault/runScrypt';
import { readXpubSettings } from './xpub';

/** The build may raise the work of a password guess: the base-2 logarithm of scrypt's N. */
const chosenCost = Number(setting('KEY_STORE_COST', String(Math.log2(defaultCost.N))));

export const { KpxAPI, WalletAPI } = createKeyStore({
  storage: keyValueStorage,
  secureStorage,
  randomBytes,
  biometrics: { getBiometricMode },
  biometricPrompt: () => t('biometry_auth_setting'),
  runScrypt,
  cost: { ...defaultCost, N: 2 ** chosenCost },
  xpubSettings: readXpubSettings(),
  channel: setting('CHANNEL', 'default'),
});

/** The older bridge's key store is the bridge itself. */
export const legacyKeyStore = WalletAPI;
