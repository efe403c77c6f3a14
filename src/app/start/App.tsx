import { Component, useEffect, useState } from 'react';
import { setCurrentNetworkReader } from '@/app/base/currentNetwork';
import { resetDeviceToken } from '@/app/base/device';
import { ErrorReporter } from '@/app/base/errorReporter';
import { messageOf } from '@/app/base/text';
import { closeRealm, openRealm } from '@/app/database/realm';
import { deepLinkRouter } from '@/app/links/deepLinkRouter';
import { NavigationService } from '@/app/navigation/NavigationService';
import { AppTree } from '@/app/start/AppTree';
import { bootstrap } from '@/app/start/bootstrap';
import { installDeviceTexts } from '@/app/start/deviceTexts';
import { markDiff } from '@/app/start/marks';
import { init as migrateStoredData } from '@/app/start/migration';
import { StartNotice } from '@/app/start/StartNotice';
import { type AppStore, configureStore } from '@/app/store/configureStore';
import { storeAccessor } from '@/app/store/storeAccessor';
import { selectNetworkByWallet } from '@/chains/networks/selectNetwork';
import { t } from '@/i18n/translate';
import { lockPortrait } from '@/platform/orientation';
import { claimInstance, takeOverInstance } from '@/platform/singleInstance';
import { hideSplash } from '@/platform/splash';
import { selectCurrentWallet } from '@/wallet/records/walletSelectors';

const storeAll = () => storeAccessor.flush();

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

  // biome-ignore lint/correctness/useExhaustiveDependencies: the database is opened once
  useEffect(() => {
    void start();
    return closeRealm;
  }, []);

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

export class App extends Component<object, State> {
  override state: State = { restarting: false };

  /** Until the first tree has been shown. */
  private isStartApp = true;

  override componentDidMount(): void {
    markDiff('app_construction');
    NavigationService.setAppInstance(this);
    lockPortrait().catch(ErrorReporter.doNothing);
    this.initApp().catch((error) => this.fail('start failed', error));
  }

  private async initApp(): Promise<void> {
    await resetDeviceToken();
    markDiff('device_token');
    ErrorReporter.init();
    await migrateStoredData();
    markDiff('migration');
    void Promise.resolve(deepLinkRouter.init()).catch(ErrorReporter.doNothing);
    await this.buildStore();
  }

  private async buildStore(): Promise<void> {
    try {
      markDiff('configure_store');
      await configureStore(this.onRestored);
    } catch (error) {
      this.fail('init store failed', error);
    }
  }

  private retry = async (): Promise<void> => {
    await openRealm();
    await migrateStoredData();
    await this.buildStore();
  };

  private onRestored = (error: unknown, store?: AppStore): void => {
    if (!store) {
      this.fail('restore persisted store failed', error);
      return;
    }
    setCurrentNetworkReader(() => selectNetworkByWallet(selectCurrentWallet()));
    markDiff('bootstrap');
    void bootstrap();
    this.setState({ store, failure: undefined }, () => setTimeout(this.finishStart));
  };

  private finishStart = (): void => {
    markDiff('first_render');
    hideSplash().catch(ErrorReporter.doNothing);
    this.isStartApp = false;
  };

  private fail(what: string, error: unknown): void {
    const failure = messageOf(error);
    ErrorReporter.captureMessage(`${what}: ${failure}`);
    this.setState({ failure }, () => void hideSplash().catch(ErrorReporter.doNothing));
  }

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
