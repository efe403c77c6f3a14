import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { usePullToRefresh } from '@/features/Assets/home/defi/TabStates';
import { selectBanner, selectRecentDapps, selectStarDapps } from '@/store/dapps/dappSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { refreshCatalogue } from './refreshCatalogue';

export const openRecentDapps = () => NavigationService.navigate({ screen: 'RecentDappsManage' });
export const openStarDapps = () => NavigationService.navigate({ screen: 'StarDappsManage' });

/** What both forms of the Discovery tab show. */
export function useDiscovery() {
  const { refreshing, onRefresh } = usePullToRefresh(refreshCatalogue);
  const isOffline = useSelector(selectIsOffline);
  // Opened without a connection, it is filled once there is one.
  useEffect(() => {
    if (!isOffline) void refreshCatalogue();
  }, [isOffline]);
  return {
    banners: useSelector(selectBanner),
    recentDapps: useSelector(selectRecentDapps),
    starDapps: useSelector(selectStarDapps),
    pull: { refreshing: refreshing && !isOffline, onRefresh },
  };
}
