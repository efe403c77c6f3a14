import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { selectDiffTime } from '@/store/localData/globalSelectors';
import { ALICE, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { checkRefusedPayments, keepRefused } from './refusedPayments';
import { getExactTimestamp } from './sentRows';

const entries = vi.hoisted(() => new Map<string, string>());
vi.mock('@/store/localData/globalSelectors', { spy: true });
vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    setItem: async (key: string, text: string) => void entries.set(key, text),
    getItem: async (key: string) => entries.get(key) ?? null,
  },
}));

const DAY = 24 * 3600;
const network = { ...mainnet, selectedRpc: '', rpcUrlObjs: [] };

beforeEach(() => {
  vi.useFakeTimers();
  startWalletStore([network]);
  entries.clear();
});
afterEach(() => vi.useRealTimers());

test('a refused payment is remembered for a day of the phone, whatever time the backend tells', async () => {
  const read = async () => (await checkRefusedPayments(network, ALICE, 8)).doubtful.length;
  const payment = { txHash: '0x1', chainId: 1, address: ALICE, nonce: 7, timestamp: getExactTimestamp() };
  await keepRefused(payment);
  vi.mocked(selectDiffTime).mockReturnValue(2 * DAY);
  expect(await read()).toBe(1);
  vi.mocked(selectDiffTime).mockReturnValue(-2 * DAY);
  vi.advanceTimersByTime((DAY + 1) * 1000);
  expect(await read()).toBe(0);
});

test('two payments that are refused at the same time are both remembered', async () => {
  const payment = { chainId: 1, address: ALICE, nonce: 7, timestamp: getExactTimestamp() };
  await Promise.all(['0x1', '0x2'].map((txHash) => keepRefused({ ...payment, txHash })));
  expect((await checkRefusedPayments(network, ALICE, 8)).doubtful).toHaveLength(2);
});
