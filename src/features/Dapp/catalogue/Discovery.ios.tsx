/*
 * Wraps the iOS page; Metro prefers `.ios` files on that platform.
 */
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { DiscoveryIOS } from './DiscoveryIOS';

export const Discovery = withScreenComponent(DiscoveryIOS);
