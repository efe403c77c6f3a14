import { isDappShown } from '@/store/dapps/dappSelectors';
import { tryRealm } from '@/store/database/realm';
import { RECENT_DAPP_TABLE, STAR_DAPP_TABLE } from '@/store/database/schemas';
import { MAX_RECENT_LENGTH, MAX_STAR_LENGTH } from '@/store/slices/dapp';
import type { DappRow } from '@/store/state';

type DappTable = typeof RECENT_DAPP_TABLE | typeof STAR_DAPP_TABLE;
type DappId = string | number;
/** A catalogue entry is kept by its id alone. */
export type NewDappRow = Omit<DappRow, 'id'> & { id: DappId };

// The store's copies follow the tables, see `TableSyncListeners`. Each write answers whether it was done.

/**
 * Keeps the fields that the stored row has and the given one lacks, and then the latest rows alone. Those that the user
 * doesn't see, since they have left the catalogue, make room first.
 */
const addDapp = (table: DappTable, dapp: NewDappRow, maxLength: number): boolean =>
  tryRealm((realm) =>
    realm.write(() => {
      realm.create(table, { ...dapp, id: String(dapp.id) }, 'modified');
      const rows = [...realm.objects<DappRow>(table).sorted('time', true)];
      const [shown, gone] = [rows.filter(isDappShown), rows.filter((row) => !isDappShown(row))];
      realm.delete([...shown, ...gone].slice(maxLength));
    }),
  )[0];

const removeDapp = (table: DappTable, id: DappId): boolean =>
  tryRealm((realm) =>
    realm.write(() => {
      const row = realm.objectForPrimaryKey(table, String(id));
      if (row) realm.delete(row);
    }),
  )[0];

const replaceDapps = (table: DappTable, dapps: readonly NewDappRow[]): boolean =>
  tryRealm((realm) =>
    realm.write(() => {
      realm.delete(realm.objects(table));
      for (const dapp of dapps) realm.create(table, { ...dapp, id: String(dapp.id) }, 'modified');
    }),
  )[0];

export const addRecentDApp = (dapp: NewDappRow) => addDapp(RECENT_DAPP_TABLE, dapp, MAX_RECENT_LENGTH);
export const removeRecentDApp = (id: DappId) => removeDapp(RECENT_DAPP_TABLE, id);
export const clearRecentDApps = () => replaceDapps(RECENT_DAPP_TABLE, []);
export const initRecentDapps = (dapps: readonly NewDappRow[]) => replaceDapps(RECENT_DAPP_TABLE, dapps);

export const addStarDApp = (dapp: NewDappRow) => addDapp(STAR_DAPP_TABLE, dapp, MAX_STAR_LENGTH);
export const removeStarDApp = (id: DappId) => removeDapp(STAR_DAPP_TABLE, id);
export const clearStarDApps = () => replaceDapps(STAR_DAPP_TABLE, []);
export const initStarDapps = (dapps: readonly NewDappRow[]) => replaceDapps(STAR_DAPP_TABLE, dapps);

/** The table is read by time, latest first, so the times are what keeps the order. */
export const sortStarDapps = (dapps: readonly { id: DappId }[]): boolean =>
  tryRealm((realm) =>
    realm.write(() => {
      const latest = Date.now();
      for (const [index, { id }] of dapps.entries()) {
        const row = { id: String(id), time: latest - index };
        if (realm.objectForPrimaryKey(STAR_DAPP_TABLE, row.id)) {
          realm.create(STAR_DAPP_TABLE, row, 'modified');
        }
      }
    }),
  )[0];

export const syncDbRecentDapps = (dapps: readonly DappRow[]) => ({
  type: 'SYNC_DB_RECENT_DAPP',
  payload: dapps,
});
export const syncDbStarDapps = (dapps: readonly DappRow[]) => ({ type: 'SYNC_DB_STAR_DAPP', payload: dapps });
