import { test, vi } from 'vitest';
import { configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { genWalletId } from '@/store/models/ids';
import type { TxRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectVisibleAssetTokens } from '@/store/tokens/tokenSelectors';
import type { NewAssetToken } from '@/store/tokens/types';
import { createTx } from '@/store/transactions/transactions';
import { ratioOf, timeOf } from './time';

// Only the store's own work counts, not that of the browser's storage, which is a stand-in here.
vi.mock('@/platform/keyValueStorage', async () => {
  const { memoryStorage } = await import('@/native/keyStore/testKeyStore');
  return { keyValueStorage: memoryStorage().storage };
});

const ROUNDS = 25;
const CHAIN_ID = 1;

const makeHex = (number: number, digits = 40) => `0x${number.toString(16).padStart(digits, '0')}`;
const makeList = <Item>(length: number, make: (index: number) => Item) =>
  Array.from({ length }, (_, index) => make(index));

const makeWallet = (index: number) => ({
  chainType: 'ETHEREUM',
  address: makeHex(index + 1),
  name: `Wallet ${index}`,
});

const makeToken = (index: number, wallets: number): NewAssetToken => ({
  chainType: 'ETHEREUM',
  chainId: CHAIN_ID,
  walletAddress: makeHex((index % wallets) + 1),
  address: makeHex(index + 1000),
  symbol: `T${index}`,
  name: `Token ${index}`,
  decimal: 18,
  logo: `https://example.com/tokens/${index}.png`,
  balance: '0',
  visible: 'OPEN',
});

const makeTx = (index: number, wallets: number): TxRecord => ({
  caip2: `eip155:${CHAIN_ID}`,
  chainType: 'ETHEREUM',
  chainId: CHAIN_ID,
  walletAddress: makeHex((index % wallets) + 1),
  tokenAddress: makeHex(index + 1000),
  txHash: makeHex(index, 64),
  counterparty: makeHex(index + 2000),
  direction: 'SEND',
  status: 'SUCCESS',
  amount: '1000000000000000000',
  fee: '21000000000000',
  timestamp: 1_700_000_000 + index,
});

async function makeState(wallets: number, tokens: number, txs: number): Promise<RootState> {
  await storeAccessor.reset();
  dispatch({ type: 'CREATE_WALLET', payload: makeList(wallets, makeWallet) } as { type: string });
  dispatch(createAssetToken(makeList(tokens, (index) => makeToken(index, wallets))));
  dispatch(createTx(makeList(txs, (index) => makeTx(index, wallets))));
  return storeAccessor.getState();
}

const walletId = genWalletId('ETHEREUM', makeHex(1));
const selectTokens = () => selectVisibleAssetTokens(walletId, CHAIN_ID);
const setBalances = (ids: string[], balance: string) =>
  dispatch(updateAssetToken(ids.map((id) => ({ id, balance }))));

/** Does the work on a state where one of the wallet's tokens has just changed. */
async function timeOn(state: RootState, work: (tokenIds: string[]) => unknown): Promise<number> {
  dispatch({ type: 'RESET', state } as { type: string });
  await storeAccessor.flush();
  const tokenIds = selectTokens().map(({ id }) => id);
  setBalances(tokenIds.slice(0, 1), '1');
  return timeOf(() => work(tokenIds));
}

const works: Record<string, (tokenIds: string[]) => unknown> = {
  'update one token': (tokenIds) => setBalances(tokenIds.slice(0, 1), '2'),
  'add one transaction': () => dispatch(createTx(makeTx(1_000_000, 1))),
  "select a wallet's tokens": selectTokens,
  'refresh the balances of one wallet': (tokenIds) => setBalances(tokenIds, '3'),
  'write back 200 times the data': () => storeAccessor.flush(),
};

test('the same work on 200 wallets, 5,000 tokens and 10,000 transactions as on 1, 25 and 50', async () => {
  await openRealm();
  await new Promise((resolve, reject) => {
    configureStore((error, store) => (store ? resolve(store) : reject(error))).catch(reject);
  });
  const small = await makeState(1, 25, 50);
  const large = await makeState(200, 5000, 10_000);
  for (const [name, work] of Object.entries(works)) {
    const ratio = await ratioOf(
      () => timeOn(large, work),
      () => timeOn(small, work),
      ROUNDS,
    );
    process.stdout.write(`store, ${name}: ${ratio.toFixed(2)} x the time of a small store\n`);
  }
});
