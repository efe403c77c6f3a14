/*
 * Checks the fee of a replacement and its display text across Ethereum and Filecoin, with and
 * without current gears. Each case changes a shared pending transaction, sets what the mocked gear
 * request returns and compares both results. The database is opened for real.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { openRealm } from '@/store/database/realm';
import type { FeeGear, FeeGears } from '@/store/models/types';
import type { Tx } from '@/store/transactions/txRecord';
import { startWalletStore } from '@/store/wallets/testStore';
import { formatFee, getHigherFee } from './fees';
import { pending } from './testPending';

/**
 * Hoisted along with the mock below, whose factory would otherwise run before this object exists.
 */
const app = vi.hoisted(() => ({ gears: undefined as FeeGears | undefined }));
vi.mock('@/chains/fees/feeGears', () => ({
  feeGearsHub: {
    getFeeGears: async () => {
      // Leaving the gears unset stands for a request that fails.
      if (!app.gears) throw new Error('timeout');
      return app.gears;
    },
  },
}));

// The database is opened before the store starts. Once is enough for the whole table, since each
// case sets its own gears.
beforeAll(async () => {
  await openRealm();
  startWalletStore();
});

const gwei = (amount: number) => String(Math.round(amount * 1e9));
/**
 * The second argument adds fields beside the gear list, such as the base fee.
 */
const withGear = (gear: Partial<FeeGear>, more?: Partial<FeeGears>): FeeGears => ({
  gears: [{ speed: 'FAST', ...gear }],
  defaultGear: 0,
  ...more,
});
const message = (fields: object): Partial<Tx> => ({
  chainType: 'FILECOIN',
  rawSignParams: { input: fields },
});
const eip1559 = (maxFeePerGas: string, maxPriorityFeePerGas: string): Partial<Tx> => ({
  rawSignParams: { maxFeePerGas, maxPriorityFeePerGas },
});

// In the case "part by part", 30 gwei times 1.11 is 33.3 and beats the gear's 20, while the tip's
// 1.11 loses to 1.5. A tip of zero still has to rise, to one unit.
test.each<[string, Partial<Tx>, FeeGears | undefined, object, string]>([
  ['by its factor', {}, withGear({ gasPrice: gwei(8) }), { gasPrice: gwei(11.1) }, '11.1 GWEI'],
  ['to what others pay', {}, withGear({ gasPrice: gwei(12) }), { gasPrice: gwei(12) }, '12 GWEI'],
  [
    'part by part',
    eip1559(gwei(30), gwei(1)),
    withGear({ maxFeePerGas: gwei(20), maxPriorityFeePerGas: gwei(1.5) }),
    { maxFeePerGas: gwei(33.3), maxPriorityFeePerGas: gwei(1.5) },
    '33.3 GWEI',
  ],
  [
    'also of a tip that was nothing',
    eip1559(gwei(30), '0'),
    withGear({ maxFeePerGas: gwei(20), maxPriorityFeePerGas: '0' }),
    { maxFeePerGas: gwei(33.3), maxPriorityFeePerGas: '1' },
    '33.3 GWEI',
  ],
  [
    'without gears',
    message({ gasPremium: '40', gasFeeCap: '200' }),
    undefined,
    { gasPremium: '51', gasFeeCap: '220' },
    '0.00000022 NanoFIL',
  ],
  [
    'with a cap that holds the premium',
    message({ gasPremium: '200', gasFeeCap: '200' }),
    undefined,
    { gasPremium: '251', gasFeeCap: '251' },
    '0.00000025 NanoFIL',
  ],
  [
    'above the base fee',
    message({ gasPremium: '40', gasFeeCap: '200' }),
    withGear({ gasPrice: '60' }, { baseFee: '300' }),
    { gasPremium: '60', gasFeeCap: '360', baseFee: '300' },
    '0.00000036 NanoFIL',
  ],
])('a replacement raises the fee %s', async (_, fields, gears, fee, text) => {
  // Set on every run, also to undefined, so gears never carry over from the case before.
  app.gears = gears;
  const tx = pending(fields);
  expect(await getHigherFee(tx)).toEqual(fee);
  // The text is made from the expected fee, so it is checked independently of the calculation.
  expect(formatFee(fee, tx.chainType ?? 'ETHEREUM')).toBe(text);
});
