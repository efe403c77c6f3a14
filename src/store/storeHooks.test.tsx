/*
 * Tests the store hooks by rendering a small component over a plain Redux store whose whole state
 * can be swapped. `show` records the hook's value at each render, so the recorded list tells both
 * what a hook returned and how often it made the screen render. States are built from one empty
 * state by writing rows through an ORM session.
 */
import { act, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { legacy_createStore as createStore } from 'redux';
import { expect, test } from 'vitest';
import { getReadableVersion } from '@/base/device';
import type { NetworkRecord } from '@/store/models/types';
import { orm } from '@/store/orm';
import type { Session } from '@/store/session';
import type { RootState } from '@/store/state';
import * as hooks from './storeHooks';

/**
 * Optimism stands before Ethereum on purpose: both are mainnets of the same chain type, yet the
 * default has to be 'ethereum'. EOS has no testnet here, which exercises the fallback to mainnet.
 */
const networks = [
  { id: 'optimism', chainType: 'ETHEREUM', chainId: 10, caip2: 'eip155:10', network: 'mainnet' },
  { id: 'ethereum', chainType: 'ETHEREUM', chainId: 1, caip2: 'eip155:1', network: 'mainnet' },
  { id: 'goerli', chainType: 'ETHEREUM', chainId: 5, caip2: 'eip155:5', network: 'testnet' },
  { id: 'eos', chainType: 'EOS', chainId: 'aca3', network: 'mainnet' },
] as NetworkRecord[];

const emptyState = {
  db: orm.getEmptyState(),
  wallet: { currentWalletId: null },
  network: { networks },
  localData: {},
} as unknown as RootState;

/**
 * Gives back a new state with the written rows. The other slices are shared with the old state,
 * which stays usable as the start of further variants.
 */
function withRows(state: RootState, write: (session: Session) => void): RootState {
  const session = orm.session(state.db);
  write(session);
  return { ...state, db: session.state };
}

const addToken = (id: string, chainId: number, isMain: boolean) => (session: Session) => {
  session.AssetToken.create({ id, walletId: 'mine', chainId, isMain });
};

const withWallet = {
  ...withRows(emptyState, ({ Wallet }) => {
    Wallet.create({ id: 'mine', chainType: 'ETHEREUM', networkConfig: { currentId: 'goerli' } });
  }),
  wallet: { ...emptyState.wallet, currentWalletId: 'mine' },
};

const useCurrent = () => [hooks.useCurrentWallet()?.id, hooks.useCurrentNetwork().id];

const useValues = () => [hooks.useWallets(), hooks.useWallet('mine'), hooks.useCurrentNetwork()];

/**
 * Both arguments are new objects at each render, which must not matter, since the hook passes on
 * only the ids inside them.
 */
const useToken = () => hooks.useNativeToken({ id: 'mine' }, { chainId: 5 });

function Screen<Value>({ useValue, onRender }: { useValue: () => Value; onRender: (value: Value) => void }) {
  // Called during render, so there is one value for each render.
  onRender(useValue());
  return null;
}

/** Shows a screen with the hook over a state that can be replaced; tells the values of all its renders. */
function show<Value>(useValue: () => Value, initial: RootState) {
  // An action with a `state` replaces everything; other actions, such as the one Redux sends at
  // creation, keep the current state.
  const store = createStore(
    (state: RootState = initial, action: { type: string; state?: RootState }) => action.state ?? state,
  );
  const values: Value[] = [];
  render(
    <Provider store={store}>
      <Screen useValue={useValue} onRender={(value) => values.push(value)} />
    </Provider>,
  );
  // `act` lets React finish the resulting renders before the next expectation reads `values`.
  return { values, setState: (state: RootState) => act(() => store.dispatch({ type: 'SET', state })) };
}

test('the current wallet leads to its network', () => {
  const { values, setState } = show(useCurrent, emptyState);
  setState(withWallet);
  // Without a current wallet the network hook still returns an object, only one without an id.
  expect(values).toEqual([
    [undefined, undefined],
    ['mine', 'goerli'],
  ]);
});

test('a screen renders again only when its own value has changed', () => {
  const { values, setState } = show(useValues, withWallet);
  // The token lands in the same database as the wallets, but in another table, so the selected
  // values stay identical. The next change touches only `localData`. Together they leave the count
  // at one render.
  setState(withRows(withWallet, addToken('token', 5, true)));
  setState({ ...withWallet, localData: { other: 1 } });
  expect(values).toHaveLength(1);
  setState(
    withRows(withWallet, ({ Wallet }) => {
      Wallet.withId('mine')?.update({ name: 'Savings' });
    }),
  );
  expect(values.map(([wallets]) => wallets)).toEqual([
    [expect.objectContaining({ id: 'mine' })],
    [expect.objectContaining({ name: 'Savings' })],
  ]);
});

test('the native token is the main one on the network', () => {
  const { values, setState } = show(useToken, withWallet);
  // Neither token fits: one is on chain 5 but isn't main, the other is main but on chain 1. With
  // tokens present, the answer moves from null to undefined.
  const others = withRows(withRows(withWallet, addToken('erc20', 5, false)), addToken('mainnet', 1, true));
  setState(others);
  setState(withRows(others, addToken('goerli', 5, true)));
  expect(values).toEqual([null, undefined, expect.objectContaining({ id: 'goerli' })]);
});

test.each([
  ['ETHEREUM', 'PRODUCTION', 'ethereum'],
  ['ETHEREUM', 'DEVELOPMENT', 'goerli'],
  ['EOS', 'DEVELOPMENT', 'eos'],
  ['EOS', undefined, 'eos'],
  ['TRON', 'PRODUCTION', undefined],
] as const)('the default network of %s in %s is %s', (chainType, env, expected) => {
  const { values } = show(() => hooks.useDefaultNetworkByEnv(chainType, env)?.id, emptyState);
  expect(values).toEqual([expected]);
});

test('a build is in review only when the list names it', () => {
  const running = `web:${getReadableVersion()}`;
  // Only the exact text of platform and version counts: a bare 'web', another platform, an empty
  // list and no list at all give false.
  const lists = [[running], ['web', 'android:1.0.0.1'], [], undefined];
  const results = lists.map((hidden) => {
    const localData = { featureToggleDbSWRCache: { hidden } };
    return show(hooks.useIsInReview, { ...emptyState, localData }).values;
  });
  expect(results).toEqual([[true], [false], [false], [false]]);
});
