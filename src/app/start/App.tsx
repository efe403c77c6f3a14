import { Component, useEffect, useState } from 'react';
import { AppTree } from '@/app/start/AppTree';
import { installDeviceTexts } from '@/app/start/deviceTexts';
import { markDiff } from '@/app/start/marks';
import { StartNotice } from '@/app/start/StartNotice';
import { startApp } from '@/app/start/startApp';
import { ErrorReporter } from '@/base/errorReporter';
import { loadPart } from '@/base/loadPart';
import { messageOf } from '@/base/text';
import { t } from '@/i18n/translate';
import { lockPortrait } from '@/platform/orientation';
import { claimInstance, takeOverInstance } from '@/platform/singleInstance';
import { hideSplash } from '@/platform/splash';
import type { AppStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { storeAccessor } from '@/store/storeAccessor';
import { NavigationService } from '@/ui/navigation/NavigationService';

const storeAll = () => storeAccessor.flush();

async function openLinks(): Promise<void> {
  const { deepLinkRouter } = await loadPart(() => import('@/app/links/deepLinkRouter'));
  await deepLinkRouter.init();
}

/** The root component: holds the app back until the database is open, or has failed to open. */
export function DatabaseGate() {
  const [phase, setPhase] = useState<'opening' | 'openElsewhere' | 'opened'>('opening');

  const open = async () => {
    markDiff('open_database');
    await openRealm();
    setPhase('opened');
  };

  const start = async () => {
    const [isClaimed] = await Promise.all([claimInstance(storeAll), installDeviceTexts()]);
    if (isClaimed) await open();
    else setPhase('openElsewhere');
  };

  // The database stays open without the component: the background services go on using it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the database is opened once
  useEffect(() => void start(), []);

  if (phase === 'opened') return <App />;
  if (phase === 'opening') return null;
  return (
    <StartNotice
      text={t('app_open_in_other_tab')}
      button={t('use_app_here')}
      onPress={() => takeOverInstance(storeAll).then(open)}
    />
  );
}

interface State {
  store?: AppStore;
  /** Takes the whole tree away for a moment; database, store and services stay as they are. */
  restarting: boolean;
  /** Why the start could not complete. */
  failure?: string;
}

let shownApp: App | undefined;

export class App extends Component<object, State> {
  override state: State = { restarting: false };

  /** Until the first tree has been shown. */
  private isStartApp = true;

  override componentDidMount(): void {
    markDiff('app_construction');
    // Android may build a root before it takes the last one away. Only one tree can hold navigator and listeners.
    shownApp?.setState({ restarting: true });
    shownApp = this;
    NavigationService.setAppInstance(this);
    lockPortrait().catch(ErrorReporter.doNothing);
    void this.initApp();
  }

  private async initApp(): Promise<void> {
    try {
      const store = await startApp();
      this.setState({ store, failure: undefined }, () => setTimeout(this.finishStart));
    } catch (error) {
      this.setState({ failure: messageOf(error) });
    }
  }

  private retry = async (): Promise<void> => {
    await openRealm();
    await this.initApp();
  };

  private finishStart = (): void => {
    markDiff('first_render');
    hideSplash().catch(ErrorReporter.doNothing);
    openLinks().catch(ErrorReporter.doNothing);
    this.isStartApp = false;
  };

  override render() {
    const { store, restarting, failure } = this.state;
    if (failure !== undefined) {
      return (
        <StartNotice
          text={t('unexpected_error_occurred')}
          detail={failure}
          button={t('retry')}
          onPress={this.retry}
        />
      );
    }
    return store && !restarting ? <AppTree store={store} isStartApp={this.isStartApp} /> : null;
  }
}
