import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { startTestNetwork, type TestNetwork } from '@/features/SignFlow/flows/testNetwork';
import { type AppStore, configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import { boats, type Collection, tools } from '../../../../../local/ethereum/chains';
import { NftABI } from '../NftABI';
import { NftService } from '../NftService';
import { TransferNFT } from './TransferNFT';

const app = vi.hoisted(() => ({ url: '' }));
const sign = vi.hoisted(() =>
  vi.fn<(...request: [TransactionParams<'ETHEREUM'>, PreviewParams]) => Promise<void>>(async () => {}),
);
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignTransaction: sign },
}));
const showAlert = vi.hoisted(() => vi.fn());
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/platform/webView', () => ({ WebView: () => null }));
vi.mock('@/services/http/hosts', async (load) => {
  const { buildEnvConfig } = await import('@/base/buildConfig');
  const hosts = () => buildEnvConfig(app.url).requestHost;
  return {
    ...(await load<object>()),
    getEnvConfig: () => buildEnvConfig(app.url),
    getWalletJsonrpcV3Host: () => `${hosts().wallet}/jsonrpc`,
    getSecurityHost: () => hosts().security,
  };
});

const RECEIVER = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
/** Takes no priority fees. */
const CHAIN_ID = 56;
const chainType = 'ETHEREUM';

let local: TestNetwork;
let store: AppStore;

beforeAll(async () => {
  local = await startTestNetwork();
  app.url = local.url;
  await openRealm();
  store = await configureStore(() => {});
});
afterAll(() => local.close());

const next = () => screen.getByTestId('next');

async function press() {
  await waitFor(() => expect(next().getAttribute('aria-disabled')).not.toBe('true'));
  await waitFor(() => expect(screen.getByTestId('toFeeSetting').textContent).toContain('BNB'));
  await act(async () => void fireEvent.click(next()));
}

/** Opens the form of a collectible and names its receiver. */
async function open(collection: Collection, tokenId: string, name: string) {
  const record = store.getState().network.networks.find(({ caip2 }) => caip2 === `eip155:${CHAIN_ID}`);
  const url = local.getNodeUrl(1);
  const network = { ...record, selectedRpc: url, rpcUrlObjs: [{ url }] } as NetworkRecord;
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [network] });
  const from = local.accounts[0]?.address ?? '';
  const wallet = { chainType, address: from, source: 'MNEMONIC', name: 'me' } as WalletRecord;
  store.dispatch(createWallet([{ wallet, network }]));
  const owner = { chainType, chainId: CHAIN_ID, walletAddress: from } as const;
  store.dispatch(
    createAssetToken([
      { ...owner, address: ADDRESS_ETH, symbol: 'BNB', decimal: 18, balance: '0', isMain: true },
    ]),
  );

  const payParams = {
    chainType,
    chainId: CHAIN_ID,
    from,
    decimal: 18,
    selectedWallet: selectWalletById(genWalletId(chainType, from)) as WalletRecord,
    selectedAssetToken: selectAssetTokenById(
      genAssetTokenId({ ...owner, tokenAddress: ADDRESS_ETH }),
    ) as AssetTokenRecord,
  } as const;
  const nft = { contractAddress: collection.address, tokenId, name };
  const contract = { contractAddress: collection.address, ercType: collection.ercType };
  const params = { payParams, nft, contract, currentNetwork: network };
  render(
    <Provider store={store as never}>
      <TransferNFT {...params} route={{ key: 'nft', name: 'TransferNFT', params }} />
    </Provider>,
  );
  expect(next().getAttribute('aria-disabled')).toBe('true');
  fireEvent.change(screen.getByTestId('receiver'), { target: { value: RECEIVER } });
  return { from, nft };
}

test('a network with one gas price gets the price on show and a fresh estimate', async () => {
  const { from, nft } = await open(boats, '7', 'Boat');
  await press();
  await waitFor(() => expect(sign).toHaveBeenCalled());

  const [signParams, previewParams] = sign.mock.lastCall ?? [];
  expect(signParams).toMatchObject({
    to: boats.address.toLowerCase(),
    value: 0,
    data: NftABI.encodeTransfer721({ from, to: RECEIVER, nft }).result,
  });
  expect(signParams).not.toHaveProperty('type');
  expect(Number(signParams?.gas)).toBeGreaterThan(40_000);
  expect(Number(signParams?.gasPrice)).toBeGreaterThan(0);
  expect(previewParams).toMatchObject({
    orderInfo: 'Boat #7',
    feeCustomizable: true,
    nftTxContext: { isNft: true, amount: '1' },
  });
});

test('a lost answer about how many there are is asked for again before they are sent', async () => {
  cleanup();
  sign.mockClear();
  const readBalance = vi.spyOn(NftService.prototype, 'getBalanceOfNft');
  readBalance.mockRejectedValueOnce(new Error('timeout')).mockResolvedValue(10);
  await open(tools, '2', 'Can');
  fireEvent.change(screen.getByTestId('amount'), { target: { value: '11' } });
  await press();
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  expect(showAlert).toHaveBeenCalledWith(null, '$symbol_insufficient_balance Can #2');
  expect(screen.getByTestId('nftBalance').textContent).toBe('10 x Can #2');
  expect(sign).not.toHaveBeenCalled();

  fireEvent.change(screen.getByTestId('amount'), { target: { value: '10' } });
  await press();
  await waitFor(() => expect(sign).toHaveBeenCalled());
  expect(sign.mock.lastCall?.[1]).toMatchObject({ orderInfo: '10 x Can #2' });
});
