import type { PermissionState } from './permissionState';

/** Only Android knows this permission. */
export const requestStoragePermission = async (): Promise<PermissionState> => 'granted';
