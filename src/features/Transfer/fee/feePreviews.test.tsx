import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef, type ReactElement } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import type { AssetTokenRecord, FeeGears } from '@/store/models/types';
import type { NavTarget } from '@/ui/navigation/navTarget';
import { FeeCountdown } from './FeeCountdown';
import { describeWait } from './FeeGear';
import { FeePreviewEIP1559 } from './FeePreviewEIP1559';
import { FeePreviewSubstrate } from './FeePreviewSubstrate';
import { FeePreviewTezos } from './FeePreviewTezos';
import { FeePreviewBitcoinLike, FeePreviewEthereum, FeePreviewNervos } from './gearPreviews';
import type { FeeChoice, FeePreviewHandle, GasPriceOptions, GasPriceSettingParams } from './types';

const { getFeeGears, navigate, entries } = vi.hoisted(() => ({
  getFeeGears: vi.fn<() => Promise<FeeGears>>(),
  navigate: vi.fn<(target: NavTarget) => void>(),
  entries: new Map<string, string>(),
}));
vi.mock('@/store/localData/globalSetters', () => ({ updateFeeGears: () => {} }));
vi.mock('@/chains/fees/feeGears', () => ({ feeGearsHub: { getFeeGears } }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate } }));
vi.mock('@/base/storage', () => ({
  storage: {
    KEYS: { EIP1559_FEE_RANGE_STORAGE_KEY: 'seen' },
    getItem: async (key: string) => entries.get(key) ?? null,
    setItem: async (key: string, value: string) => void entries.set(key, value),
  },
}));

const tokenOf = (chainType: string) =>
  ({ chainType, walletId: 'w', symbol: 'X', decimal: 1 }) as AssetTokenRecord;

const makeGears = (defaultGear: number, ...rates: string[]): FeeGears => ({
  gears: rates.map((rate, index) => ({ speed: `SPEED${index}`, gasPrice: rate, feePrice: rate })),
  defaultGear,
});

function draw(row: ReactElement) {
  const store = startStore();
  return render(row, { wrapper: (props) => <Provider store={store} {...props} /> });
}
const settle = () => act(async () => {});

beforeEach(() => {
  vi.useFakeTimers();
  entries.clear();
  navigate.mockClear();
  getFeeGears.mockReset().mockRejectedValue(new Error('offline'));
});
afterEach(() => {
  vi.useRealTimers();
});

const common = { chainId: 1, onChangeFee: () => {} };

test.each([
  [
    'gas by its price',
    <FeePreviewEthereum
      key="1"
      {...common}
      gas="21000"
      feeGears={makeGears(0, '30000000000')}
      selectedAssetToken={tokenOf('ETHEREUM')}
    />,
    '0.00063 ETHspeed0',
  ],
  [
    'bytes by their price',
    <FeePreviewBitcoinLike
      key="2"
      {...common}
      feeSize={250}
      feeGears={makeGears(1, '9', '4')}
      selectedAssetToken={tokenOf('BITCOIN')}
    />,
    '0.00001 BTCspeed1',
  ],
  [
    'nothing before a size is known',
    <FeePreviewBitcoinLike
      key="3"
      {...common}
      feeGears={makeGears(0, '9')}
      selectedAssetToken={tokenOf('BITCOIN')}
    />,
    '0 BTCspeed0',
  ],
  [
    'a price for a thousand bytes',
    <FeePreviewNervos
      key="4"
      {...common}
      feeSize="1500"
      feeGears={makeGears(0, '1000')}
      selectedAssetToken={tokenOf('NERVOS')}
    />,
    '0.000015 CKBspeed0',
  ],
  [
    'fee and tip',
    <FeePreviewSubstrate
      key="5"
      fee="10000000000"
      tip="2000000000"
      selectedAssetToken={tokenOf('POLKADOT')}
      onChangeFee={() => {}}
    />,
    '1.2 DOT',
  ],
  ['a fixed fee', <FeePreviewTezos key="6" fee="420" selectedAssetToken={tokenOf('TEZOS')} />, '0.00042 XTZ'],
])('the row shows %s', async (_case, preview, expected) => {
  const { container } = draw(preview);
  await settle();
  expect(container.textContent).toBe(`miner_fee${expected}`);
});

function renderEthereum(feeGears?: FeeGears) {
  const ref = createRef<FeePreviewHandle<GasPriceOptions>>();
  const seen: string[] = [];
  const readFee = () => {
    const fee = ref.current?.feeOptions();
    return `${fee?.currentGas} x ${fee?.currentGasPrice} ${fee?.speed} ${fee?.gearIndex}`;
  };
  const getRow = (gas: string, gears = feeGears) => (
    <FeePreviewEthereum
      ref={ref}
      chainId={1}
      gas={gas}
      feeGears={gears}
      selectedAssetToken={tokenOf('ETHEREUM')}
      onChangeFee={() => seen.push(readFee())}
    />
  );
  const { rerender } = draw(getRow('21000'));
  const refresh = () =>
    act(async () => {
      const refreshed = ref.current?.refresh();
      await vi.advanceTimersByTimeAsync(3000);
      await refreshed;
    });
  return { seen, readFee, refresh, update: (gas: string, gears?: FeeGears) => rerender(getRow(gas, gears)) };
}

const chooseFee = (choice: FeeChoice) => {
  fireEvent.click(screen.getByTestId('toFeeSetting'));
  const params = navigate.mock.lastCall?.[0].passProps as GasPriceSettingParams | undefined;
  act(() => params?.onChangeFee(choice));
};

test('fetched levels replace the stored price, and the form finds the new fee at once', async () => {
  getFeeGears.mockResolvedValue(makeGears(0, '50', '40'));
  const { seen, readFee } = renderEthereum(makeGears(1, '30', '20'));
  expect(readFee()).toBe('21000 x 20 SPEED1 1');
  await settle();
  expect(seen).toEqual(['21000 x 50 SPEED0 0']);
});

test('levels that arrive late leave the fee that the user has chosen', async () => {
  let answer = (_gears: FeeGears) => {};
  getFeeGears.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const { seen, readFee, refresh, update } = renderEthereum(makeGears(1, '30', '20'));
  chooseFee({ currentGas: '90000', currentGasPrice: '77', customized: true, gearIndex: 1 });
  answer(makeGears(0, '50', '40'));
  await settle();
  expect(seen).toEqual(['90000 x 77 CUSTOM 1']);

  update('33000');
  expect(readFee()).toBe('90000 x 77 CUSTOM 1');
  chooseFee({ currentGas: '21000', currentGasPrice: '30', customized: false, gearIndex: 0 });
  expect(readFee()).toBe('33000 x 30 SPEED0 0');
  // The level's price is the network's, not the user's.
  getFeeGears.mockResolvedValue(makeGears(1, '60', '50'));
  await refresh();
  expect(readFee()).toBe('33000 x 60 SPEED0 0');

  // A typed price alone leaves the gas to the form.
  chooseFee({ currentGas: '33000', currentGasPrice: '77', customized: true, gearIndex: 0 });
  update('50000');
  expect(readFee()).toBe('50000 x 77 CUSTOM 0');
});

test('levels that were asked for before others replace them no more', async () => {
  let answer = (_gears: FeeGears) => {};
  getFeeGears.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const { readFee, refresh } = renderEthereum(makeGears(0, '30'));
  getFeeGears.mockResolvedValue(makeGears(0, '60'));
  await refresh();
  answer(makeGears(0, '50'));
  await settle();
  expect(readFee()).toBe('21000 x 60 SPEED0 0');
});

test('a silent network leaves the known fee, and nobody waits for it long', async () => {
  getFeeGears.mockReturnValue(new Promise(() => {}));
  const { readFee, refresh } = renderEthereum(makeGears(0, '30'));
  await refresh();
  expect(readFee()).toBe('21000 x 30 SPEED0 0');
});

test('fewer levels than before leave the price without a speed', () => {
  const { readFee, update } = renderEthereum(makeGears(1, '30', '20'));
  update('21000', makeGears(0, '30'));
  expect(readFee()).toBe('21000 x 20 null 1');
});

test('a row without levels waits and opens nothing', async () => {
  const { readFee } = renderEthereum();
  await settle();
  expect(screen.getByTestId('feeLoading')).toBeDefined();
  expect(screen.queryByTestId('toFeeSetting')).toBeNull();
  expect(readFee()).toBe('21000 x 0 null 0');
});

const GWEI = 1_000_000_000;
const coin = { symbol: 'ETH', decimal: 18, price: 1000 };
const renderRange = (base: number | undefined, max: number | undefined) =>
  draw(
    <FeePreviewEIP1559
      gas="21000"
      baseFeePerGas={base && base * GWEI}
      maxFeePerGas={max && max * GWEI}
      maxPriorityFeePerGas={2 * GWEI}
      feeToken={coin}
      fiatSymbol="$"
      paused
      onRefresh={() => {}}
      onPress={() => {}}
    />,
  );

test.each([
  [30, 40, '0.000672 ETH ~ 0.00084 ETH'],
  [39, 40, '0.00084 ETH'],
  [undefined, 40, '0.00084 ETH'],
  [30, undefined, '0 ETH'],
])('with a base fee of %s and at most %s gwei the range is %s', async (base, max, expected) => {
  renderRange(base, max);
  await settle();
  expect(screen.getByText(expected)).toBeDefined();
});

test('the range is explained until the user has seen it', async () => {
  const { unmount } = renderRange(30, 40);
  await settle();
  fireEvent.click(screen.getByRole('button', { name: 'close' }));
  expect(screen.queryByText('min_fee_is_real_time_cost')).toBeNull();
  unmount();
  renderRange(30, 40);
  await settle();
  expect(screen.queryByText('min_fee_is_real_time_cost')).toBeNull();
});

async function wait(seconds: number) {
  for (let second = 0; second < seconds; second++) await act(() => vi.advanceTimersByTimeAsync(1000));
}

test('the countdown keeps its place in a pause and starts anew after a refresh, also a failed one', async () => {
  let fail = (_error: Error) => {};
  const onRefresh = vi.fn(
    () =>
      new Promise((_resolve, reject) => {
        fail = reject;
      }),
  );
  const draw = (paused: boolean, isOffline = false) => (
    <FeeCountdown seconds={3} paused={paused} isOffline={isOffline} onRefresh={onRefresh} />
  );
  const { container, rerender } = render(draw(false));
  const getWords = () => container.querySelector('[dir]:not([aria-hidden])')?.textContent;
  await wait(1);
  rerender(draw(true));
  await wait(5);
  expect(getWords()).toBe('update_after_$seconds 2');
  rerender(draw(false));
  await wait(2);
  expect(getWords()).toBe('updating');
  rerender(draw(true));
  rerender(draw(false));
  await wait(10);
  expect(onRefresh).toHaveBeenCalledOnce();
  fail(new Error('offline'));
  await settle();
  expect(getWords()).toBe('update_after_$seconds 3');

  rerender(draw(false, true));
  await wait(5);
  expect([getWords(), onRefresh.mock.calls.length]).toEqual(['updating', 1]);
  rerender(draw(false));
  await settle();
  expect(onRefresh).toHaveBeenCalledTimes(2);
});

test.each([
  [2, true, 'estimated_transaction_$minutes 2'],
  [0.5, false, 'few_$seconds 30'],
  [1.5, true, 'estimated_transaction_$minutes_$seconds 1 30'],
  [0, false, ''],
  [undefined, true, ''],
])('a wait of %s minutes (chosen: %s) reads %j', (minutes, isChosen, text) => {
  expect(describeWait(minutes, isChosen)).toBe(text);
});
