import { getLinkedParams } from '@/app/links/linkedRoutes';
import { openLinked } from '@/app/links/openLinked';
import { runUserCase } from '@/app/links/userCases';
import { CASE_IDS } from '@/base/codes/caseIds';
import { readQuery, withoutQuery } from '@/base/codes/query';
import { Scheme } from '@/base/codes/scheme';
import { doNothing } from '@/base/errorReporter';
import { isValidURL } from '@/base/validators';
import { DAppFlowRegistry } from '@/features/Dapp/flows/DAppFlowRegistry';
import { hasIdentity, isMigrateV1, toMigrateV1Wallets } from '@/features/Wallet/import/previousVersion';
import { launchRequests } from '@/platform/launchRequests';
import { getInitialUrl, onUrl } from '@/platform/linking';
import { track } from '@/services/analytics/analytics';
import { DEEPLINKS } from '@/store/dapps/constants';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { setLinkRouter } from '@/ui/navigation/links';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { isSheetOpen } from '@/wallet/signRequest/isSheetOpen';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import { navigationToWalletConnect } from '@/wallet/walletConnect/navigationToWalletConnect';

const OWN_SCHEME = 'velmorav2://';
const WALLET_CONNECT_LINK = `${OWN_SCHEME}wc?uri=`;

const LAUNCH_URL_DELAY = 10;
const URL_EVENTS_DELAY = 500;

type LinkType = 'general' | 'browser' | 'wc';

/** Links carry keystores, session keys and whatever a user scans: callers name only what is known to be harmless. */
const report = (type: LinkType, scheme = '') => track('deeplink_scheme', { scheme, type });

/** Takes a WalletConnect URI out of the app link around it; nothing when the link is cut off. */
function unwrap(url: string): string | undefined {
  if (!url.startsWith(WALLET_CONNECT_LINK)) return url;
  try {
    return decodeURIComponent(url.slice(WALLET_CONNECT_LINK.length));
  } catch {
    return undefined;
  }
}

/** Below another screen, an open signing sheet would keep that from signing: it gives way. */
function openOnTop(open: () => void): true {
  if (isSheetOpen()) void signFlowService.hide().then(open);
  else open();
  return true;
}

function openScreen(url: string): boolean {
  const action = url.startsWith(OWN_SCHEME) ? url.slice(OWN_SCHEME.length) : '';
  const [, path] = action.match(/^navigate\/?([^/?#]*)/i) ?? [];
  const params = readQuery(url);
  const name = (path || params.screen || '').replace(/^screen=/, '');
  const passProps = path === undefined ? undefined : getLinkedParams(name, params);
  report('general', passProps && `${OWN_SCHEME}navigate/${name}`);
  if (!passProps) return false;
  const screen = name === 'Market' ? TAB_NAMES.MarketTab : name;
  return openOnTop(() => openLinked(screen, passProps));
}

function openUserCase(scheme: Scheme, wallet: WalletRecord, network: NetworkRecord): boolean {
  const { importWallet, pay, sign } = CASE_IDS;
  const { protocol, userCaseId, subUserCaseId, originUrl } = scheme;
  report('general', userCaseId === pay.id ? originUrl : `${protocol}:${userCaseId}`);
  // Requests to sign are codes that the user scans, never links.
  if (userCaseId === sign.id) return false;
  // A link opens the form, but does not fill in a key that its writer knows.
  if (userCaseId === importWallet.id && subUserCaseId !== importWallet.subs.watch) scheme.params = {};
  return openOnTop(() => runUserCase(scheme, '', wallet, network));
}

/** Opens what the URL stands for; false when it is none of the app's, or may not be opened by a link. */
export function handleUrl(
  url: string,
  wallet: WalletRecord = selectCurrentWallet(),
  network: NetworkRecord = selectNetworkByWallet(wallet),
): boolean {
  if (isMigrateV1(url)) {
    report('general', withoutQuery(url));
    toMigrateV1Wallets(url);
    return true;
  }
  if (!hasIdentity()) {
    report('general');
    return false;
  }
  if (isValidURL(url)) {
    report('browser', withoutQuery(url));
    return openOnTop(() => NavigationService.navigate({ screen: 'DappView', passProps: { url } }));
  }
  if (DAppFlowRegistry.isDAppProtocol(url)) {
    report('browser', 'simplewallet');
    const current = { currentWallet: wallet, currentNetwork: network };
    return openOnTop(() => DAppFlowRegistry.enterFlow(url, current));
  }
  const link = unwrap(url);
  if (link === undefined) {
    report('general');
    return false;
  }
  if (isWalletConnectLink(link)) {
    report('wc', link.match(/wc:[a-z\d-]+@\d/i)?.[0]);
    navigationToWalletConnect(link, wallet, DEEPLINKS.ORIGIN_DEEPLINK);
    return true;
  }
  const scheme = new Scheme(link);
  return scheme.invalid ? openScreen(link) : openUserCase(scheme, wallet, network);
}

/** Runs it now, or once the app shows a screen and is unlocked. */
function runUnlocked(run: () => void): void {
  if (NavigationService.getCurrentScreenName() && !NavigationService.isLockScreen()) run();
  else NavigationService.addDelayTask(run);
}

const preHandleUrl = (url: string): void => runUnlocked(() => void handleUrl(url));

/** Whether the URL asks for a payment or a login: opened again, it would stand there as if asked for anew. */
function isRequest(url: string): boolean {
  if (isMigrateV1(url) || isValidURL(url)) return false;
  const link = unwrap(url) ?? '';
  if (DAppFlowRegistry.isDAppProtocol(url) || isWalletConnectLink(link)) return true;
  const { invalid, userCaseId } = new Scheme(link);
  return !invalid && [CASE_IDS.pay.id, CASE_IDS.takerOrder.id].some((id) => id === userCaseId);
}

async function openLaunchUrl(): Promise<void> {
  const url = await getInitialUrl();
  if (!url) return;
  if (!isRequest(url)) return preHandleUrl(url);
  if (await launchRequests.wasOpened(url)) return;
  runUnlocked(() => {
    // Should it fail, the request opens once more.
    if (handleUrl(url)) launchRequests.noteOpened(url).catch(doNothing);
  });
}

let isListening = false;

/** Opens the link that the app was launched with, and listens for others for as long as the app lives. */
async function init(): Promise<void> {
  setLinkRouter({ handleUrl, preHandleUrl });
  setTimeout(() => {
    openLaunchUrl().catch(() => {
      // Without the launch URL the app starts as usual.
    });
  }, LAUNCH_URL_DELAY);
  setTimeout(() => {
    if (!isListening) onUrl(preHandleUrl);
    isListening = true;
  }, URL_EVENTS_DELAY);
}

/** The one entry for URLs from outside the current screen. */
export const deepLinkRouter = { init, preHandleUrl, handleUrl };
