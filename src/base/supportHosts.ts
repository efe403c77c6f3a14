import { APP_HOST_CONFIG, BUILD_ENV, ENV } from '@/base/buildConfig';
import { setting } from '@/platform/settings';

/** Development builds find these sites on the local network, beside the hosts of the environment. */
const getFallback = (localName: string, address: string) =>
  BUILD_ENV === ENV.DEVELOPMENT ? new URL(localName, APP_HOST_CONFIG.DEVELOPMENT.SITES_URL).href : address;

// The same in every environment that a user can select.
export const getHelpDeskHost = () =>
  setting('HELP_DESK_HOST', getFallback('helpDesk', 'https://help-desk.velmora.invalid'));
export const getQuandrelHelpHost = () =>
  setting('EXCHANGE_HELP_HOST', getFallback('support', 'https://help.quandrel.invalid'));
export const getTorviHelpHost = () =>
  setting('TORVI_HELP_HOST', getFallback('support', 'https://help.torvi.invalid'));
