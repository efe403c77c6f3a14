export interface Connectivity {
  /** null while the system has not told yet. */
  isConnected: boolean | null;
  /** "none", "wifi", "cellular", "unknown" ... */
  type: string;
  details: object | null;
}
