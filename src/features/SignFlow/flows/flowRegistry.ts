import type { FlowRegistry } from '@/features/SignFlow/flowTypes';
import { OfflinePersonalSignFlow } from './OfflinePersonalSignFlow';
import { OnlinePersonalSignFlow } from './OnlinePersonalSignFlow';
import { OnlineTransactionFlow } from './OnlineTransactionFlow';

/** The flow of each sign mode. */
export const flowRegistry: FlowRegistry = {
  onlineTransaction: OnlineTransactionFlow,
  onlinePersonalSign: OnlinePersonalSignFlow,
  offlinePersonalSign: OfflinePersonalSignFlow,
};
