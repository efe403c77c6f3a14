/** "blocked": refused for good; only the system's settings can grant it. */
export type PermissionState = 'granted' | 'denied' | 'blocked';
