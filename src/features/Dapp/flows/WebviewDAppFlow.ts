import type { ChainType } from '@/base/chainTypes';
import { is } from '@/base/is';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { bitcoinActions } from './actions/bitcoin';
import { cosmosActions } from './actions/cosmos';
import { eosActions } from './actions/eos';
import { ethereumActions } from './actions/ethereum';
import { nervosActions } from './actions/nervos';
import { substrateActions } from './actions/substrate';
import { tezosActions } from './actions/tezos';
import { tronActions } from './actions/tron';
import type { Actions } from './actions/types';
import { DAppFlowBase } from './DAppFlowBase';
import { ask } from './questions';

/** What a page asks of a chain. */
export interface DAppFlowInput {
  chainType: ChainType;
  /** Those of the browser that shows the page. */
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
  /** The host of the page, under which approvals are kept. */
  dappUrl: string;
  dappName: string;
  isOwnSite?: () => boolean;
  actionName: string;
  payload: unknown;
  isGone?: () => boolean;
  isCovered?: () => boolean;
  /** Gets the one outcome: a promise, an error or a plain value. */
  callback: (outcome: unknown) => void;
}

const actionsByChain: Partial<Record<ChainType, Actions>> = {
  ETHEREUM: ethereumActions,
  EOS: eosActions,
  BITCOIN: bitcoinActions,
  COSMOS: cosmosActions,
  TEZOS: tezosActions,
  TRON: tronActions,
  NERVOS: nervosActions,
  POLKADOT: substrateActions,
  KUSAMA: substrateActions,
};

/** Serves what a page in the browser asks of a chain. */
export class WebviewDAppFlow extends DAppFlowBase {
  static isDAppProtocol(input: unknown): boolean {
    const { actionName, dappUrl } = (input ?? {}) as Partial<DAppFlowInput>;
    return is.string(actionName) && is.string(dappUrl);
  }

  static normalizeInput(input: DAppFlowInput): DAppFlowInput {
    return input;
  }

  constructor(input: DAppFlowInput) {
    super({ ...input, flowType: 'webview', ask: (question) => ask(input.dappUrl, question) });
    this.handleInput(input);
  }

  handleInput({ callback, ...request }: DAppFlowInput): void {
    callback(this.serve(request));
  }

  private async serve({ chainType, actionName, payload }: Omit<DAppFlowInput, 'callback'>): Promise<unknown> {
    const actions = actionsByChain[chainType] ?? {};
    const action = Object.hasOwn(actions, actionName) ? actions[actionName] : undefined;
    if (!action) throw new Error(`API ${actionName} is invalid.`);
    return action(this, payload);
  }
}
