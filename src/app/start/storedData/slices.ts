import {
  type Fields,
  getRows,
  type OldDb,
  readEntry,
  toArray,
  toObject,
} from '@/app/start/storedData/oldEntries';
import { APP_HOST_CONFIG } from '@/base/buildConfig';
import { is } from '@/base/is';
import { initRecentDapps, initStarDapps } from '@/store/dapps/dappTables';
import { tryRealm } from '@/store/database/realm';
import { RECENT_DAPP_TABLE, STAR_DAPP_TABLE } from '@/store/database/schemas';
import * as configs from '@/store/localData/configStates';
import * as dapps from '@/store/localData/dappStates';
import {
  otcConfigDb,
  tipsDb,
  zksyncEnabledDb,
  zksyncPendingTxsDb,
  zksyncTokenLogoMapDb,
  zksyncTokenPriceMapDb,
  zksyncTokensDb,
} from '@/store/localData/featureRecords';
import * as globals from '@/store/localData/globalStates';
import { getDbLocalData, type LocalDataRecord } from '@/store/localData/localData';
import type { DappRow } from '@/store/state';

/** Any LocalData record, of whatever value. */
type Target = Pick<LocalDataRecord<never>, 'key' | 'upsert'>;

const isWritten = (wasWritten: boolean) => {
  if (!wasWritten) throw new Error('Migrated data could not be stored');
};

/** Fills a key that holds nothing yet: what this version has stored since a failed run is newer. */
function copy(target: Target, value: unknown): void {
  if (is.nil(value) || getDbLocalData(target.key)[1]) return;
  isWritten(target.upsert(value as never));
}

const copyObject = (target: Target, value: unknown) => copy(target, is.nil(value) ? value : toObject(value));
const copyList = (target: Target, value: unknown) => copy(target, is.nil(value) ? value : toArray(value));

function fillTable(table: string, fill: (rows: DappRow[]) => boolean, rows: unknown): void {
  const [, count] = tryRealm((realm) => realm.objects(table).length);
  if (!count) isWritten(fill(toArray(rows) as DappRow[]));
}

const readFields = async (slice: string): Promise<Fields> => toObject(await readEntry(slice));

export async function migrateTheme(): Promise<void> {
  const { networkTheme, chainTheme } = await readFields('theme');
  copy(configs.networkThemeDb, networkTheme);
  copy(configs.chainThemeDb, chainTheme);
}

export async function migrateFunctionBar(): Promise<void> {
  const { config } = await readFields('functionBar');
  if (is.objectLike(config)) copy(configs.functionBarDb, config);
}

export async function migrateTips(): Promise<void> {
  const tips = await readEntry('tips');
  if (is.objectLike(tips)) copy(tipsDb, tips);
}

export async function migrateBadge(): Promise<void> {
  const { networkBadge, chainBadge } = await readFields('badge');
  copyObject(configs.networkBadgeDb, networkBadge);
  copyObject(configs.chainBadgeDb, chainBadge);
}

export async function migrateFeatureToggle(): Promise<void> {
  const { config } = await readFields('featureToggle');
  copy(configs.featureToggleDb, config);
}

export async function migrateGrayScales(): Promise<void> {
  const rules = await readEntry('grayScales');
  if (rules) copy(configs.grayScalesDb, rules);
}

export async function migrateOtcConfig(): Promise<void> {
  const config = await readEntry('otcConfig');
  if (is.objectLike(config)) copy(otcConfigDb, config);
}

export async function migrateLayer2(): Promise<void> {
  const layer2 = await readFields('layer2');
  copy(zksyncEnabledDb, layer2.zksyncEnabled);
  copyObject(zksyncTokensDb, layer2.zksyncTokens);
  copyObject(zksyncTokenPriceMapDb, layer2.zksyncTokenPriceMap);
  copyObject(zksyncTokenLogoMapDb, layer2.zksyncTokenLogoMap);
  copyList(zksyncPendingTxsDb, layer2.zksyncPendingTxs);
}

export async function migrateDapp(db: OldDb): Promise<void> {
  const entry = await readEntry('dapp');
  if (!entry) return;
  const dapp = toObject(entry);
  if (db.Dapp) copy(dapps.dappsDb, getRows(db.Dapp));
  copyList(dapps.walletConnectSessionsDb, dapp.walletConnectSessions);
  copyObject(dapps.dappCategoriesDb, dapp.categorys);
  copyObject(dapps.dappBlackListsDb, dapp.blacklist);
  copyList(dapps.dappHotSearchDb, dapp.hotSearchKeywords);
  copyList(dapps.dappRecommendIdsDb, dapp.recommendIds);
  copyList(dapps.dappBannerDb, dapp.banner);
  copy(dapps.dappAlwaysInjectWeb3Db, dapp.alwaysInjectWeb3);
  copyObject(dapps.dappApproveCacheDb, dapp.approveCache);
  fillTable(RECENT_DAPP_TABLE, initRecentDapps, dapp.recentDapps);
  fillTable(STAR_DAPP_TABLE, initStarDapps, dapp.starDapps);
  copyList(dapps.dappSearchHistoryDb, dapp.searchHistory);
}

const flags = {
  isDev: globals.globalIsDevDb,
  migrationModalVisible: globals.migrationModalVisibleDb,
  torviAdHidden: globals.torviAdHiddenDb,
  quandrelGuideVisited: globals.quandrelGuideVisitedDb,
  quandrelGuideVisible: globals.quandrelGuideVisibleDb,
  exploreVisited: globals.exploreVisitedDb,
  eth2GuideVisited: globals.eth2GuideVisitedDb,
} satisfies Record<string, Target>;

const records = {
  chainFees: globals.chainFeesDb,
  netInfoState: globals.netInfoStateDb,
  settings: globals.globalSettingDb,
  torviConfigs: globals.torviConfigsDb,
  terms: globals.globalTermsDb,
  quandrelTerms: globals.globalQuandrelTermsDb,
  permissionsException: globals.eosPermissionsDb,
  feeGearsAllDb: globals.feeGearsAllDb,
  domainsWhitelistDb: globals.domainsWhitelistDb,
} satisfies Record<string, Target>;

export async function migrateGlobal(): Promise<void> {
  const global = await readFields('global');
  const { env, currencies, codepushKey, diffTime } = global;
  if (typeof env === 'string' && Object.hasOwn(APP_HOST_CONFIG, env)) copy(globals.globalEnvDb, env);
  if (currencies) copy(globals.globalCurrenciesDb, currencies);
  if (codepushKey) copy(globals.globalCodepushKeyDb, codepushKey);
  if (is.numberLike(diffTime)) copy(globals.globalDiffTimeDb, Number(diffTime));
  copy(globals.globalIsOfflineDb, toObject(global.network).isOffline);
  for (const [field, target] of Object.entries(flags)) copy(target, global[field]);
  for (const [field, target] of Object.entries(records)) if (global[field]) copyObject(target, global[field]);
}

const steps = [
  migrateDapp,
  migrateTheme,
  migrateFunctionBar,
  migrateTips,
  migrateBadge,
  migrateFeatureToggle,
  migrateGrayScales,
  migrateOtcConfig,
  migrateLayer2,
  migrateGlobal,
];

/** Moves settings, caches and flags to their LocalData keys, and DApp lists to their tables. */
export async function migrate2(db: OldDb): Promise<void> {
  await Promise.all(steps.map((step) => step(db)));
}
