import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { IDENTITY_REMOVED_EVENT } from '@/store/identityActions';
import { WalletConnectV1Manager } from './v1/WalletConnectV1Manager';
import { WalletConnectProvider } from './WalletConnectProvider';

vi.mock('@/store/storeHooks', () => ({
  useCurrentWallet: () => undefined,
  useCurrentNetwork: () => undefined,
  useCurrentRpcUrl: () => undefined,
}));
vi.mock('./v1/WalletConnectV1Manager', () => ({
  WalletConnectV1Manager: { killSession: vi.fn(async () => {}), handleNetChange: () => {} },
}));
vi.mock('./v2/walletConnectV2Service', () => ({}));

test('a connection of version 1 ends with the identity', () => {
  render(<WalletConnectProvider connectivityEvent="AppState/ConnectivityChange" />);
  eventBus.emit(IDENTITY_REMOVED_EVENT);
  expect(WalletConnectV1Manager.killSession).toHaveBeenCalledOnce();
});
