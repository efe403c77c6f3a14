import { compareSemver } from '@/base/validators';
import type { LatestVersionRecord } from '@/services/api/device';
import type { DeviceState } from '@/store/state';

interface Circumstances {
  appVersion: string;
  /** The user asked for the version. */
  isPassive: boolean;
  skips: DeviceState['version']['skips'];
  /** In milliseconds, as the app's start. */
  now: number;
  startedAt: number;
}

/** Whether the user is to be told about the version. */
export function shouldOfferVersion(
  latest: Partial<LatestVersionRecord> | undefined,
  { appVersion, isPassive, skips, now, startedAt }: Circumstances,
): boolean {
  const { version, forceUpdate, alert, checkFrequency } = latest ?? {};
  if (!version || compareSemver(appVersion, version) >= 0) return false;
  if (isPassive) return true;
  const skip = skips[version];
  // Whoever can't take the new version still gets at his keys.
  if (forceUpdate) return !skip || skip.lastTimestamp < startedAt;
  if (!alert) return false;
  if (!skip) return true;
  return Boolean(skip.lastTimestamp && checkFrequency && now - skip.lastTimestamp >= checkFrequency * 1000);
}
