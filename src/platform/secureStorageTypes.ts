export interface SecureOptions {
  /** Reading the entry takes the user's biometrics. Read it with the options it was written with. */
  requireAuthentication?: boolean;
  /** What the system's prompt says. */
  prompt?: string;
}

/** Secret texts of any size, readable by this app on this device alone. An absent entry reads as null. */
export interface SecureStorage {
  getItem(key: string, options?: SecureOptions): Promise<string | null>;
  setItem(key: string, value: string, options?: SecureOptions): Promise<void>;
  removeItem(key: string): Promise<void>;
}
