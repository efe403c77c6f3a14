import type { WalletRecord } from '@/store/models/types';
import type { MigratedNetwork } from '@/store/state';

/** What the migration of stored data leaves for the time when the store exists. */
export const networkMigrationBuffer: {
  migratedData: MigratedNetwork[];
  wallets: WalletRecord[];
  /** To be called when the wallets lie stored with their networks. */
  onStored?: () => void;
} = {
  migratedData: [],
  wallets: [],
};

export function migratedDataPush(entry: MigratedNetwork): void {
  networkMigrationBuffer.migratedData.push(entry);
}

export function updateWalletsNetwork(wallets: WalletRecord[], networkId: string): void {
  for (const wallet of wallets) {
    networkMigrationBuffer.wallets.push({ ...wallet, networkConfig: { currentId: networkId } });
  }
}
