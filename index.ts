import '@/platform/polyfills';
import '@/platform/controls';
import '@/app/start/textDefaults';
import { registerRootComponent } from 'expo';
import { DatabaseGate } from '@/app/start/App';
import { markDiff } from '@/app/start/marks';
import { keepSplash } from '@/platform/splash';

void keepSplash();
markDiff('app_registration');
registerRootComponent(DatabaseGate);
