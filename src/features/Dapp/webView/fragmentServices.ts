import { DAppMessageManager } from '@/features/Dapp/bridge/DAppMessageManager';
import { pageSdkScripts } from '@/features/Dapp/injected/pageSdk';
import type { PageServices } from '@/ui/fragment/pageServices';
import { getHeaders, makeNavigatorLanguageScript } from './pageLoad';

/** With them the pages that draw pieces of the app's screens speak with the app as DApps do. */
export const fragmentServices: PageServices = {
  pageSdkScripts,
  pageClosingScript: ';',
  makeNavigatorLanguageScript,
  getHeaders,
  DAppMessageManager,
};
