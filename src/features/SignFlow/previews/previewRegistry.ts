import type { PreviewRegistry } from '@/features/SignFlow/flowTypes';
import { PreviewEOSRam, PreviewEOSRefund } from './eosResources';
import { PreviewCosmosMsg } from './PreviewCosmosMsg';
import { PreviewDex } from './PreviewDex';
import { PreviewEosAction } from './PreviewEosAction';
import { PreviewERC20Approve } from './PreviewERC20Approve';
import { PreviewPersonalSign } from './PreviewPersonalSign';
import { PreviewSignTypedData } from './PreviewSignTypedData';
import { PreviewSubstrateSignPayload } from './PreviewSubstrateSignPayload';
import { PreviewTezos } from './PreviewTezos';
import { PreviewTransfer } from './PreviewTransfer';
import { PreviewTronAction } from './PreviewTronAction';
import { PreviewTronMsg } from './PreviewTronMsg';

/** The preview that a request names as its `previewType`. */
export const previewRegistry: PreviewRegistry = {
  PreviewTransfer,
  PreviewERC20Approve,
  PreviewPersonalSign,
  PreviewSignTypedData,
  PreviewDex,
  PreviewEOSRam,
  PreviewEosAction,
  PreviewEOSRefund,
  PreviewCosmosMsg,
  PreviewTronMsg,
  PreviewTronAction,
  PreviewSubstrateSignPayload,
  PreviewTezos,
};
