import * as Updates from 'expo-updates';
import { onAppStateChange } from './appState';
import { noteRestart } from './scriptRestart';
import type { ScriptUpdates } from './scriptUpdatesTypes';

type Arguments = Parameters<ScriptUpdates['sync']>;

let stopEarlierSync = () => {};

/** Resolves to true when new scripts are ready. The system has then checked their signature. */
async function download(...[{ deploymentKey }, onStatus]: Arguments): Promise<boolean> {
  try {
    Updates.setUpdateRequestHeadersOverride({ 'expo-channel-name': deploymentKey });
    onStatus('checkingForUpdate');
    const { isAvailable } = await Updates.checkForUpdateAsync();
    if (isAvailable) {
      onStatus('downloadingPackage');
      const { isNew } = await Updates.fetchUpdateAsync();
      if (isNew) {
        onStatus('updateInstalled');
        return true;
      }
    }
    onStatus('upToDate');
  } catch {
    onStatus('unknownError');
  }
  return false;
}

/** A link that has brought the user back has opened its screen by then. */
const LINK_TIME = 500;

async function install(): Promise<void> {
  await noteRestart().catch(() => {
    // The launch link opens once more.
  });
  await Updates.reloadAsync();
}

function start(...[options, onStatus, onProgress]: Arguments): () => void {
  let ready = false;
  let busy = false;
  let leftAt: number | undefined;

  const look = async () => {
    if (busy) return;
    busy = true;
    ready = await download(options, onStatus, onProgress);
    busy = false;
  };

  const installUnlessBusy = () => {
    if (leftAt !== undefined || !options.mayInstall()) return;
    onStatus('installingUpdate');
    install().catch(() => onStatus('unknownError'));
  };

  const progress = Updates.addUpdatesStateChangeListener(({ context }) => {
    if (context.isDownloading)
      onProgress({ received: Math.round(context.downloadProgress * 100), total: 100 });
  });
  const stopWatching = onAppStateChange((state) => {
    if (state === 'background') leftAt = Date.now();
    if (state !== 'active' || leftAt === undefined) return;
    const secondsAway = (Date.now() - leftAt) / 1000;
    leftAt = undefined;
    if (!ready) {
      void look();
    } else if (secondsAway >= options.minimumBackgroundDuration) {
      setTimeout(installUnlessBusy, LINK_TIME);
    }
  });
  void look();

  return () => {
    progress.remove();
    stopWatching();
  };
}

export const scriptUpdates: ScriptUpdates = {
  sync(options, onStatus, onProgress) {
    stopEarlierSync();
    stopEarlierSync = () => {};
    if (Updates.isEnabled && !__DEV__) stopEarlierSync = start(options, onStatus, onProgress);
  },
};
