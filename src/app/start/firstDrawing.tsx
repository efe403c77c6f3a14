import { installDeviceTexts } from '@/app/start/deviceTexts';
import { EarlyLanding } from '@/features/Identity/EarlyLanding';
import { drawSplash, opensOnLanding } from '@/platform/splash';

/** In milliseconds: enough for the browser to put on the screen what the page holds. */
const DRAWING_TIME = 20;

async function drawLanding(): Promise<void> {
  await installDeviceTexts();
  drawSplash(<EarlyLanding />);
  await new Promise((resolve) => setTimeout(resolve, DRAWING_TIME));
}

/** In a browser newcomers see the landing page before the app starts; everyone else sees the start picture. */
export function drawFirst(start: () => void): void {
  if (opensOnLanding()) void drawLanding().finally(start);
  else start();
}
