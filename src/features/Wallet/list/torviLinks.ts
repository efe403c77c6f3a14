import { addParams } from '@/base/url';
import { selectLocale } from '@/store/deviceSelectors';
import type { LinkPair } from '@/store/remoteConfig/types';
import { NavigationService } from '@/ui/navigation/NavigationService';

/** Opens a page about the hardware wallet in the user's language. */
export function redirectToTorviConfigLinks(links?: Partial<LinkPair>): void {
  const link = selectLocale().includes('zh') ? links?.zh : links?.en;
  if (!link) return;
  const url = addParams({ url: link, params: { title: 'Torvi' } });
  NavigationService.navigate({ screen: 'DappView', passProps: { url } });
}
