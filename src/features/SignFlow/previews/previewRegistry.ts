import type { PreviewRegistry } from '@/features/SignFlow/flowTypes';
import { PreviewRequest } from './PreviewRequest';
import { PreviewTransfer } from './PreviewTransfer';

/** The preview that a request names as its `previewType`. */
export const previewRegistry: PreviewRegistry = {
  PreviewTransfer,
  PreviewERC20Approve: PreviewRequest,
  PreviewPersonalSign: PreviewRequest,
  PreviewSignTypedData: PreviewRequest,
  PreviewDex: PreviewRequest,
  PreviewEOSRam: PreviewRequest,
  PreviewEosAction: PreviewRequest,
  PreviewEOSRefund: PreviewRequest,
  PreviewCosmosMsg: PreviewRequest,
  PreviewTronMsg: PreviewRequest,
  PreviewTronAction: PreviewRequest,
  PreviewSubstrateSignPayload: PreviewRequest,
  PreviewTezos: PreviewRequest,
};
