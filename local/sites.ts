import { createReadStream, readFileSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { createRequire } from 'node:module';
import { dirname, extname, join, normalize } from 'node:path';
import { FRAME_SCRIPTS, withLoader } from '@/platform/siteFrame';
import { PROJECT } from './webBuild';

/** The websites of others: each folder is a site with a name of its own, such as "shop.localhost". */
const SITES = join(PROJECT, 'local/sites');

const require = createRequire(import.meta.url);

/** What pages of every site load from "/lib/": public libraries, and a plain look. */
const libraries: Record<string, () => string> = {
  'site.css': () => join(SITES, 'site.css'),
  'buttons.js': () => join(SITES, 'buttons.js'),
  'eos.js': () => require.resolve('eosjs/lib/eos.min.js'),
  'ethers.js': () => join(dirname(require.resolve('ethers')), '../dist/ethers.umd.min.js'),
};

const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.svg': 'image/svg+xml',
};

/** What the app has run in its frames, by the frame's name. */
const frameScripts = new Map<string, string>();

/** The name of the site that a request is for. */
export const findSiteName = ({ headers }: IncomingMessage): string | undefined =>
  /^([a-z0-9-]+(?:\.[a-z0-9-]+)*)\.localhost(:\d+)?$/i.exec(headers.host ?? '')?.[1]?.toLowerCase();

function findFile(site: string, path: string): string | undefined {
  const library = /^\/lib\/(.+)$/.exec(path)?.[1];
  if (library) return Object.hasOwn(libraries, library) ? libraries[library]?.() : undefined;
  const named = join(SITES, site, normalize(`/${path}`));
  const file = extname(named) ? named : join(named, 'index.html');
  return statSync(file, { throwIfNoEntry: false })?.isFile() ? file : undefined;
}

/** Answers for a site as its own server would, and has the app's scripts run first in the pages that it frames. */
export async function answerSite(
  site: string,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
  readBody: () => Promise<string>,
): Promise<void> {
  if (path.startsWith(FRAME_SCRIPTS)) {
    const frame = path.slice(FRAME_SCRIPTS.length);
    if (request.method === 'POST') frameScripts.set(frame, await readBody());
    const script = frameScripts.get(frame) ?? '';
    response.writeHead(200, { 'Content-Type': 'text/javascript', 'Cache-Control': 'no-store' });
    response.end(request.method === 'POST' ? '' : script);
    return;
  }
  const target = new URL(request.url ?? '/', 'http://site').searchParams.get('to');
  if (path === '/redirect' && target) {
    response.writeHead(302, { Location: target }).end();
    return;
  }
  const file = findFile(site, path);
  if (!file) {
    response.writeHead(path === '/favicon.ico' ? 204 : 404, { 'Content-Type': 'text/plain' }).end();
    return;
  }
  const type = contentTypes[extname(file)] ?? 'application/octet-stream';
  response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-cache' });
  if (extname(file) === '.html') response.end(withLoader(readFileSync(file, 'utf8')));
  else createReadStream(file).pipe(response);
}
