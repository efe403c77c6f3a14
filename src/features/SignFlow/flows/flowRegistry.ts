import type { FlowRegistry } from '@/features/SignFlow/flowTypes';
import { OfflinePersonalSignFlow } from './OfflinePersonalSignFlow';
import { OfflineSignAddColdWalletFlow } from './OfflineSignAddColdWalletFlow';
import { OfflineTransactionFlow } from './OfflineTransactionFlow';
import { OnlinePersonalSignFlow } from './OnlinePersonalSignFlow';
import { OnlineSignAddColdWalletFlow } from './OnlineSignAddColdWalletFlow';
import { OnlineTransactionFlow } from './OnlineTransactionFlow';

/** The flow of each sign mode. */
export const flowRegistry: FlowRegistry = {
  onlineTransaction: OnlineTransactionFlow,
  offlineTransaction: OfflineTransactionFlow,
  onlinePersonalSign: OnlinePersonalSignFlow,
  offlinePersonalSign: OfflinePersonalSignFlow,
  onlineSignAddColdWallet: OnlineSignAddColdWalletFlow,
  offlineSignAddColdWallet: OfflineSignAddColdWalletFlow,
};
