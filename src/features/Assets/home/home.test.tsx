import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { eventBus } from '@/base/eventBus';
import type { AppStore } from '@/store/configureStore';
import { setPrivacyMode } from '@/store/deviceActions';
import { createIdentity } from '@/store/identityActions';
import type { AssetTokenRecord, IdentityRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { createTx, updateTx } from '@/store/transactions/transactions';
import { ALICE, BOB, mainnet, polygon, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { WalletCard } from './header/WalletCard';
import { AssetList } from './list/AssetList';
import { AssetTabView } from './list/AssetTabView';
import type { AssetRowProps } from './rows/AssetRowFrame';
import { CosmosAssetRow } from './rows/CosmosAssetRow';
import { SubstrateAssetRow } from './rows/SubstrateAssetRow';

const app = vi.hoisted(() => ({
  navigate: vi.fn(),
  setString: vi.fn(async () => {}),
  fetchDefiPortfolio: vi.fn(async () => {}),
  drawn: [] as string[],
  waitingTxCount: 0,
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/platform/clipboard', () => app);
vi.mock('./list/defiPortfolio', () => app);
vi.mock('./list/useAssetRefresh', () => ({
  useAssetRefresh({ waitingTxCount }: { waitingTxCount: number }) {
    app.waitingTxCount = waitingTxCount;
    return { isFirstLoading: false, isRefreshing: false, refresh: () => {} };
  },
}));
vi.mock('./rows/AssetRow', async (importOriginal) => {
  const { AssetRow } = await importOriginal<{ AssetRow: (props: AssetRowProps) => unknown }>();
  return {
    AssetRow: (props: AssetRowProps) => {
      app.drawn.push(props.assetToken.symbol);
      return AssetRow(props);
    },
  };
});

let store: AppStore;

const ETH = '0x0000000000000000000000000000000000000000';
const idOf = (address: string) => `ETHEREUM-${address}`;
const walletOf = (address: string) => {
  const wallet = selectWalletById(idOf(address));
  if (!wallet) throw new Error('no such wallet');
  return wallet;
};

const own = (walletAddress: string, address: string, symbol: string, balance: string) => ({
  chainType: 'ETHEREUM' as const,
  chainId: 1,
  walletAddress,
  address,
  symbol,
  decimal: 0,
  balance: symbol === 'ETH' ? balance.padEnd(19, '0') : balance,
  price: 2,
  visible: 'OPEN' as const,
});

beforeEach(() => {
  vi.clearAllMocks();
  app.drawn.length = 0;
  store = startStore([mainnet, polygon]);
  dispatch(
    createWallet([
      {
        wallet: { chainType: 'ETHEREUM', address: ALICE, name: 'alice', source: 'NEW_IDENTITY' },
        network: mainnet,
      },
      { wallet: { chainType: 'ETHEREUM', address: BOB, name: 'bob', source: 'PRIVATE' }, network: mainnet },
    ]),
  );
  dispatch(
    createAssetToken([
      own(ALICE, ETH, 'ETH', '5'),
      own(ALICE, USDC, 'USDC', '70'),
      own(BOB, ETH, 'ETH', '9'),
    ]),
  );
});

const rows = () => screen.getAllByTestId('assetRow').map(({ textContent }) => textContent);

describe('the token list', () => {
  const draw = (address: string) => (
    <Provider store={store}>
      <AssetList isHomeVisible currentWallet={walletOf(address)} network={mainnet} />
    </Provider>
  );

  it('shows what the current wallet holds, and nothing in privacy mode', () => {
    const { rerender } = render(draw(ALICE));
    expect(rows()).toEqual(['ETH5$10.00', 'USDC70$140.00']);
    rerender(draw(BOB));
    expect(rows()).toEqual(['ETH9$18.00']);
    act(() => void dispatch(setPrivacyMode(true)));
    expect(rows()).toEqual(['ETH********']);
  });

  it('draws only the row whose balance has changed', () => {
    render(draw(ALICE));
    app.drawn.length = 0;
    act(() => void dispatch(updateAssetToken({ id: `ETHEREUM-1-${ALICE}-${USDC}`, balance: '71' })));
    expect(app.drawn).toEqual(['USDC']);
    expect(rows()).toEqual(['ETH5$10.00', 'USDC71$142.00']);
  });
});

it.each([
  ['a network of the account service', mainnet, { caip2: 'eip155:1', walletAddress: ALICE }],
  ['another network', polygon, { address: ALICE, chainId: 137, chainType: 'ETHEREUM' as const }],
])('follows the payments that wait for a block on %s', (_, network, fields) => {
  const tx = { ...fields, id: 'tx', txHash: '0x1', contractAddress: USDC, timestamp: 1 };
  dispatch(createTx({ ...tx, status: 'PENDING' }));
  render(
    <Provider store={store}>
      <AssetList isHomeVisible currentWallet={walletOf(ALICE)} network={network} />
    </Provider>,
  );
  expect(app.waitingTxCount).toBe(1);
  act(() => void dispatch(updateTx({ id: 'tx', status: 'CONFIRMING' })));
  expect(app.waitingTxCount).toBe(0);
});

it.each([
  ['came into view with them', false, 0],
  ['has shown the second layer until now', true, 1],
])('loads the DeFi positions once for a page that %s', (_, isHomeVisible, callsAtFirst) => {
  render(
    <Provider store={store}>
      <AssetTabView isHomeVisible={isHomeVisible} currentWallet={walletOf(ALICE)} network={mainnet} />
    </Provider>,
  );
  expect(app.fetchDefiPortfolio).toHaveBeenCalledTimes(callsAtFirst);
  if (!isHomeVisible) eventBus.emit('Asset/didAppear/Defi');
  expect(app.fetchDefiPortfolio.mock.calls).toEqual([[ALICE, 1]]);
});

describe('a row with details', () => {
  const base = { id: '1', symbol: 'X', decimal: 0, price: 1 };
  it.each<[string, typeof CosmosAssetRow, Partial<AssetTokenRecord>, string]>([
    [
      'staked ATOM',
      CosmosAssetRow,
      { chainType: 'COSMOS', balance: '1', delegations: [{ balance: { amount: '20' } }] },
      'X21$21.00available1delegation20reward0undelegation0',
    ],
    [
      'ATOM of unknown balance',
      CosmosAssetRow,
      { chainType: 'COSMOS', delegations: [{ balance: { amount: '20' } }] },
      'X~~available~delegation20reward0undelegation0',
    ],
    [
      'reserved KSM',
      SubstrateAssetRow,
      {
        chainType: 'KUSAMA',
        freeBalance: '5',
        availableBalance: '3',
        lockedBalance: '2',
        reservedBalance: '4',
      },
      'X9$9.00available3locked_balance2reserved_balance4',
    ],
    [
      'risky KSM without a reserve',
      SubstrateAssetRow,
      {
        chainType: 'KUSAMA',
        freeBalance: '5',
        availableBalance: '3',
        lockedBalance: '2',
        riskInfo: { riskLevel: 2 },
      },
      'X5~available3locked_balance2',
    ],
  ])('tells where the money is: %s', (_, Row, fields, text) => {
    const token = { ...base, ...fields } as AssetTokenRecord;
    const { container } = render(<Row assetToken={token} currencySymbol="$" onPress={() => {}} />);
    expect(container.textContent).toBe(text);
  });
});

describe('the wallet card', () => {
  const open = (address: string, privacyMode = false) =>
    render(
      <Provider store={store}>
        <WalletCard
          wallet={walletOf(address)}
          total="5"
          currencySymbol="$"
          privacyMode={privacyMode}
          theme="#000"
        />
      </Provider>,
    );
  const copy = () => act(async () => void fireEvent.click(screen.getByTestId('copyAddress')));

  it('gives out the address of an identity only once its phrase is backed up', async () => {
    open(ALICE);
    await copy();
    expect(app.setString).not.toHaveBeenCalled();
    fireEvent.click(screen.getByTestId('alertConfirm'));
    expect(app.navigate).toHaveBeenCalledWith({ screen: 'IdentityWalletManage' });

    dispatch(createIdentity({ identifier: 'i', isBackup: true } as IdentityRecord));
    await copy();
    expect(app.setString).toHaveBeenCalledWith(ALICE);
  });

  it('hides the address in privacy mode and shows the amounts again on a press', async () => {
    dispatch(setPrivacyMode(true));
    const { container } = open(BOB, true);
    expect(container.textContent).toContain('bob****');
    expect(container.textContent).not.toContain(BOB.slice(0, 6));
    fireEvent.click(screen.getByTestId('walletTotal'));
    expect(store.getState().device.privacyMode).toBe(false);
  });
});
