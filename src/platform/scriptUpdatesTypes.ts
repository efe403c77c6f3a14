export type SyncStatus =
  | 'checkingForUpdate'
  | 'downloadingPackage'
  | 'installingUpdate'
  | 'upToDate'
  | 'updateInstalled'
  | 'unknownError';

export interface SyncOptions {
  deploymentKey: string;
  /** Seconds the app must have been in the background before a downloaded update is installed. */
  minimumBackgroundDuration: number;
  /** Installing starts the app anew: nothing that the user has open may be lost by it. */
  mayInstall: () => boolean;
}

export interface DownloadProgress {
  /** Bytes, or hundredths of the download where the system doesn't tell bytes. */
  received: number;
  total: number;
}

export interface ScriptUpdates {
  /**
   * Looks for new scripts of the deployment now and at each resume, and installs them at a resume after the
   * download, or at the next start. A later call takes the place of an earlier one.
   */
  sync(
    options: SyncOptions,
    onStatus: (status: SyncStatus) => void,
    onProgress: (progress: DownloadProgress) => void,
  ): void;
}
