import { is } from '@/base/is';
import { tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toPostView } from '@/services/support/pages';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkById } from '@/store/networks/networkSelectors';
import type { FunctionBarItem } from '@/store/remoteConfig/types';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { withModalName } from '@/ui/modal/withModal';
import { openLink } from '@/ui/navigation/links';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';

type Origin = Partial<Pick<FunctionBarItem, 'title' | 'text'>>;

const nameOf = (origin?: Origin) => origin?.title || origin?.text || '';

interface SubListTarget {
  screen: 'FunctionBarModal' | 'SubFunctionBarModal';
  props: { network: NetworkRecord };
}

export function handleFunctionBarExtra(
  extra: FunctionBarItem['extra'],
  open: (title: string, items: FunctionBarItem[]) => void,
): void {
  if (extra) open(extra.title, extra.items);
}

/** Opens the list below an entry. */
export function navigateWhenHandleFunctionBarExtra(
  extra: FunctionBarItem['extra'],
  item: FunctionBarItem,
  { screen, props }: SubListTarget,
): void {
  handleFunctionBarExtra(extra, (title, items) => {
    const { chainType, caip2 } = props.network ?? {};
    track('wallet_functionbar_next', { actionType: 'click', chainType, caip2, title, from: nameOf(item) });
    const passProps = { ...props, title, subFunctionBars: items };
    // Navigating to the open sheet would only change its list: the next level is one more sheet.
    if (NavigationService.getCurrentScreenName() === screen) NavigationService.push({ screen, passProps });
    else NavigationService.navigate(withModalName(screen, passProps));
  });
}

/** Opens the entry's link into the app or its web page. */
export function handleFunctionBarURL({ url, title, text }: FunctionBarItem, from?: Origin): void {
  if (!url) return;
  const wallet = selectCurrentWallet();
  const network = selectNetworkById(wallet.networkConfig?.currentId);
  track('wallet_functionbar_convert', {
    actionType: 'click',
    chainType: wallet.chainType,
    caip2: network?.caip2,
    url,
    title: title || text,
    from: nameOf(from),
  });
  if (is.DeepLink(url)) openLink(url, wallet, network);
  else toPostView(url, title ? tt(title) : '');
}

/** Opens a sheet by its name, which comes with the remote configuration: one that needs no parameters. */
export function handleFunctionBarModal(modal?: string): void {
  const target = { screen: 'NavModalStack', childScreen: modal, passProps: {} };
  if (modal) NavigationService.navigate(target as NavTarget);
}
