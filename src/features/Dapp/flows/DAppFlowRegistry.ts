import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { DAppFlowBase, FlowFields } from './DAppFlowBase';
import { SimpleWalletFlow } from './SimpleWalletFlow';
import { WebviewDAppFlow } from './WebviewDAppFlow';

/** On whose behalf a link or a code is opened, and in which page of the app's browser, if any. */
export interface FlowOptions extends Partial<Pick<FlowFields, 'dappUrl' | 'isGone' | 'isCovered'>> {
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
}

/** A kind of request. Making its object starts serving the request. */
interface FlowClass {
  isDAppProtocol: (input: unknown, options?: FlowOptions) => boolean;
  normalizeInput: (input: never, options?: FlowOptions) => unknown;
  new (input: never): DAppFlowBase;
}

/** Finds what serves the request of a page, a link or a code. */
export const DAppFlowRegistry = {
  _flows: [] as FlowClass[],

  registerFlow(flow: FlowClass): void {
    DAppFlowRegistry._flows.push(flow);
  },

  isDAppProtocol: (input: unknown): boolean =>
    DAppFlowRegistry._flows.some((flow) => flow.isDAppProtocol(input)),

  /** Nothing when the request is of no known kind. */
  enterFlow(input: unknown, options?: FlowOptions): DAppFlowBase | undefined {
    const Flow = DAppFlowRegistry._flows.find((flow) => flow.isDAppProtocol(input, options));
    return Flow && new Flow(Flow.normalizeInput(input as never, options) as never);
  },
};

DAppFlowRegistry.registerFlow(WebviewDAppFlow);
DAppFlowRegistry.registerFlow(SimpleWalletFlow);
