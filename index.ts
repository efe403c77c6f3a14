import '@/platform/polyfills';
import '@/platform/controls';
import '@/app/start/textDefaults';
import { registerRootComponent } from 'expo';
import { DatabaseGate } from '@/app/start/App';
import { drawFirst } from '@/app/start/firstDrawing';
import { markDiff } from '@/app/start/marks';
import { whenLoaded } from '@/platform/laterScripts';
import { keepSplash } from '@/platform/splash';

function start(): void {
  markDiff('app_registration');
  registerRootComponent(DatabaseGate);
}

void keepSplash();
drawFirst(() => whenLoaded(start));
