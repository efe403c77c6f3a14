import type { ChainId } from '@/base/caip2';
import { isValidURL } from '@/base/validators';
import { validateChainIdOnSubmit } from '@/chains/networks/chainValidation';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord, NetworkRpcUrlObject } from '@/store/models/types';
import { compareRPC, getRpcUrls } from '@/store/networks/rpcUrls';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { Toast } from '@/ui/toast/Toast';

/** What the prompt for a new URL starts with. */
export const URL_PREFIX = 'https://';

/** Its nodes keep transactions from the public pool, where the app follows them. */
const FLASHBOTS_DOMAIN = 'flashbots.net';

interface Question {
  selectedNetwork: Partial<NetworkRecord>;
  customRpcs: readonly NetworkRpcUrlObject[];
  defaultValue: string;
  /** The chain that the node must serve; none means any. */
  chainId?: ChainId;
}

/** Tells the user itself when the node serves another chain or doesn't answer. */
export async function checkRPCChainId(url: string, chainId: ChainId): Promise<boolean> {
  Toast.loading(t('loading'));
  const isRight = await validateChainIdOnSubmit(chainId, url);
  if (isRight) await Toast.hide();
  return isRight;
}

/** Warns of the first fault and answers with its text. */
async function findFault(url: string, question: Question): Promise<string | undefined> {
  const { selectedNetwork, customRpcs, defaultValue, chainId } = question;
  const warn = (message: string) => {
    Toast.warning(message);
    return message;
  };
  if (!isValidURL(url)) return warn(t('field_not_filled_correctly', { field: t('rpc_url') }));
  if (url.toLowerCase().includes(FLASHBOTS_DOMAIN))
    return warn(t('rpc_settings_toast_not_support_flashbots'));
  if (chainId && !(await checkRPCChainId(url, chainId))) return t('fail_to_validate_chain_id');

  const others = getRpcUrls([...(selectedNetwork.rpcUrlObjs ?? []), ...customRpcs]).filter(
    (other) => other !== defaultValue,
  );
  return others.some((other) => compareRPC(other, url))
    ? warn(t('rpc_settings_toast_already_exist'))
    : undefined;
}

/** Asks for an RPC URL and hands it on once it can be used for the network. */
export function promptRPCInput(question: Question, onDone: (url: string) => void): void {
  const { selectedNetwork, defaultValue } = question;
  const check = async (text: string) => {
    const url = text.trim();
    const message = await findFault(url, question);
    if (message === undefined) return onDone(url);
    if (defaultValue !== URL_PREFIX) return;
    const { caip2 } = selectedNetwork;
    track('wallet_configurenode_addrpc_error', { actionType: 'view', caip2, message });
  };
  showPrompt({
    title: t('rpc_url'),
    message: '',
    defaultValue,
    keyboardType: 'url',
    confirmText: t('save'),
    onConfirm: (text) => void check(text),
  });
}
