import type { DAppFlowBase } from '@/features/Dapp/flows/DAppFlowBase';

/** Answers a request of a page; its failure is the page's. */
export type Action = (flow: DAppFlowBase, payload: unknown) => unknown;
export type Actions = Record<string, Action>;
