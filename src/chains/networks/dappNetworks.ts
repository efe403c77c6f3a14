/*
 * Answers a page that wants to add a network and changes the network of the current wallet. A
 * request is validated, then shown to the user, and the callback given to askAboutNetwork acts
 * only on approval: a known chain is switched to, an unknown one is stored first. Between request
 * and approval the wallet may change, so its chain type is checked at both points. switchChain
 * does the switch itself and closes the screen, which callers must not do again.
 */
import {
  type ChainId,
  genEthereumCaip2FromChainId,
  isArbitrumMainnet,
  isEqualChainId,
  isOptimism,
  MAX_LENGTH_CHAIN_NAME,
  parseChainIdToNum,
} from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { textOverflow } from '@/base/format/text';
import { dispatchTask } from '@/base/globalTasks';
import { randomId as genNetworkId } from '@/base/randomId';
import { isolateText } from '@/base/text';
import {
  type AddChainParameter,
  getFirstValidBlockExplorerUrl,
  getFirstValidRPCUrl,
  validateChain,
} from '@/chains/networks/chainValidation';
import { networkOnboard } from '@/chains/networks/networkOnboard';
import { askAboutNetwork, type ChainAnswer, type DappInfo } from '@/chains/networks/nodePreview';
import { detectCurrentNetworkHealthStateWithLogger } from '@/chains/networks/rpcHealth';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { constructBlockExplorer } from '@/store/networks/explorers';
import {
  selectAllNetworks,
  selectDefaultNetworkByChain,
  selectNetworkById,
} from '@/store/networks/networkSelectors';
import { createNetwork, updateNetwork } from '@/store/networks/networkStore';
import { convertRpcUrl2Obj, getDefaultSelectedRpcUrlObj, getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet, updateTestnetEnabled } from '@/store/networks/selectNetwork';
import { Layer2Network, Network, NetworkCategory } from '@/store/networks/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';

/** A request of a page, or of another peer, about the network of the current wallet. */
export interface ChainRequest {
  /**
   * Unchecked input of the page; it may be read as a parameter only after validateChain has
   * accepted it.
   */
  chain: unknown;
  dappInfo: DappInfo;
  /** All networks of Ethereum. */
  networks: NetworkRecord[];
  /**
   * Taken when the request came in. After approval the wallet is read anew, and this one serves
   * only as the origin in the analytics.
   */
  currentNetwork: NetworkRecord;
  /** The user has been asked. */
  onShown?: () => void;
}

/** Offers the user an Ethereum wallet in the open page, and fails, when the wallet is of another chain type. */
export function requireEthereum({ chainType }: Partial<Pick<NetworkRecord, 'chainType'>>): void {
  if (isEthereum(chainType)) return;
  // A sheet that is open closes first.
  queueMicrotask(() => dispatchTask('webviewSwitchWallet', 'ETHEREUM'));
  throw new Error(`Invalid chainType. Received:\n${chainType}`);
}

export function loggerSwitch({
  chainType,
  source,
  from,
  to,
}: {
  chainType: string;
  source: string;
  from: ChainId;
  to: ChainId;
}): void {
  // Both ids are reported in one form, whatever notation they came in: 42 becomes 'eip155:42'.
  const ids = { from: genEthereumCaip2FromChainId(from), to: genEthereumCaip2FromChainId(to) };
  track('node_switch', { chainType, source, ...ids });
}

async function introduceLayer2({ caip2 }: NetworkRecord): Promise<void> {
  // False for any other network, which ends the function without asking networkOnboard.
  const name = isArbitrumMainnet(caip2)
    ? Layer2Network.Arbitrum
    : isOptimism(caip2) && Layer2Network.Optimism;
  if (name && (await networkOnboard.shouldEmit(name))) networkOnboard.showOnce(name);
}

/** Makes the network that of the current wallet and leaves the screen; false when there is no such network. */
export function switchChain(networkId: string): boolean {
  const wallet = selectCurrentWallet();
  const network = selectNetworkById(networkId);
  // A network that isn't found shows by its missing id. Nothing has been changed up to here, so
  // the caller can go on with the old network.
  if (!network.id) {
    const message = t('rpc_network_alert_does_not_exist');
    const { caip2 } = selectNetworkByWallet(wallet);
    showAlert(null, message);
    track('node_switch_fail', {
      actionType: 'view',
      caip2,
      source: 'list',
      from: caip2,
      to: undefined,
      message,
    });
    return false;
  }

  // Not awaited, and a failure is ignored: the switch must not depend on the health of the node.
  detectCurrentNetworkHealthStateWithLogger('network_switch', network).catch(doNothing);
  if (network.network === Network.testnet) {
    updateTestnetEnabled({ chainType: network.chainType, testnetEnabled: true });
  }
  // A network may be hidden when it is chosen, as a known chain that a page asks for can be; it
  // becomes visible with the switch.
  dispatch(updateNetwork({ ...network, isVisible: true }));
  dispatch(updateWallet({ id: wallet.id, networkConfig: { ...wallet.networkConfig, currentId: networkId } }));
  // The screen is left here, so a caller that closes it as well would go back one step too far.
  NavigationService.back();
  void introduceLayer2(network);
  return true;
}

export interface CustomChain {
  chainId: number;
  chainName: string;
  rpcUrls: string[];
  nativeCurrency?: NetworkRecord['nativeCurrency'];
  blockExplorerUrl?: string | null;
}

/** Fails when the network could not be stored. */
export function addCustomChain(
  { chainId, chainName, rpcUrls, nativeCurrency, blockExplorerUrl }: CustomChain,
  switchAfter: boolean,
): void {
  // Serves as the template: fields not overridden below, such as chainType, come from it. Without
  // it nothing is stored and the check further down throws.
  const mainnet = selectDefaultNetworkByChain('ETHEREUM', Network.mainnet);
  const id = genNetworkId();
  const customRpcUrlObjs = rpcUrls.map(convertRpcUrl2Obj);
  if (mainnet) {
    dispatch(
      createNetwork({
        ...mainnet,
        id,
        caip2: genEthereumCaip2FromChainId(chainId),
        isSystem: false,
        isVisible: true,
        chainName,
        rpcUrlObjs: [],
        customRpcUrlObjs,
        category: NetworkCategory.EVM,
        chainId,
        nativeCurrency,
        blockExplorers: [constructBlockExplorer(blockExplorerUrl)],
        iconUrls: [],
        order: null,
        selectedRpc: getDefaultSelectedRpcUrlObj(customRpcUrlObjs)?.url,
      }),
    );
  }
  // Reading the network back is how a failed write is noticed; it must come before the switch,
  // which needs the stored record.
  if (!selectNetworkById(id).id) throw new Error('add_failed');
  if (switchAfter) switchChain(id);
}

/** Switches the wallet that is current by now, which may be another one than that of the request. */
export function switchAfterApproval(network: NetworkRecord): void {
  requireEthereum(selectCurrentWallet());
  if (!switchChain(network.id)) throw new Error('rpc_network_alert_does_not_exist');
}

/**
 * For comparison only, never for display. NFKC folds look-alike forms such as full-width letters
 * into plain ones.
 */
const toPlainName = (name: string) => isolateText(name.normalize('NFKC')).trim().toLowerCase();

/** Pages choose the names of their networks: one that reads as a built-in one shows its own chain id. */
function nameNetwork(name: string, chainId: number): string {
  // Drops a number in brackets at the end, so 'Polygon (137)' compares as 'polygon'. With chain id
  // 42 the result is 'Polygon (42)'; a name that matches no built-in one is kept, apart from the
  // limit on its length.
  const plainName = toPlainName(name).replace(/\s*\(\d+\)$/, '');
  const builtIn = selectAllNetworks().find(
    ({ isSystem, chainName }) => isSystem && toPlainName(chainName) === plainName,
  );
  return builtIn ? `${builtIn.chainName} (${chainId})` : textOverflow(name, MAX_LENGTH_CHAIN_NAME);
}

/** Carries out "wallet_addEthereumChain". */
export async function addEthereumChainHandler({
  chain,
  dappInfo,
  networks,
  currentNetwork,
  onShown,
}: ChainRequest): Promise<ChainAnswer> {
  // Comes before the validation, so a wallet of another type causes no call to a node.
  requireEthereum(currentNetwork);
  const { valid, message, network } = await validateChain(chain, networks);
  if (!valid) throw new Error(message);

  const request = chain as AddChainParameter;
  const chainId = parseChainIdToNum(request.chainId);
  // Must precede the branch for known networks, which would otherwise offer a switch to the
  // network already in use.
  if (isEqualChainId(chainId, currentNetwork.chainId)) {
    throw new Error(`Chain ID already exists. Received:\n${chainId}`);
  }
  if (network) {
    // The user sees the stored network with its selected node; the name and URLs that the page
    // sent are dropped.
    const rpcUrls = [getSelectedRpcUrl(network) ?? ''];
    return askAboutNetwork({ chain: { ...network, rpcUrls }, dappInfo, mode: 'switch', onShown }, () =>
      switchAfterApproval(network),
    );
  }

  // One object is both shown and stored, so the user approves the very name, currency and node
  // that are saved. The URL is the one that validateChain asked, as both take the first valid
  // entry.
  const added = {
    chainId,
    chainName: nameNetwork(request.chainName, chainId),
    nativeCurrency: request.nativeCurrency,
    rpcUrls: [getFirstValidRPCUrl(request.rpcUrls) ?? ''],
  };
  return askAboutNetwork({ chain: added, dappInfo, mode: 'create', onShown }, (allowSwitch) => {
    // Time has passed while the sheet was open, and the current wallet may be another one by now.
    requireEthereum(selectCurrentWallet());
    const blockExplorerUrl = getFirstValidBlockExplorerUrl(request.blockExplorerUrls);
    // Throws when storing fails, so neither the analytics nor the success toast below is reached.
    addCustomChain({ ...added, blockExplorerUrl }, allowSwitch);
    if (allowSwitch) {
      const source = dappInfo.dappUrl;
      loggerSwitch({ chainType: 'ETHEREUM', source, from: currentNetwork.chainId, to: chainId });
    } else {
      // Without a switch nobody has left the screen yet; with one, switchChain already did.
      NavigationService.pop();
      Toast.info(t('add_successful'));
    }
  });
}
