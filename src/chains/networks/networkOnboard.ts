/*
 * Opens and closes a network's introduction sheet and remembers, under a storage key per network,
 * that it was shown. showOnce doesn't look at that mark, so a caller has to ask shouldEmit first.
 */
import { storage } from '@/base/storage';
import type { Layer2Network } from '@/store/networks/types';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';

const keyOf = (network: string) => storage.KEYS.generateOnbardKeyByNetwork(network);

/** The introductions of layer-2 networks. */
export const networkOnboard = {
  /** Whether the network's introduction was never shown. */
  async shouldEmit(network: Layer2Network): Promise<boolean> {
    try {
      return !(await storage.getItem(keyOf(network)));
    } catch {
      // A failed read counts as already shown, so failing storage brings up no introduction.
      return false;
    }
  },

  showOnce(network: Layer2Network, hasGestureHeader?: boolean): void {
    const name = network.charAt(0).toUpperCase() + network.slice(1);
    NavigationService.navigate(
      withModalName('NetworkOnboardWrapperModal', { network: name, hasGestureHeader }),
    );
    storage.setItem(keyOf(network), '1').catch(() => {});
  },

  hide(): void {
    NavigationService.pop();
  },
};
