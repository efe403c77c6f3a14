import { APP_HOST_CONFIG, BUILD_ENV } from '@/base/buildConfig';
import { setting } from '@/platform/settings';

/** The maker's website. */
export const WEBSITE = APP_HOST_CONFIG[BUILD_ENV].SITES_URL;

/** The configuration service also serves the pictures that its values name. */
export const iconUrl = (file: string) =>
  `${setting('REMOTE_CONFIG_HOST', WEBSITE)}/vantor/velmora-v2/icons/${file}`;
