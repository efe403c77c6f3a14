import { notificationCenter } from '@/services/notifications/notifications';
import { HotConfig } from '@/services/remoteConfig/remoteConfig';
import { isSheetOpen } from '@/wallet/signRequest/isSheetOpen';
import { TransactionQueueService } from '@/wallet/signRequest/TransactionQueueService';

/** Brings the app up to date after its return from the background. */
export async function refresh(): Promise<void> {
  try {
    await HotConfig.init();
    // Whoever fetches his password elsewhere finds his own request again, not another one in its place.
    if (!isSheetOpen()) TransactionQueueService.getInstance().clear();
    await notificationCenter.updateNotifications();
  } catch {
    // `init` has reported its failure, and the next return to the app tries again.
  }
}
