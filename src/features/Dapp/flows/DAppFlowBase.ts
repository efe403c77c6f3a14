import { chains } from '@/base/chains';
import { type ChainType, isSubstrate } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { addEthereumChainHandler } from '@/chains/networks/dappNetworks';
import { switchEthereumChainHandler } from '@/chains/networks/switchChain';
import { toFields } from '@/features/Dapp/bridge/payload';
import { DAPP_ERROR_CODES } from '@/features/Dapp/bridge/types';
import type { ApproveAddressParams } from '@/features/Dapp/requests/DAppApproveAddress';
import { tt } from '@/i18n/translate';
import { removeApproveCache, updateApproveCache } from '@/store/dapps/dappActions';
import { selectDappByHost, selectIsApproved } from '@/store/dapps/dappSelectors';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworksByChain } from '@/store/networks/networkSelectors';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectWalletById, selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { icon } from '@/ui/icon/icon';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import {
  type SignEntry,
  signApproveAndSwapFlowService,
  signFlowService,
} from '@/wallet/signRequest/signFlowService';
import type { PreviewParams, SignFlowOptions, SignResult } from '@/wallet/signRequest/signRequest';
import { ExceedLimitErrorMessage, makeBusyError } from '@/wallet/signRequest/TransactionQueueService';
import { transferSend } from '@/wallet/transfer/transferSend';
import {
  getBitcoinAccounts,
  getCosmosAccounts,
  getEosPublicKeys,
  getEthereumAccounts,
  getNervosAccounts,
  getScatterIdentity,
  getSubstrateAccounts,
  getTezosAccounts,
  getTronAccounts,
} from './accounts';
import { addApproval, refuseAll, refuseWaiting } from './approvalQueue';
import type { Ask } from './questions';

declare module '@/base/eventBus' {
  interface AppEvents {
    'DApp/pageLeft': [host: string | undefined];
  }
}

/** Who asks, as the signing sheet shows it. */
export interface RequestingDApp {
  dappUrl: string;
  dappName?: string;
  dappLogo?: string;
}

/** What the signing sheet gets of a DApp's request. */
export interface SignRequest<Params = unknown> {
  signParams: Params;
  previewParams: PreviewParams;
  options: SignFlowOptions;
}

export interface FlowFields {
  flowType: 'webview' | 'simpleWallet' | 'walletConnect';
  chainType: ChainType;
  /** Its address comes first, and its keys sign. */
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
  /** The host; the URL of a peer. */
  dappUrl: string;
  logo?: string;
  dappName?: string;
  /** True for a page of the app's own sites: only these may say what an exchange order is about. */
  isOwnSite?: () => boolean;
  /** True once the page that has asked is no longer shown. */
  isGone?: () => boolean;
  /** True while another screen lies over the page. */
  isCovered?: () => boolean;
  /** Puts a question to the user in the asker's turn; without it at once. */
  ask?: Ask;
  /** Ends the connection with a peer once its request has ended. */
  disconnect?: () => void;
}

const signEntries = {
  ethereumSignTransaction: signFlowService.ethereumSignTransaction,
  ethereumPersonalSign: signFlowService.ethereumPersonalSign,
  ethereumSignAddColdWallet: signFlowService.ethereumSignAddColdWallet,
  ethereumSignApproveAndSwap: signApproveAndSwapFlowService.ethereumSignApproveAndSwap,
  bitcoinSignTransaction: signFlowService.bitcoinSignTransaction,
  eosSignTransaction: signFlowService.eosSignTransaction,
  cosmosSignTransaction: signFlowService.cosmosSignTransaction,
  tezosSignTransaction: signFlowService.tezosSignTransaction,
  tronSignTransaction: signFlowService.tronSignTransaction,
  nervosSignTransaction: signFlowService.nervosSignTransaction,
  tronSignMessage: signFlowService.tronSignMessage,
  eosSignMessage: signFlowService.eosSignMessage,
  substrateSignPayload: signFlowService.substrateSignPayload,
};
export type SignAction = keyof typeof signEntries;
/** What an action signs. */
export type ParamsOf<Name extends SignAction> = Parameters<(typeof signEntries)[Name]>[0];

/** The user is asked for his address, not for all that he has on the chain. */
const takeFirst =
  <Account>(getAccounts: (address: string) => Account[]) =>
  (address: string): Account[] =>
    getAccounts(address).slice(0, 1);

/** Each takes the address that comes first. */
const accountGetters = {
  getEthereumAccounts,
  getSingleEthereumAccount: (address: string) => getEthereumAccounts(address)[0],
  getBitcoinAccounts: takeFirst(getBitcoinAccounts),
  getTezosAccounts: takeFirst(getTezosAccounts),
  getCosmosAccounts: takeFirst(getCosmosAccounts),
  getTronAccounts: takeFirst(getTronAccounts),
  getNervosAccounts,
};

/** On Polkadot's chains an account has a name; the user's own word for the wallet is none of a page's business. */
function getSubstrateAccount(wallet: WalletRecord, scope: ChainType) {
  const [first] = isSubstrate(wallet.chainType) ? [wallet] : selectWalletsByChain(scope);
  return getSubstrateAccounts(first?.address ?? '')
    .slice(0, 1)
    .map((account) => {
      const chainType = selectWalletById(genWalletId('KUSAMA', account.address)) ? 'KUSAMA' : 'POLKADOT';
      return { ...account, name: chains[chainType].name };
    });
}

/** EOS pages sign with any of the accounts, and need none of other chains. */
function getEosIdentity(...query: Parameters<typeof getScatterIdentity>) {
  const identity = getScatterIdentity(...query);
  return { ...identity, accounts: identity.accounts.filter(({ blockchain }) => blockchain === 'eos') };
}

const chainHandlers = {
  wallet_addEthereumChain: addEthereumChainHandler,
  wallet_switchEthereumChain: switchEthereumChainHandler,
};

const isKeyOf = <Table extends object>(table: Table, name: string): name is Extract<keyof Table, string> =>
  Object.hasOwn(table, name);

/** Whoever is busy with the open sheet, or has just closed it, knows already. */
const isKnownToUser = (error: unknown) =>
  [ExceedLimitErrorMessage, 'user_canceled'].includes(messageOf(error));

/** Told with the host of a page that has gone while one of its questions was open. */
export const PAGE_LEFT_EVENT = 'DApp/pageLeft';

/** Whose requests wait for a signature; the sheet shows one of them. */
const signing = new Set<DAppFlowBase>();
/** Whose requests wait for the user's leave to see the address or to change the network. */
const asking = new Set<DAppFlowBase>();

/** Serves one request of a DApp. Whatever its kind, it reaches accounts, signatures and chains through here. */
export class DAppFlowBase {
  readonly flowType: FlowFields['flowType'];
  readonly chainType: ChainType;
  readonly currentWallet: WalletRecord;
  readonly currentNetwork: NetworkRecord;
  readonly dappUrl: string;
  readonly logo?: string;
  readonly dappName?: string;
  readonly isOwnSite: () => boolean;
  private readonly isGone: () => boolean;
  private readonly isCovered: () => boolean;
  private readonly ask: Ask;
  private readonly disconnect?: () => void;

  constructor(fields: FlowFields) {
    this.flowType = fields.flowType;
    this.chainType = fields.chainType;
    this.currentWallet = fields.currentWallet;
    this.currentNetwork = fields.currentNetwork;
    this.dappUrl = fields.dappUrl;
    this.logo = fields.logo;
    this.dappName = fields.dappName;
    this.isOwnSite = fields.isOwnSite ?? (() => false);
    this.isGone = fields.isGone ?? (() => false);
    this.isCovered = fields.isCovered ?? (() => false);
    this.ask = fields.ask ?? ((question) => question(doNothing));
    this.disconnect = fields.disconnect;
  }

  /** The browser that shows the pages starts anew: those that still wait are gone. */
  static resetApproveQueue(): void {
    refuseAll();
  }

  static rejectSameOriginApprove(host: string): void {
    refuseWaiting(host);
  }

  /** To be called when a page has been left: its sheets would lie over another one. */
  static closeLeftSheet(): void {
    for (const flow of [...asking]) if (flow.isGone()) eventBus.emit(PAGE_LEFT_EVENT, flow.dappUrl);
    if ([...signing].some((flow) => flow.isGone())) void signFlowService.hide();
  }

  get dappInfo(): RequestingDApp {
    return { dappUrl: this.dappUrl, dappName: this.dappName, dappLogo: this.logo };
  }

  isApproved(): boolean {
    return selectIsApproved(this.dappUrl);
  }

  removeApprove(): true {
    removeApproveCache(this.dappUrl);
    return true;
  }

  /** Resolves with the accounts once the DApp may see them; fails with "user_canceled". */
  approve(): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const decide = async () => {
        if (!this.isApproved()) {
          await this.askInTurn();
          updateApproveCache({ [this.dappUrl]: true });
        }
        return this._getApprovedAccounts();
      };
      addApproval({ host: this.dappUrl, decide, resolve, reject });
    });
  }

  /** Asks whether the DApp may lead the user to another part of the app, or out of it; fails with "user_canceled". */
  askToOpenLink(isOwn: boolean): Promise<void> {
    return this.askInTurn(isOwn ? '$dapp_wants_to_open_another_page' : '$dapp_wants_to_open_another_app');
  }

  _getApprovedAccounts(): unknown {
    const { chainType, currentNetwork, currentWallet } = this;
    const { address } = currentWallet;
    if (isSubstrate(chainType)) return getSubstrateAccount(currentWallet, chainType);
    if (chainType === 'ETHEREUM') return getEthereumAccounts(address);
    return getEosIdentity(address, currentNetwork);
  }

  /** The gate to everything that shows the user's accounts, signs or sends. */
  async execAction(actionName: string, params?: unknown): Promise<unknown> {
    if (this.flowType === 'webview') {
      await this.approve().catch(() => {
        throw Object.assign(new Error('action_not_approved'), { code: DAPP_ERROR_CODES.USER_CANCELED });
      });
      // What the user has signed is sent all the same.
      if (actionName !== 'transferSend') this.checkPage();
    }
    if (isKeyOf(signEntries, actionName)) {
      this.checkPlace();
      if (signing.size > 0) throw makeBusyError();
      return this.ask((onShown) => this.openSheet(actionName, params as SignRequest, onShown));
    }
    if (isKeyOf(chainHandlers, actionName)) {
      this.checkPlace();
      return this.ask((onShown) => this.whileAsking(this.changeChain(actionName, toFields(params), onShown)));
    }

    const { currentNetwork } = this;
    const { address } = this.currentWallet;
    if (isKeyOf(accountGetters, actionName)) return accountGetters[actionName](address);
    switch (actionName) {
      case 'transferSend':
        return this.broadcast(params as SignResult);
      case 'getSubstrateAccounts':
        return getSubstrateAccount(this.currentWallet, this.chainType);
      case 'getScatterIdentity':
        return getEosIdentity(address, currentNetwork, params as object | undefined);
      case 'getEosPublicKeys':
        return getEosPublicKeys(address, currentNetwork);
      default:
        throw new Error('action_not_matching');
    }
  }

  /** Has the user sign. Fails with "user_canceled" also where the sheet only ends without a signature. */
  async sign<Name extends SignAction>(
    actionName: Name,
    request: SignRequest<ParamsOf<Name>>,
  ): Promise<SignResult> {
    const signed = (await this.execAction(actionName, request)) as SignResult | undefined;
    if (!signed) throw new Error('user_canceled');
    return signed;
  }

  /** Broadcasts what has been signed and resolves with the transaction's hash. */
  async send(signed: SignResult): Promise<string> {
    return (await this.execAction('transferSend', signed)) as string;
  }

  private whileAsking<Answer>(answer: Promise<Answer>): Promise<Answer> {
    asking.add(this);
    return answer.finally(() => asking.delete(this));
  }

  private checkPage(): void {
    if (this.isGone()) throw new Error('user_canceled');
  }

  /**
   * No sheet opens for a page that the user has left. Over another screen, say a payment of the user's own, it would
   * be taken for that screen's.
   */
  private checkPlace(): void {
    this.checkPage();
    if (this.isCovered()) throw new Error('user_canceled');
  }

  private askInTurn(question?: ApproveAddressParams['question']): Promise<void> {
    return this.ask((onShown) => {
      this.checkPlace();
      onShown();
      return this.whileAsking(this.askUser(question));
    });
  }

  private askUser(question?: ApproveAddressParams['question']): Promise<void> {
    const { dappUrl, dappName, logo } = this;
    const known = selectDappByHost(dappUrl);
    const entry = known && (!dappName || dappName === known.name) ? known : undefined;
    const picture = entry?.logo || logo;
    return new Promise((resolve, reject) => {
      NavigationService.navigateWithoutThrottle(
        withModalName('DAppApproveAddress', {
          logo: picture ? { uri: picture } : icon.defaultDappIcon,
          name: entry?.name || dappName || dappUrl,
          host: dappUrl,
          question,
          onCancel: () => {
            reject(new Error('user_canceled'));
            DAppFlowBase.rejectSameOriginApprove(dappUrl);
          },
          onComfirm: resolve,
        }),
      );
    });
  }

  private async changeChain(
    name: keyof typeof chainHandlers,
    { params }: Record<string, unknown>,
    onShown: () => void,
  ) {
    this.checkPlace();
    return chainHandlers[name]({
      dappInfo: { ...this.dappInfo, disconnect: this.disconnect },
      onShown,
      chain: Array.isArray(params) ? params[0] : undefined,
      networks: selectNetworksByChain('ETHEREUM'),
      currentNetwork: this.currentNetwork,
    });
  }

  private async openSheet(
    actionName: SignAction,
    { signParams, previewParams, options }: SignRequest,
    onShown: () => void,
  ) {
    this.checkPlace();
    try {
      signing.add(this);
      const { disconnect } = this;
      const settled = { throwError: true, ...options, asker: { host: this.dappUrl, onShown, disconnect } };
      // `sign` has seen to it that the action takes these.
      const enter = signEntries[actionName] as SignEntry<unknown>;
      const signed = await enter(signParams, previewParams, settled).finally(() => signing.delete(this));
      await signFlowService.hide();
      return signed;
    } catch (error) {
      if (!isKnownToUser(error)) {
        await signFlowService.hide();
        Toast.warning(tt(messageOf(error)));
      }
      throw error;
    }
  }

  private async broadcast({ signResult, signParams: signed }: SignResult): Promise<string> {
    try {
      return await transferSend(signResult as SignedResult, {
        ...signed,
        mode: signed.mode ?? 'dapp',
        referrer: this.dappUrl,
        chainId: signed.chainId ?? this.getNetworkOf(signed).chainId,
      });
    } catch (error) {
      // The sheet has gone, and not every page tells its user.
      Toast.warning(tt(messageOf(error)));
      throw error;
    }
  }

  /** A page of one chain can be open while the current wallet is of another. */
  private getNetworkOf({ chainType, from }: SendParams): NetworkRecord {
    const sender = from ? selectWalletById(genWalletId(chainType, from)) : null;
    return sender ? selectNetworkByWallet(sender) : this.currentNetwork;
  }
}
