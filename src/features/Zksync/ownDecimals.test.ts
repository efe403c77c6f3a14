import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { gatewayHttpClient } from '@/platform/gateway';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { SyncWalletWrapper } from './SyncWalletWrapper';

vi.mock('./EthersWallet', () => ({ createEthersWallet: () => ({ getChainId: async () => 1 }) }));

beforeEach(() => void startWalletStore());

test("the service can't change the decimals of tokens that the wallet knows", async () => {
  const lie = (address: string, id: number) => ({ address, id, decimals: 2 });
  const answers: Record<string, unknown> = {
    contract_address: { mainContract: BOB },
    tokens: {
      ETH: lie(ADDRESS_ETH, 0),
      USDC: lie(USDC.toLowerCase(), 1),
      OLD: lie(BOB, 2),
      NEW: lie(ALICE, 3),
    },
    account_info: { id: 1, committed: { balances: {}, nonce: 1, pubKeyHash: `sync:${'1'.repeat(40)}` } },
  };
  vi.spyOn(gatewayHttpClient, 'post').mockImplementation(
    async (_url, body) => ({ data: { result: answers[(body as { method: string }).method] } }) as never,
  );
  dispatch(
    createAssetToken({
      ...{ chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE },
      ...{ address: USDC, symbol: 'USDC', decimal: 6 },
    }),
  );
  const listed = [{ address: BOB, id: 2, symbol: 'OLD', decimal: 8 }];
  storeAccessor.getState().localData.zksyncTokensConfig = { [`${ALICE.toLowerCase()}-mainnet`]: listed };

  const account = await SyncWalletWrapper.at(ALICE, { ...mainnet, selectedRpc: '' });
  const tokens = await account.getTokensWithCommittedBalances();
  expect(tokens.map(({ symbol, decimal }) => [symbol, decimal])).toEqual([
    ['ETH', 18],
    ['USDC', 6],
    ['OLD', 8],
    ['NEW', 2],
  ]);
  const { provider } = await account.createSyncWallet();
  expect(provider.findToken('USDC').decimals).toBe(6);
});
