/** What the transfer forms are built from. */
export { FeePreviewEIP1559 } from './fee/FeePreviewEIP1559';
export { FeePreviewOptimistic } from './fee/FeePreviewOptimistic';
export { FeePreviewSubstrate } from './fee/FeePreviewSubstrate';
export { FeePreviewTezos } from './fee/FeePreviewTezos';
export { FillTotalTip } from './fee/FillTotalTip';
export {
  FeePreviewBitcoinLike,
  FeePreviewCosmos,
  FeePreviewEthereum,
  FeePreviewNervos,
} from './fee/gearPreviews';
export { NewFormAmount, NewFormAmountPartial } from './inputs/NewFormAmount';
export { NewFormMemo } from './inputs/NewFormMemo';
export { FormInput } from './receiver/FormInput';
export { NewFormReceiver, NewFormReceiverNext } from './receiver/NewFormReceiver';
