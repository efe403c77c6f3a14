import { printInfo } from '@/base/text';
import { getDefaultCodepushKey } from '@/base/updateKeys';
import { scriptUpdates } from '@/platform/scriptUpdates';
import type { SyncStatus } from '@/platform/scriptUpdatesTypes';
import { selectCodepushKey } from '@/store/localData/globalSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { isOverlaid } from '@/ui/overlay/layers';

const messages: Record<SyncStatus, string> = {
  checkingForUpdate: 'Checking for update.',
  downloadingPackage: 'Downloading package.',
  installingUpdate: 'Installing update.',
  upToDate: 'Up to date.',
  updateInstalled: 'Update installed',
  unknownError: 'Update error',
};

/** Follows the chosen deployment: updates are looked for now and at each resume, and installed while one of the tabs shows. */
function init(): void {
  scriptUpdates.sync(
    {
      deploymentKey: selectCodepushKey() || getDefaultCodepushKey(),
      minimumBackgroundDuration: 0,
      // A password that is being asked for over a tab is fetched from another app, too.
      mayInstall: () =>
        Object.hasOwn(TAB_NAMES, NavigationService.getCurrentScreenName() ?? '') && !isOverlaid(),
    },
    (status) => printInfo(messages[status] ?? 'default'),
    ({ received, total }) => printInfo(`${received} of ${total} received.`),
  );
}

export const otaUpdater = { init };
