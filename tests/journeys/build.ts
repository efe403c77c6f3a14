import { buildWebApp } from '../../local/webBuild';

/** All journeys of a run use one build: that of the folder WEB_DIR, else the present one of the sources. */
export function setup(): void {
  if (!process.env.WEB_DIR) buildWebApp();
}
