import { TORVI_SHOP_URL } from '@/base/buildConfig';
import { getEnvConfig } from '@/services/http/hosts';
import { selectLocale } from '@/store/deviceSelectors';

/** Where a device can be had. */
export function getShopUrl(): string {
  const site = getEnvConfig().TORVI_URL;
  return selectLocale().includes('zh') ? TORVI_SHOP_URL || `${site}/shop/zh-cn` : site;
}
