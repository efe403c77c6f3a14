import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { globalIsOfflineDb } from '@/store/localData/globalStates';
import { showLocalData } from '@/store/testStore';
import { useDiscovery } from './useDiscovery';

const refresh = vi.hoisted(() => vi.fn(async () => []));
vi.mock('./refreshCatalogue', () => ({ refreshCatalogue: refresh }));

it('asks for the DApps once there is a connection', () => {
  const store = startStore();
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  showLocalData(globalIsOfflineDb, true);
  renderHook(useDiscovery, { wrapper });
  refresh.mockClear();
  act(() => showLocalData(globalIsOfflineDb, false));
  expect(refresh).toHaveBeenCalledOnce();
});
