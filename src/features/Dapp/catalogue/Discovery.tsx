import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { DiscoveryAndroid } from './DiscoveryAndroid';

/** The home of the DApp browser. */
export const Discovery = withScreenComponent(DiscoveryAndroid);
