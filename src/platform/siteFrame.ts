import { insertFirst } from './webViewPage';

// Pages of the local network keep their origin in the browser build: their server has a loader run first, which
// fetches what the app has for the frame. The app's frames are known by their names.

/** Where each site of the local network keeps the scripts of the app's frames. */
export const FRAME_SCRIPTS = '/velmora-frame/';

export const isLocalSite = (url: string): boolean =>
  URL.canParse(url) && /\.localhost$/i.test(new URL(url).hostname);

const LOADER = `(function () {
  if (!/^velmora-/.test(window.name)) return;
  var request = new XMLHttpRequest();
  request.open('GET', '${FRAME_SCRIPTS}' + encodeURIComponent(window.name), false);
  request.send();
  if (request.status === 200) (0, eval)(request.responseText);
})();`;

export const withLoader = (html: string): string => insertFirst(html, `<script>${LOADER}</script>`);

/** Leaves the script for the frame with the site that it is about to show. */
export async function leaveScript(url: string, frame: string, script: string): Promise<void> {
  const place = new URL(`${FRAME_SCRIPTS}${encodeURIComponent(frame)}`, url);
  await fetch(place, { method: 'POST', body: script, mode: 'no-cors', credentials: 'omit' });
}
