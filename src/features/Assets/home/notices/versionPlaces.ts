import { APP_DOWNLOAD_URL, APP_ID, APP_STORE_ID } from '@/base/buildConfig';
import { toWebUrl } from '@/base/url';

const isOwnPlace = ({ origin, pathname, searchParams }: URL): boolean => {
  if (origin === 'https://play.google.com') return searchParams.get('id') === APP_ID;
  if (origin === 'https://apps.apple.com') return !APP_STORE_ID || pathname.endsWith(`/id${APP_STORE_ID}`);
  return origin === toWebUrl(APP_DOWNLOAD_URL)?.origin;
};

/** Where a new version is to be had: a server may name the place only among those that the build knows. */
export function findVersionPlace(told?: string): string {
  const url = toWebUrl(told);
  return url && isOwnPlace(url) ? url.href : APP_DOWNLOAD_URL;
}
