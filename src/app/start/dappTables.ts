import { tryRealm } from '@/store/database/realm';
import { RECENT_DAPP_TABLE, STAR_DAPP_TABLE } from '@/store/database/schemas';
import type { DappRow } from '@/store/state';

type DappTable = typeof RECENT_DAPP_TABLE | typeof STAR_DAPP_TABLE;

const replaceDapps = (table: DappTable, dapps: DappRow[]): boolean =>
  tryRealm((realm) =>
    realm.write(() => {
      realm.delete(realm.objects(table));
      for (const dapp of dapps) realm.create(table, { ...dapp, id: String(dapp.id) }, 'modified');
    }),
  )[0];

export const initRecentDapps = (dapps: DappRow[]): boolean => replaceDapps(RECENT_DAPP_TABLE, dapps);
export const initStarDapps = (dapps: DappRow[]): boolean => replaceDapps(STAR_DAPP_TABLE, dapps);

export const syncDbRecentDapps = (dapps: readonly DappRow[]) => ({
  type: 'SYNC_DB_RECENT_DAPP',
  payload: dapps,
});
export const syncDbStarDapps = (dapps: readonly DappRow[]) => ({ type: 'SYNC_DB_STAR_DAPP', payload: dapps });
