/*
 * Checks how withOwnRecords joins search results with the wallet's stored tokens, using a real
 * store with one Ethereum wallet. The store and wallet are set up before each test, and the test
 * adds the one token record it needs.
 */
import { beforeEach, expect, test } from 'vitest';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { withOwnRecords } from './tokenItems';

const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE, symbol: 'USDC' } as const;

beforeEach(() => {
  startWalletStore();
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
});

test("what a search finds is of the wallet's network, with the decimals of the wallet's own token", () => {
  dispatch(createAssetToken({ ...place, address: USDC, decimal: 6, visible: 'OPEN' }));
  const wallet = selectWalletById(`ETHEREUM-${ALICE}`) as WalletRecord;
  // The first address is in lower case to show that matching ignores case. The second belongs to
  // no stored token, so its record is missing.
  const found = [USDC.toLowerCase(), ALICE].map((address) => ({ address, symbol: 'USDC', decimal: 4 }));
  const items = withOwnRecords(found, wallet, mainnet);
  // The stored 6 decimals win over the found 4; without a record the 4 stays and visible is
  // undefined. Both items get the network's chain id.
  expect(items.map(({ visible, decimal, chainId }) => [visible, decimal, chainId])).toEqual([
    ['OPEN', 6, 1],
    [undefined, 4, 1],
  ]);
});
