/*
 * Registers the device with the backend. syncToken gathers the device data, the wallets reduced by
 * filterSensitiveInfo and the push token into one record and sends it.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { Platform } from 'react-native';
import { getDeviceLocale, getDeviceToken, getReadableVersion, getTimeZone } from '@/base/device';
import { phobos } from '@/native/nativeModules';
import { deviceInfo } from '@/platform/deviceInfo';
import { api } from '@/services/api/api';
import { selectLocale } from '@/store/deviceSelectors';
import { selectTerms } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectAllWallets, selectIdentity } from '@/store/wallets/walletSelectors';

/** Wallets as the backend may see them. */
export const filterSensitiveInfo = (wallets: WalletRecord[] = []) =>
  wallets.map(
    ({
      avatar,
      passwordHint,
      backup,
      encXPub,
      externalAddress,
      localExternalAddresses,
      id,
      name,
      isMetaReported,
      ...wallet
    }) => wallet,
  );

/** Tells the backend about this device, its wallets and where its push messages go. */
export async function syncToken({
  pushType,
  pushToken,
}: {
  pushType: string;
  /**
   * Null when no token could be obtained; the device is registered all the same.
   */
  pushToken: string | null;
}): Promise<void> {
  const deviceToken = getDeviceToken();
  const version = getReadableVersion();
  const deimos = await phobos.deimos().catch(() => '');
  // The parts are joined without a separator and in a fixed order, so a change of order changes
  // the result. The version is one of them, so the fingerprint differs after an app update.
  // Sixteen hex digits are the first 8 of the 32 bytes of the hash.
  const fingerprint = bytesToHex(
    sha256(utf8ToBytes([deviceToken, deviceInfo.getBundleId(), version, deimos].join(''))),
  ).slice(0, 16);
  // filterSensitiveInfo removes the fields it names and passes on the rest, so a new wallet field
  // that must stay on the device has to be named there.
  const record = {
    wallets: filterSensitiveInfo(selectAllWallets()),
    identifier: selectIdentity().identifier,
    lang: selectLocale(),
    pushType,
    pushToken,
    platform: Platform.OS,
    termVersion: selectTerms().version,
    deviceLocale: getDeviceLocale(),
    deviceToken,
    version,
    osVersion: deviceInfo.getSystemVersion(),
    brand: deviceInfo.getBrand(),
    model: deviceInfo.getModel(),
    timezone: getTimeZone(),
    fingerprint,
    deimos,
  };
  // A failed request ends here, so syncDevice goes on to the topics and reports nothing.
  await api.device.sync(record).catch(() => {
    // The next change of a wallet, or the next start, registers the device again.
  });
}
