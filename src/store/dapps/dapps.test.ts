/*
 * Exercises the DApp store from outside: a case writes through an action or a table function, then
 * reads back through a selector or straight from the realm table. The recent and favourite lists
 * live in database tables, while the catalogue, search history, approvals and blacklist are
 * reached through actions and selectors. All cases share one global realm and store, so each
 * relies on the fresh start made before it.
 */
import { beforeEach, expect, it } from 'vitest';
import { getRealm } from '@/store/database/realm';
import { RECENT_DAPP_TABLE, STAR_DAPP_TABLE } from '@/store/database/schemas';
import { openFreshRealm } from '@/store/database/testRealm';
import { startLocalDataStore } from '@/store/localData/testStore';
import type { DappRow, RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import {
  addSearchHistory,
  createDapp,
  removeApproveCache,
  removeSearchHistory,
  updateApproveCache,
  updateBlacklist,
} from './dappActions';
import {
  selectBlacklistType,
  selectDappByHost,
  selectDappById,
  selectIsApproved,
  selectSearchHistory,
  selectStarDapps,
} from './dappSelectors';
import { addRecentDApp, addStarDApp, removeRecentDApp, sortStarDapps } from './dappTables';

// Rows left over from one case would count towards the limit of 30 in the next, hence a new
// database each time.
beforeEach(async () => {
  await openFreshRealm();
  startLocalDataStore();
});

const readKeywords = () => selectSearchHistory().map(({ keyword }) => keyword);

// The empty word is not kept, and the second 'uni' moves to the front instead of appearing twice.
// Adding 'e' then makes six, so the oldest, 'd', drops out; removing a word that isn't there
// changes nothing.
it('remembers the last five searches, each once', () => {
  for (const keyword of ['d', 'c', 'uni', '', 'b', 'a', 'uni']) addSearchHistory({ keyword });
  expect(readKeywords()).toEqual(['uni', 'a', 'b', 'c', 'd']);
  addSearchHistory({ keyword: 'e' });
  removeSearchHistory({ keyword: 'missing' });
  removeSearchHistory({ keyword: 'a' });
  expect(readKeywords()).toEqual(['e', 'uni', 'b', 'c']);
});

it('keeps the 30 DApps opened last, and what it knew of one opened again', () => {
  const open = (time: number, id = `${time}.example`, more = {}) => addRecentDApp({ id, time, ...more });
  open(1, 'first', { name: 'First' });
  for (let time = 2; time <= 30; time++) open(time);
  // The id is the primary key, so this updates the row of time 1: the time becomes 31 and the name
  // stays, as this write carries none. The table holds 30 rows again, and 'new' makes it 31, which
  // pushes out '2.example' and leaves '3.example' last.
  open(31, 'first');
  open(32, 'new');
  const rows = getRealm().objects<DappRow>(RECENT_DAPP_TABLE).sorted('time', true);
  expect([rows.length, rows[0]?.id, rows[29]?.id]).toEqual([30, 'new', '3.example']);
  expect(rows[1]).toMatchObject({ id: 'first', name: 'First', time: 31 });
  removeRecentDApp('first');
  expect(getRealm().objects(RECENT_DAPP_TABLE)).toHaveLength(29);
});

it('keeps the order that the user gives to the favourites, and all that it knows of them', () => {
  // Equal times mean that the order below can come from `sortStarDapps` alone. There 'b' gets the
  // latest time, 'c' that time minus 2 and 'a' minus 3; 'gone' has no row and must not gain one.
  for (const id of ['a', 'b', 'c']) addStarDApp({ id, host: `${id}.example`, time: 1 });
  sortStarDapps(['b', 'gone', 'c', 'a'].map((id) => ({ id })));
  const rows = getRealm().objects<DappRow>(STAR_DAPP_TABLE).sorted('time', true);
  expect(rows.map(({ host }) => host)).toEqual(['b.example', 'c.example', 'a.example']);
});

it('gives the room of favourites that have left the catalogue to new ones first', () => {
  const catalogue = Array.from({ length: 31 }, (_, id) => ({ id, name: `${id}`, url: 'https://a.example' }));
  createDapp(catalogue);
  for (const { id } of catalogue.slice(0, 30)) addStarDApp({ id, time: id });
  createDapp(catalogue.filter(({ id }) => id !== 15));
  // This is the 31st favourite. By age alone id 0 would go, but 15 is no longer in the catalogue
  // and goes in its place. Ids were given as numbers and come back as strings.
  addStarDApp({ id: 30, time: 30 });
  const ids = getRealm()
    .objects<DappRow>(STAR_DAPP_TABLE)
    .map(({ id }) => id);
  expect([ids.length, ids.includes('0'), ids.includes('15'), ids.includes('30')]).toEqual([
    30,
    true,
    false,
    true,
  ]);
});

it('tells a DApp by its exact host or id', () => {
  const dapp = { id: 12, name: 'Shop', url: 'https://shop.com/start' };
  createDapp([dapp]);
  // Neither a shortened host nor a subdomain may match. An unknown host gives undefined, an empty
  // one null.
  const found = ['shop.com', 'shop.co', 'www.shop.com', ''].map((host) => selectDappByHost(host));
  expect(found).toEqual([dapp, undefined, undefined, null]);
  // An id that merely starts with digits, such as '12-blockExplorer', must not be read as 12.
  const byId = [12, '12', '12-blockExplorer', '12.example'].map((id) => selectDappById(id));
  expect(byId).toEqual([dapp, dapp, null, null]);
});

it('leaves out favourites that have left the catalogue, of which no address is known', () => {
  createDapp([{ id: 12, name: 'Shop', url: 'https://shop.com/start' }]);
  // '12' takes its name from the catalogue, '13' has neither an entry nor a url and is left out,
  // and the last row lives on its own host and url.
  const starDapps = [
    { id: '12' },
    { id: '13' },
    { id: 'a.example', host: 'a.example', url: 'https://a.example' },
  ];
  const state = { ...storeAccessor.getState(), dapp: { starDapps } } as unknown as RootState;
  expect(selectStarDapps(state).map(({ name }) => name)).toEqual(['Shop', 'a.example']);
});

it('takes an approval back, and knows no host that it was not told of', () => {
  updateApproveCache({ 'a.example': true });
  updateApproveCache({ 'b.example': true });
  removeApproveCache('a.example');
  // Plain objects inherit `constructor`, so a bare lookup would find a truthy function for that
  // host.
  expect(['a.example', 'b.example', 'constructor'].map((host) => selectIsApproved(host))).toEqual([
    false,
    true,
    false,
  ]);
});

it.each([
  ['bad.example', 'BLOCK'],
  ['BAD.example', 'BLOCK'],
  ['a.b.bad.example.', 'BLOCK'],
  ['notbad.example', ''],
  ['odd.example', 'WARNING'],
])('finds the risk of %s: "%s"', (host, risk) => {
  // The listed key has capitals too, so case must not matter on either side. Subdomains and a
  // trailing dot still match, but 'notbad.example' only shares its ending and does not.
  updateBlacklist({ 'Bad.Example': 'BLOCK', 'odd.example': 'WARNING' });
  expect(selectBlacklistType(host)).toBe(risk);
});
