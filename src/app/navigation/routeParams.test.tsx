import { expect, it } from 'vitest';
import type { NetworkRecord } from '@/store/models/types';
import { withModalName } from '@/ui/modal/withModal';
import { lockNavigation, NavigationService } from '@/ui/navigation/NavigationService';

const network = {} as NetworkRecord;

// The type check is the judge of these calls; without a navigator they do nothing.
it('knows what each screen and sheet is opened with', () => {
  const { navigate, pushWithoutThrottle: push, replace } = NavigationService;

  navigate({ screen: 'AssetsTab' });
  navigate({ screen: 'IdentityLanding' });
  navigate({ screen: 'DappView', passProps: { url: 'https://a.b' } });
  push({ screen: 'SubFunctionBarModal', passProps: { network, title: 'more', subFunctionBars: [] } });
  navigate({ screen: 'ScreenLockStack', childScreen: 'DoorGesture', passProps: { isCover: true } });
  navigate(withModalName('TermsModal'));

  // @ts-expect-error no such screen
  navigate({ screen: 'Settings' });
  // @ts-expect-error no such sheet
  navigate(withModalName('Terms'));
  // @ts-expect-error not in this stack
  navigate({ screen: 'ScreenLockStack', childScreen: 'Setting' });
  // @ts-expect-error sheets have a stack of their own
  navigate({ screen: 'TermsModal' });

  // @ts-expect-error this one takes nothing
  replace({ screen: 'Setting', passProps: { url: 'https://a.b' } });
  // @ts-expect-error misspelt
  lockNavigation.navigate({ screen: 'DoorPassword', passProps: { isCovered: true } });
  // @ts-expect-error another sheet's
  navigate(withModalName('TermsModal', { url: 'https://a.b' }));

  // @ts-expect-error a link may leave it out, the app may not
  navigate({ screen: 'EosManage' });
  // @ts-expect-error no page without its address
  push({ screen: 'DappView', passProps: { title: 'page' } });
  // @ts-expect-error whose?
  navigate({ screen: 'SignFlowModal', childScreen: 'WalletBiometryAuth' });
  // @ts-expect-error which?
  navigate(withModalName('ProtocolModal'));

  expect(NavigationService.getCurrentScreenName()).toBeNull();
});
