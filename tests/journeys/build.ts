import { buildWebApp } from '../../local/webBuild';
import { chromiumPath, installChromium } from './chromium';

/** All journeys of a run use one browser and one build: that of the folder WEB_DIR, else the present one. */
export function setup(): void {
  installChromium();
  chromiumPath();
  if (!process.env.WEB_DIR) buildWebApp();
}
