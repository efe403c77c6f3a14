/*
 * Checks which screen a tapped transaction notice opens and with what data, and how notices are
 * titled, against a store filled with the built-in networks.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import type { NotificationRecord } from '@/services/notifications/records';
import type { NetworkRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { getNoticeTitle } from './noticeTitle';
import { openNoticeTx } from './openNoticeTx';

/**
 * vi.mock is moved above the imports, so the function its factory uses must be hoisted as well.
 */
const navigate = vi.hoisted(() => vi.fn());
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate } }));

beforeEach(() => {
  navigate.mockReset();
  // Gives each built-in network the id and number a stored one has: 'eip155:56' yields 56.
  const stored = networks.map((network) => ({
    ...network,
    id: network.caip2,
    chainId: Number(network.caip2.split(':')[1]),
  }));
  startStore(stored as unknown as NetworkRecord[]);
});

const event = { txid: '0x1', sender: 'from', receiver: 'to', chainType: 'ETHEREUM' };

// The last row has no caip2 and expects chain id 1.
it.each([
  ['eip155:1', 'TransactionDetail', 1],
  ['eip155:5', 'TransactionDetail', 5],
  ['eip155:56', 'TxDetailScreen', 56],
  [undefined, 'TxDetailScreen', 1],
])('opens a notice of %s in %s with the chain id %i', (caip2, screen, chainId) => {
  const metaInfo = { ...event, mode: 'send_success', caip2 };
  openNoticeTx({ metaInfo, timestamp: 5 } as unknown as NotificationRecord);
  const record = expect.objectContaining({ txHash: '0x1', address: 'from', direction: 'SEND', chainId });
  const passProps =
    screen === 'TransactionDetail'
      ? { tx: record, txParams: { caip2, account: 'from', txHash: '0x1' } }
      : { tx: undefined, txParams: record, from: 'Notifications' };
  expect(navigate).toHaveBeenCalledWith({ screen, passProps });
});

// The texts appear as their keys. The collectible's id is cut to ten characters, seven digits and
// three dots, and an approval leaves out its amount.
it.each([
  [{ mode: 'send_success', amount: '1.5' }, 'A: 1.5 send_success'],
  [{ mode: 'approve_success', amount: '1.5' }, 'A: dexapprove_success'],
  [
    { mode: 'receive_success', tokenType: 'ERC721', amount: '12345678901234567890' },
    'A: #1234567... receive_success',
  ],
])('names a notice of %j', (meta, title) => {
  expect(getNoticeTitle({ symbol: 'A', ...meta })).toBe(title);
});
