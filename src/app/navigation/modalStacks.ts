import { ModalStack } from './ModalStack';

/** The stacks in which the sign flows run, above the rest of the app. */
export const modalStacks = {
  SignApproveAndSwapFlowModal: ModalStack,
  SignFlowModal: ModalStack,
  QuandrelSignFlowModal: ModalStack,
};

/** True for the name of a modal stack and for the route that opens only inside one. */
export const isModalStack = (name: string): boolean =>
  Object.hasOwn(modalStacks, name) || Object.hasOwn(modalStacks, `${name}Modal`);
