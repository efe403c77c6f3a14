import { getDeviceToken, getUserAgent } from '@/base/device';
import { is } from '@/base/is';
import { getHostFromUrl } from '@/base/url';
import { getScatterIdentity } from '@/features/Dapp/flows/accounts';
import { ethereumLibraryScript } from '@/features/Dapp/injected/ethereumLibrary';
import { makeEthereumProviderScript } from '@/features/Dapp/injected/ethereumProvider';
import { guardLibrary } from '@/features/Dapp/injected/page';
import {
  type EosAccounts,
  historyHookScript,
  makeAgentScript,
  makeEosAccountScript,
  makeEosKeyFillScript,
} from '@/features/Dapp/injected/pageScripts';
import { contentLoadScript, pageSdkScripts } from '@/features/Dapp/injected/pageSdk';
import { makePolkadotScript } from '@/features/Dapp/injected/polkadot';
import { makeScatterScript } from '@/features/Dapp/injected/scatter';
import { makeTronProviderScript } from '@/features/Dapp/injected/tronProvider';
import { isSelfSite } from '@/store/localData/ownSites';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { DAPPTYPE } from '@/store/wallets/sources';
import { makeNavigatorLanguageScript } from './pageLoad';

export interface ScriptContext {
  /** The page that is loaded now. */
  pageUrl: string;
  wallet: WalletRecord;
  network: NetworkRecord;
  /** The page has the account from the start. */
  isCompatible: boolean;
  /** The text of the Tron library, for a Tron wallet. */
  tronLibrary: string;
}

const EOS_RESOURCE_HOSTS = [
  DAPPTYPE.EOS_STAKEVOTE,
  DAPPTYPE.EOS_STAKEVOTE_QUANDREL,
  DAPPTYPE.CPU_EMERGENCY,
].map(getHostFromUrl);

function getEosAccounts({ wallet, network }: ScriptContext): EosAccounts {
  const [account] = getScatterIdentity(wallet.address, network).accounts;
  return {
    accountName: account && 'name' in account ? account.name : '',
    provider: getSelectedRpcUrl(network) ?? '',
    chainId: network.chainId,
  };
}

/** What runs in each page before its own scripts. */
export function makeInjectedScript(context: ScriptContext): string {
  const { pageUrl, wallet, network, isCompatible, tronLibrary } = context;
  const host = getHostFromUrl(pageUrl);
  const isForEosAccount =
    host === getHostFromUrl(DAPPTYPE.EOS_UNREGISTERED) && pageUrl.startsWith(DAPPTYPE.EOS_UNREGISTERED);
  const isSubstrate = ['POLKADOT', 'KUSAMA'].includes(wallet.chainType);
  return [
    // Any other code can be read by what it calls, also by a page that stands in the place of the one meant.
    "'use strict';",
    ...pageSdkScripts,
    is.android() && historyHookScript,
    makeNavigatorLanguageScript(),
    isSelfSite(pageUrl) && makeAgentScript(host, getUserAgent(), getDeviceToken()),
    guardLibrary(ethereumLibraryScript),
    makeEthereumProviderScript(host, isCompatible, network.chainId, wallet.address),
    EOS_RESOURCE_HOSTS.includes(host) && makeEosAccountScript(host, getEosAccounts(context)),
    isForEosAccount && makeEosKeyFillScript(host),
    makeScatterScript(host, wallet.address, network),
    tronLibrary && guardLibrary(tronLibrary) + makeTronProviderScript(wallet),
    isSubstrate && makePolkadotScript(),
    contentLoadScript,
    'true;',
  ]
    .filter(Boolean)
    .join('');
}
