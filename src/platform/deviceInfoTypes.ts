export interface DeviceInfo {
  /** Stays the same for as long as the app is installed. */
  getUniqueId(): string;
  /** "android", "ios" or "web". */
  getSystemName(): string;
  getSystemVersion(): string;
  /** The Android API level; 0 elsewhere. */
  getApiLevel(): number;
  getVersion(): string;
  getBuildNumber(): string;
  getBundleId(): string;
  getBrand(): string;
  getModel(): string;
  getDeviceId(): string;
  /** The user agent of the device's web view. */
  getUserAgent(): Promise<string>;
  getDeviceLocaleTag(): string;
  getTimeZone(): string;
  getCountryCode(): string;
  /** What the device writes before decimals, and has on its number pad. */
  getDecimalSeparator(): string;
  hasNotch(): boolean;
  hasDynamicIsland(): boolean;
  isEmulator(): boolean;
}
