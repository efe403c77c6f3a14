/*
 * Turns what a user types about an EVM network into a stored record, and takes such records out
 * again. The fields that toForm fills come back to saveNetwork, which checks them, asks the node
 * about its chain, builds the record and then creates, updates or replaces it. The local field
 * checks run before the request to the node and the store is written last, so a form that is
 * turned down leaves the stored networks as they were.
 */
import {
  genEthereumCaip2FromChainId,
  isSafeChainId,
  MAX_LENGTH_CHAIN_NAME,
  parseChainIdToNum,
} from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { randomId as genNetworkId } from '@/base/randomId';
import { isValidURL } from '@/base/validators';
import { validateChainIdOnSubmit } from '@/chains/networks/chainValidation';
import { compareNetwork } from '@/chains/networks/networkLists';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { constructBlockExplorer } from '@/store/networks/explorers';
import {
  selectDefaultNetworkByChain,
  selectNetworkById,
  selectNetworksByChain,
} from '@/store/networks/networkSelectors';
import { createNetwork, deleteNetwork, updateNetwork } from '@/store/networks/networkStore';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { Network, NetworkCategory } from '@/store/networks/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui/toast/Toast';
import { disconnectSession } from '@/wallet/walletConnect/disconnect';
import { getSessionChains, getSessions } from '@/wallet/walletConnect/signClient';

export interface NetworkForm {
  chainName: string;
  rpcUrl: string;
  chainId: string;
  symbol: string;
  blockExplorerUrl: string;
}

export const LONGEST_NAME = MAX_LENGTH_CHAIN_NAME;

/**
 * An absent network gives a form of empty strings. The chain id becomes text, so 56 turns into
 * '56', and saveNetwork parses it back.
 */
export const toForm = (network?: Partial<NetworkRecord>): NetworkForm => ({
  chainName: network?.chainName ?? '',
  rpcUrl: getSelectedRpcUrl(network) ?? '',
  chainId: String(network?.chainId ?? ''),
  symbol: network?.nativeCurrency?.symbol ?? '',
  blockExplorerUrl: network?.blockExplorers?.[0]?.url ?? '',
});

const wrongField = (field: string) => t('field_not_filled_correctly', { field });

/**
 * Answers with the text of the first fault, so the order decides what the user reads. The caller
 * must leave the edited network out of the others, or its own unchanged URL would count as taken.
 */
function findFault(form: NetworkForm, others: NetworkRecord[]): string | undefined {
  const { chainName, rpcUrl, chainId, blockExplorerUrl } = form;
  if (others.some((network) => getSelectedRpcUrl(network) === rpcUrl)) return t('rpc_url_exists');
  if (!chainName.trim()) return wrongField(t('network'));
  if (!isValidURL(rpcUrl)) return wrongField(t('rpc_url'));
  if (!chainId.trim()) return wrongField('Chain Id');
  // The block explorer is optional: an empty one passes, and only a filled one must be a URL.
  return blockExplorerUrl && !isValidURL(blockExplorerUrl) ? wrongField(t('block_explorer')) : undefined;
}

/** Stores a network; nothing when the database has refused it. */
function store(record: NetworkRecord, save: typeof createNetwork | typeof updateNetwork) {
  dispatch(save(record));
  // Read back from the store, because the comparison with the record is what tells whether the
  // save took effect.
  const stored = selectNetworkById(record.id);
  return compareNetwork(stored, record) ? stored : undefined;
}

/** Puts a network in the place of another, whose wallets go with it. */
function replaceNetwork(oldId: string, record: NetworkRecord) {
  // The new network comes first: if it is refused, the old one and its wallets stay untouched.
  const stored = store(record, createNetwork);
  if (!stored) return undefined;
  for (const { id, networkConfig } of selectAllWallets()) {
    if (networkConfig?.currentId !== oldId) continue;
    dispatch(updateWallet({ id, networkConfig: { ...networkConfig, currentId: record.id } }));
  }
  // Deleted only after the wallets have moved, so that none of them points to a network that is
  // gone.
  dispatch(deleteNetwork(oldId));
  return stored;
}

interface Submission {
  form: NetworkForm;
  chainType: ChainType;
  /** The network that is edited; none when one is created. */
  edited?: NetworkRecord;
  customRpcUrlObjs: NetworkRecord['customRpcUrlObjs'];
}

/** Stores the form's network once its node has shown that it serves the chain; else warns and stores nothing. */
export async function saveNetwork(submission: Submission): Promise<NetworkRecord | undefined> {
  const { form, chainType, edited, customRpcUrlObjs } = submission;
  const warn = (message: string) => {
    Toast.warning(message);
    return undefined;
  };
  // A function and not a list, as the networks may change while the node is being asked; the
  // second call reads them afresh.
  const getOthers = () => selectNetworksByChain(chainType).filter(({ id }) => id !== edited?.id);

  const fault = findFault(form, getOthers());
  if (fault) return warn(fault);

  const typedId = form.chainId.trim().toLowerCase();
  Toast.loading(t('loading'));
  if (!(await validateChainIdOnSubmit(typedId, form.rpcUrl))) return undefined;
  const chainId = parseChainIdToNum(typedId);
  if (!isSafeChainId(chainId)) return warn(wrongField('Chain Id'));
  // An edited network may keep its chain id; only a new or changed one must be free among the
  // others.
  if (edited?.chainId !== chainId && getOthers().some((network) => network.chainId === chainId)) {
    return warn(t('custom_chain_id_node_exists'));
  }

  const base = edited ?? selectDefaultNetworkByChain(chainType, Network.mainnet);
  if (!base) return warn(t('no_default_mainnet_node'));
  // The id follows the chain. Editing chain 5 and leaving it at 5 keeps the id, which leads to an
  // update below; changing it to 10 draws a new id, which leads to a replacement. The base
  // supplies what the form doesn't ask for, and its decimals win over the 18 given here.
  const record: NetworkRecord = {
    ...base,
    ...(!edited && {
      isSystem: false,
      isVisible: true,
      rpcUrlObjs: [],
      category: NetworkCategory.EVM,
      iconUrls: [],
      order: null,
    }),
    id: edited?.chainId === chainId ? edited.id : genNetworkId(),
    caip2: genEthereumCaip2FromChainId(chainId),
    chainName: form.chainName.trim(),
    chainId,
    nativeCurrency: { decimals: 18, ...base.nativeCurrency, symbol: form.symbol },
    blockExplorers: [constructBlockExplorer(form.blockExplorerUrl)],
    customRpcUrlObjs,
    selectedRpc: form.rpcUrl,
  };

  let stored: NetworkRecord | undefined;
  if (!edited) stored = store(record, createNetwork);
  else if (edited.id === record.id) stored = store(record, updateNetwork);
  else stored = replaceNetwork(edited.id, record);
  return stored ?? warn(t('unexpected_error_occurred'));
}

/** Deletes a network, and ends the sessions with DApps that can't go on without it. */
export function removeNetwork({ id, caip2 }: NetworkRecord): void {
  const [session] = getSessions();
  if (session && getSessionChains(session).includes(caip2)) disconnectSession().catch(captureException);
  dispatch(deleteNetwork(id));
}
