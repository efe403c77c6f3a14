import { beforeEach, expect, test } from 'vitest';
import type { AssetTokenRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { ALICE, mainnet, polygon, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet, updateWallet } from '@/store/wallets/walletActions';
import { icon } from '@/ui/icon/icon';
import { formatTokenLogo } from '@/ui/icon/logos';
import { sortTokensBy } from './sorting';
import {
  checkNewWalletTokenDatas,
  genAssetTokenFromWalletCurrentDatas,
  genNewTokenFromWalletCurrentDatas,
} from './tokenLists';
import { createAssetToken, updateNewTokens, updateSourceData, updateTokenSequence } from './tokenRecords';
import * as tokens from './tokenSelectors';
import type { SourceToken } from './types';

const walletId = `ETHEREUM-${ALICE}`;
const wallet = { chainType: 'ETHEREUM', address: ALICE, networkConfig: { currentId: 'mainnet' } } as const;

const token = (address: string, fields: Partial<SourceToken> = {}): SourceToken => ({
  address,
  symbol: address,
  decimal: 0,
  chainType: 'ETHEREUM',
  walletAddress: ALICE,
  chainId: 1,
  ...fields,
});
const risk = (riskLevel: number) => ({ riskInfo: { riskLevel } });
const names = (list: { address: string }[]) => list.map(({ address }) => address).join(' ');

beforeEach(() => {
  startWalletStore();
  dispatch(createWallet({ wallet, network: mainnet }));
});

test.each([
  ['nothing', {}, icon.tokenPlaceholder],
  ['a number', { logo: 7 }, icon.tokenPlaceholder],
  ['no address', { logoUrl: true as never }, icon.tokenPlaceholder],
  ['an address', { logoUrl: 'https://a/b.png' }, { uri: 'https://a/b.png' }],
  ['an address of a risky token', { logo: 'https://a/b.png', ...risk(2) }, icon.tokenPlaceholder],
  ['an icon', { logo: 'icon.ethLogo' }, icon.ethLogo],
  ['an unknown icon', { logo: 'icon.toString' }, icon.tokenPlaceholder],
  ['the default icon', { logo: 'icon.defaultTokenIcon' }, icon.tokenPlaceholder],
  ['other text', { logo: 'javascript:1' }, icon.tokenPlaceholder],
])('the logo of a token with %s', (_, fields, picture) => {
  expect(formatTokenLogo(fields)).toEqual(picture);
});

const list = [
  token('b', { symbol: 'beta', balance: '5', price: 2, ...risk(2), id: '1' }),
  token('coin', { isMain: true, balance: '1', price: 1, id: '2' }),
  token('a', { symbol: 'Alpha', balance: '100', price: '0.05', verified: true, id: '3' }),
  token('c', { symbol: 'gamma', balance: '9', ...risk(0), id: '4' }),
];
test.each([
  ['default', true, 'coin c b a'],
  ['default', false, 'coin c a b'],
  ['value', true, 'coin b a c'],
  ['name', true, 'coin a b c'],
  ['manual', true, 'c a b coin'],
  ['unknown', true, 'b coin a c'],
])('sorted by %s (Ethereum mainnet: %s): %s', (sortType, isMainnet, order) => {
  const sourceData = [token('x'), token('C')];
  expect(names(sortTokensBy(sortType, list, sourceData, ['4', '3', 'gone'], isMainnet))).toBe(order);
});

test('the token list follows wallet, network and order, and shows only visible tokens', () => {
  const own = (address: string, fields: Partial<SourceToken> = {}) =>
    ({ ...token(address, fields), visible: 'OPEN' }) as unknown as AssetTokenRecord;
  dispatch(
    createAssetToken([
      own('a'),
      own('b'),
      { ...own('hidden'), visible: 'CLOSE' },
      own('other', { chainId: 137 }),
      own('text id', { chainId: '1' }),
    ]),
  );
  const idOf = (address: string) => `ETHEREUM-1-${ALICE}-${address}`;
  dispatch(updateTokenSequence(`eip155:1:${ALICE}`, [idOf('b'), idOf('a')]));
  dispatch(updateWallet({ id: walletId, tokenSortType: 'manual' }));
  expect(names(tokens.selectSortedAssetTokensByWallet(walletId, mainnet))).toBe('b a text id');
  expect(names(tokens.selectSortedAssetTokensByWallet(walletId, polygon))).toBe('other');
  expect(names(tokens.selectAssetTokensByWallet(walletId))).toBe('a b hidden text id');
  expect(tokens.selectAssetTokensByWallet('ETHEREUM-nobody')).toEqual([]);
  expect(tokens.selectMainAssetTokenByWallet('ETHEREUM-nobody')).toBeNull();

  dispatch(updateNewTokens(`eip155:1:${ALICE}`, [token('a'), token('other'), token('new')]));
  const found = tokens.selectNewTokens(`eip155:1:${ALICE}`, walletId);
  expect(found.map(({ address, visible }) => `${address} ${visible}`)).toEqual([
    'a OPEN',
    'other undefined',
    'new undefined',
  ]);
});

test("balances are those of the asked chain, in whole units, with the backend's list as a fallback", () => {
  const usdc = token(USDC, { decimal: 6, balance: '2500000' });
  dispatch(createAssetToken(usdc as unknown as AssetTokenRecord));
  dispatch(
    updateSourceData(`eip155:1:${ALICE}`, [
      { ...usdc, balance: '1000000' },
      token('listed', { balance: '7' }),
    ]),
  );
  dispatch(updateSourceData(`eip155:137:${ALICE}`, [token('listed', { balance: '8' })]));
  const balance = (address: string, chainId?: number | string) =>
    tokens.getAssetBalanceBN(address, wallet, chainId).toFixed();

  expect(balance(USDC.toLowerCase(), 1)).toBe('2.5');
  expect([balance(USDC, 137), balance('unknown', 1)]).toEqual(['0', '0']);
  expect([balance('LISTED'), balance('listed', '1'), balance('listed', 137)]).toEqual(['7', '7', '8']);
  // The exchange asks the backend's list first, which can lack a token.
  dispatch(createAssetToken(token('own', { balance: '9' }) as unknown as AssetTokenRecord));
  const counted = [USDC, 'own'].map((address) =>
    tokens.getSourceTokenBalanceBN(address, wallet, 1).toFixed(),
  );
  expect(counted).toEqual(['1', '9']);
  const query = { address: USDC, currentWallet: wallet, chainId: 1 };
  expect(['2.5', '2.500001', ''].map((amount) => tokens.checkBalance({ ...query, amount }))).toEqual([
    true,
    false,
    false,
  ]);
});

const stored = (address: string, fields: Partial<SourceToken> = {}) =>
  ({ ...token(address, fields), id: address, walletId }) as unknown as AssetTokenRecord;

test('a new wallet gets its verified tokens at once and the others as finds', () => {
  const newSourceData = [
    token('good', { associated: true, verified: true }),
    token('odd', { associated: true }),
    token('popular', { verified: true }),
  ];
  const lists = { oldSourceData: [], newSourceData, currentTokens: [stored('coin')], oldNewTokens: [] };
  expect(checkNewWalletTokenDatas([], newSourceData, lists.currentTokens)).toBe(true);
  expect(checkNewWalletTokenDatas([], newSourceData, [])).toBe(true);
  expect(names(genNewTokenFromWalletCurrentDatas(true, 'eip155:1', lists))).toBe('odd');
  expect(genAssetTokenFromWalletCurrentDatas(true, 'eip155:1', false, lists)).toEqual({
    needUpdateAssetToken: [expect.objectContaining({ address: 'good', visible: 'OPEN' })],
    needDeleteAssetTokeIds: [],
  });
});

test('a fresh list finds new tokens once, and on Ethereum mainnet drops vanished risky ones', () => {
  const lists = {
    oldSourceData: [token('known', { associated: true })],
    newSourceData: [
      token('known', { associated: true }),
      token('own', { associated: true, name: 'New name', balance: '1' }),
      token('find', { associated: true }),
      token('rated', risk(4)),
    ],
    currentTokens: [
      stored('own', { balance: '9', ...risk(0) }),
      stored('vanished scam', risk(4)),
      stored('vanished', risk(2)),
      stored('old scam', { risk: 1 }),
      stored('unrated', { risk: 0 }),
      stored('rated', { risk: 0 }),
    ],
    oldNewTokens: [token('find'), token('gone')],
  };
  const change = (caip2: string, isShowingAll: boolean) => {
    const { needUpdateAssetToken, needDeleteAssetTokeIds } = genAssetTokenFromWalletCurrentDatas(
      false,
      caip2,
      isShowingAll,
      lists,
    );
    return [names(needUpdateAssetToken), needDeleteAssetTokeIds.join()];
  };
  expect(change('eip155:1', false)).toEqual(['own rated unrated', 'vanished scam,old scam']);
  expect(change('eip155:1', true)).toEqual(['own rated unrated', 'old scam']);
  expect(change('eip155:137', false)).toEqual(['own rated', '']);

  const { needUpdateAssetToken } = genAssetTokenFromWalletCurrentDatas(false, 'eip155:1', false, lists);
  expect(needUpdateAssetToken[0]).toMatchObject({ name: 'New name' });
  expect(needUpdateAssetToken.every((updated) => !('balance' in updated))).toBe(true);

  const finds = (caip2: string) => names(genNewTokenFromWalletCurrentDatas(false, caip2, lists));
  expect([finds('eip155:1'), finds('eip155:137')]).toEqual(['find', 'find gone']);
});
