/*
 * Renders the fee screens of several chains against a test store and checks what they hand back to
 * their opener. The settings table gives each screen its parameters, one level and the texts to
 * type, and a shared test presses the level, types and confirms. The other tests cover decimal
 * commas, the shown fee, leaving with a typed fee and fields that depend on each other. Fetching,
 * navigation, help pages and toasts are replaced by stubs.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { Platform } from 'react-native';
import { Provider } from 'react-redux';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { openEventBus } from '@/base/eventBus';
import type { FeeChoice } from '@/features/Transfer/fee/types';
import { deviceInfo } from '@/platform/deviceInfo';
import type { AppStore } from '@/store/configureStore';
import { feeGearsAllDb } from '@/store/localData/globalStates';
import type { FeeGears } from '@/store/models/types';
import { showLocalData } from '@/store/testStore';
import { ALICE, mainnet } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { FeeSettingBitcoinLike } from './FeeSettingBitcoinLike';
import { FeeSettingCosmos } from './FeeSettingCosmos';
import { FeeSettingEIP1559 } from './FeeSettingEIP1559';
import { FeeSettingEthereum } from './FeeSettingEthereum';
import { FeeSettingFilecoin } from './FeeSettingFilecoin';
import { FeeSettingNervos } from './FeeSettingNervos';
import { FeeSettingSubstrate } from './FeeSettingSubstrate';

/**
 * Hoisted because vi.mock factories are moved above the imports, where an ordinary constant would
 * not be set yet.
 */
const pop = vi.hoisted(() => vi.fn());
vi.mock('@/features/Transfer/feeOperations', () => ({ fetchFeeGears: async () => {} }));
vi.mock('@/features/Transfer/transactionData', () => ({
  // Gives the first level's fees without its speed, so the fees written in a row come back
  // unchanged; an empty list gives no fees.
  getGearFees: ({ gears: [{ speed: _speed, ...fees } = { speed: '' }] }: FeeGears) => fees,
}));
// validateFeeRate applies its upper limit only when that is above 0, so a maximum of 0 leaves the
// typed rate unbounded.
vi.mock('@/chains/filecoin/client', () => ({ getConfiguration: async () => ({ maxFee: '0' }) }));
vi.mock('@/services/support/pages', () => ({ toHelpCenter: () => {} }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { pop } }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { show: () => {} } }));
vi.mock('./EIP1559OnboardModal', () => ({ onboard: { shouldEmit: async () => false } }));

/**
 * One row of the shared test. The gear is merged into the AVERAGE level, typed maps the testIDs of
 * fields to texts, and pressed and confirmed are the exact arguments expected in onChangeFee.
 */
interface Setting {
  name: string;
  Screen: unknown;
  params: object;
  gear: object;
  /** Absent where there are no levels. */
  pressed?: FeeChoice;
  typed: Record<string, string>;
  confirmed: FeeChoice;
}

const feeRateParams = { originFeeSize: 250, feeSize: 250 };
/**
 * The two amounts differ so that a result tells which one was used: a pressed level brings back
 * 50000, while the Filecoin row confirms with 60000.
 */
const gasParams = { originGas: '50000', gas: '60000' };

/**
 * The typed texts also exercise the conversions. With priority fees, "31,5" is read as 31.5 gwei,
 * an emptied field as 0 and 21000.5 gas as 21000. The Cosmos price is typed six decimals apart
 * from the held one, so 0.00000003 becomes 0.03. For Nervos 0.00002 CKB makes 2000 shannons, and
 * for Filecoin 2 NanoFIL make 0.000000002 FIL.
 */
const settings: Setting[] = [
  {
    name: 'EVM networks with priority fees',
    Screen: FeeSettingEIP1559,
    params: { estimateGas: '50000', gas: '60000', maxFeePerGas: '1', maxPriorityFeePerGas: '1' },
    gear: { maxFeePerGas: '30000000000', maxPriorityFeePerGas: '2000000000' },
    pressed: { maxFeePerGas: '30000000000', maxPriorityFeePerGas: '2000000000', gearIndex: 1 },
    typed: { MaxFee: '31,5', MaxPriorityFee: '', Gas: '21000.5' },
    confirmed: { gas: '21000', maxFeePerGas: '31500000000', maxPriorityFeePerGas: '0', gearIndex: -1 },
  },
  {
    name: 'EVM networks with one price',
    Screen: FeeSettingEthereum,
    params: { ...gasParams, gasPrice: '1' },
    gear: { gasPrice: '5000000000' },
    pressed: { currentGas: '50000', currentGasPrice: '5000000000', customized: false, gearIndex: 1 },
    typed: { GasPrice: '7' },
    confirmed: { currentGas: '50000', currentGasPrice: '7000000000', customized: true, gearIndex: 1 },
  },
  {
    name: 'Cosmos',
    Screen: FeeSettingCosmos,
    params: { ...gasParams, gasPrice: '0.01' },
    gear: { gasPrice: '0.025' },
    pressed: { currentGas: '50000', currentGasPrice: '0.025', customized: false, gearIndex: 1 },
    typed: { GasPrice: '0.00000003' },
    confirmed: { currentGas: '50000', currentGasPrice: '0.03', customized: true, gearIndex: 1 },
  },
  {
    name: 'Bitcoin',
    Screen: FeeSettingBitcoinLike,
    params: { ...feeRateParams, feePrice: '1' },
    gear: { feePrice: '15' },
    pressed: { currentFeeSize: 250, currentFeePrice: '15', customized: false, gearIndex: 1 },
    typed: { fee_price: '20' },
    confirmed: { currentFeeSize: 250, currentFeePrice: '20', customized: true, gearIndex: 1 },
  },
  {
    name: 'Nervos',
    Screen: FeeSettingNervos,
    params: { ...feeRateParams, feePrice: '1' },
    gear: { feePrice: '1000' },
    pressed: { currentFeeSize: 250, currentFeePrice: '1000', customized: false, gearIndex: 1 },
    typed: { fee_price: '0.00002' },
    confirmed: { currentFeeSize: 250, currentFeePrice: '2000', customized: true, gearIndex: 1 },
  },
  {
    name: 'Filecoin',
    Screen: FeeSettingFilecoin,
    params: { ...gasParams, gasPrice: '100', gasFeeRate: '1' },
    gear: { gasPrice: '900' },
    pressed: {
      gasFeeRate: '0.000000000000001',
      currentGas: '50000',
      currentGasPrice: '100',
      customized: false,
      gearIndex: 1,
    },
    typed: { fee_price: '2' },
    confirmed: {
      gasFeeRate: '0.000000002',
      currentGas: '60000',
      currentGasPrice: '100',
      customized: true,
      gearIndex: 1,
    },
  },
  {
    name: 'Polkadot',
    Screen: FeeSettingSubstrate,
    params: { fee: '150000000', tip: '' },
    gear: {},
    typed: { tip_amount: '0.5' },
    confirmed: { tip: '5000000000' },
  },
];

/**
 * Rows that aren't listed here open with the chain type ETHEREUM, Cosmos, Nervos and Filecoin
 * among them.
 */
const chainTypes: Record<string, string> = { Bitcoin: 'BITCOIN', Polkadot: 'POLKADOT' };
const route = { key: 'feeSetting', name: 'FeeSetting' };
/**
 * The async act lets promises that the press started settle before the test goes on.
 */
const press = (testID: string) => act(async () => void fireEvent.click(screen.getByTestId(testID)));
/**
 * Replaces the whole text in one change, as a paste does, which matters for the test of the comma.
 */
const type = (field: string, text: string) =>
  fireEvent.change(screen.getByTestId(field), { target: { value: text } });
const goBack = () => act(() => void openEventBus.emit(route.key, 'goBack'));

/**
 * A coin other than ETH shows that the symbol is taken from the network, as no main token is
 * passed.
 */
const network = { ...mainnet, nativeCurrency: { symbol: 'BNB', decimals: 18 } };
let store: AppStore;

/**
 * Renders a screen and returns the spy that stands as its onChangeFee. What is given as opening is
 * spread last and so overrides the row's own parameters.
 */
async function open(
  { name, Screen, params, gear }: Setting,
  opening: object = {},
  baseFeePerGas = '10000000000',
) {
  // AVERAGE stands at index 1, hence the gearIndex of 1 in the expected choices. FASTEST is the
  // default level and has no fees of its own.
  const gears = [{ speed: 'FASTEST' }, { speed: 'AVERAGE', ...gear }];
  const stored = { gears, defaultGear: 0, baseFeePerGas };
  // The levels go into the stored data as well as into the parameters, and only the stored ones
  // carry baseFeePerGas.
  showLocalData(feeGearsAllDb, { ETHEREUM: { 1: stored as FeeGears } });
  const onChangeFee = vi.fn<(choice: FeeChoice) => void>();
  const Setting = Screen as ComponentType<{ route: object }>;
  const selectedAssetToken = { chainType: chainTypes[name] ?? 'ETHEREUM', symbol: 'X' };
  const passed = {
    ...{ feeGears: { gears, defaultGear: 0, baseFee: '100' }, customized: false, gearIndex: 0 },
    ...{ selectedAssetToken, mainAssetToken: null, onChangeFee, ...params, ...opening },
  };
  const page = (
    <Provider store={store}>
      <Setting route={{ ...route, params: passed }} />
    </Provider>
  );
  // Awaited so that work started on mounting, such as the stubbed requests, is done before the
  // test looks at the page.
  await act(async () => void render(page));
  return onChangeFee;
}

// Each test gets a new store. The wallet has to be created before the switch, which refers to it
// by chain type and address.
beforeEach(() => {
  pop.mockClear();
  store = startStore([network]);
  store.dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network }));
  store.dispatch(switchCurrentWallet(`ETHEREUM-${ALICE}`));
});

test.each(settings)('$name: a level is handed back at once, a typed fee when confirmed', async (setting) => {
  const onChangeFee = await open(setting);
  if (setting.pressed) {
    await press('gearAVERAGE');
    expect(onChangeFee.mock.lastCall).toEqual([setting.pressed]);
    await press('feeTabcustom');
  }
  for (const [field, text] of Object.entries(setting.typed)) type(field, text);
  // Drops the calls made so far, so that the match below shows that confirming hands back the fee
  // exactly once.
  onChangeFee.mockClear();
  await press('confirm');
  expect(onChangeFee.mock.calls).toEqual([[setting.confirmed]]);
});

test('a comma that is typed on an iPhone begins the decimals, while one that is pasted is asked about', async () => {
  const onChangeFee = await open(settings[1] as Setting, { customized: true, gearIndex: 1 });
  // Arriving in one piece, "1,125" could mean 1125 or 1.125, so the screen asks instead of
  // choosing.
  type('GasPrice', '1,125');
  expect(screen.getByText('ambiguous_$amount 1,125')).toBeTruthy();
  type('GasPrice', '1');
  Object.assign(Platform, { OS: 'ios' });
  // Platform is an object shared by the tests of this file, so its value is put back even when
  // this test fails.
  onTestFinished(() => void Object.assign(Platform, { OS: 'web' }));
  vi.spyOn(deviceInfo, 'getDecimalSeparator').mockReturnValue(',');
  const field = screen.getByTestId<HTMLInputElement>('GasPrice');
  // Adds one character at a time to what the field shows by then, as a keyboard does. The result
  // is 1.125 gwei, or 1125000000 wei.
  for (const key of ',125') type('GasPrice', field.value + key);
  await press('confirm');
  expect(onChangeFee.mock.lastCall?.[0].currentGasPrice).toBe('1125000000');
});

test('where the levels have no base fee, the highest fee shows alone, in the coin of the network', async () => {
  const [setting] = settings as [Setting];
  await open(setting, { maxFeePerGas: '5000000000' }, '');
  // The estimated 50000 gas at 5 gwei cost 0.00025; the 60000 passed as gas would give 0.0003.
  expect(screen.getByText('0.00025 BNB')).toBeTruthy();
});

test('leaving asks only about a fee that was typed', async () => {
  const setting = settings[1] as Setting;
  const onChangeFee = await open(setting, { customized: true, gearIndex: 1 });
  // Opened with a typed fee, the screen starts on the custom tab, where no levels are rendered.
  expect(screen.queryByTestId('gearAVERAGE')).toBeNull();
  goBack();
  expect(pop).toHaveBeenCalledOnce();
  type('GasPrice', '9');
  goBack();
  // Still one call, the one from before typing: this time the screen waits for an answer.
  expect(pop).toHaveBeenCalledOnce();
  // The selector keeps to the dialog, so that a button of the form can't be hit instead.
  await act(async () => void fireEvent.click(screen.getByText('confirm', { selector: '[role=dialog] *' })));
  expect(pop).toHaveBeenCalledTimes(2);
  expect(onChangeFee).not.toHaveBeenCalled();
});

// A maximum equal to the base fee passes silently; one below it gets a note, which doesn't keep
// the fee from being confirmed.
test.each([
  ['30', false],
  ['31', true],
])('a fee of 30 gwei that was typed before, at a base fee of %s: told %s', async (base, isTold) => {
  const opening = { gearIndex: -1, maxFeePerGas: '30000000000', maxPriorityFeePerGas: '0' };
  const onChangeFee = await open(settings[0] as Setting, opening, `${base}000000000`);
  // Matches only the start, since the base fee follows in the text.
  expect(screen.queryByText(/^invalid_max_fee_lt_\$base_fee/) !== null).toBe(isTold);
  await press('confirm');
  expect(onChangeFee).toHaveBeenCalledOnce();
});

test('one wrong field keeps the fee from being confirmed, also while another is corrected', async () => {
  const setting = settings[0] as Setting;
  const onChangeFee = await open(setting, { gearIndex: -1, maxFeePerGas: '30000000000' });
  // The typed priority fee of 40 exceeds the maximum of 30, so the warning belongs to a field that
  // wasn't touched.
  type('MaxPriorityFee', '40');
  expect(screen.getByText('invalid_max_fee_lt_priority_fee')).toBeTruthy();
  type('Gas', '30000');
  await press('confirm');
  expect(onChangeFee).not.toHaveBeenCalled();
  // 41 is no longer below the priority fee of 40, which lifts the refusal.
  type('MaxFee', '41');
  await press('confirm');
  expect(onChangeFee).toHaveBeenCalledOnce();
});
