/*
 * Signs a text and bytes through a mocked native bridge, and checks that the request names the
 * wallet's `fileId` and carries the message in the right form.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { signMessage } from './signing';

const ADDRESS = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';

/**
 * Answers without a prefix, so the expected `0xab` shows that `signMessage` adds it.
 */
const bridge = vi.hoisted(() => ({ personalSign: vi.fn(async (_request: object) => 'ab') }));
vi.mock('@/native', () => ({ nativeModule: () => bridge }));

beforeEach(() => {
  startWalletStore();
  const wallet = {
    chainType: 'ETHEREUM',
    address: ADDRESS,
    fileId: 'key-1',
    source: 'NEW_IDENTITY',
  } as const;
  dispatch(createWallet({ wallet, network: mainnet }));
});

// The bytes 0 and 255 become `00ff`: each takes two digits, so the leading zero stays.
it.each([
  ['a text', 'Nonce: 1', { data: 'Nonce: 1', isHex: false }],
  ['bytes', Uint8Array.of(0, 255), { data: '00ff', isHex: true }],
])("signs %s with the wallet's own key", async (_kind, message, expected) => {
  const signature = await signMessage(ADDRESS, message, { safetyMode: 'password', password: 'secret' });
  expect(signature).toBe('0xab');
  expect(bridge.personalSign).toHaveBeenLastCalledWith({
    ...{ id: 'key-1', password: 'secret', derivedKey: undefined },
    ...expected,
  });
});
