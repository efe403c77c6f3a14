import { RefreshControl as PlatformRefreshControl } from 'react-native';
import { color } from '@/ui/style';
import type { RefreshControlProps } from './refreshControlProps';

/** Pull-to-refresh for the `refreshControl` of a scrolling view. */
export const RefreshControl = ({ children, ...props }: RefreshControlProps) => (
  <PlatformRefreshControl tintColor={color.main} colors={[color.main]} {...props}>
    {children}
  </PlatformRefreshControl>
);
