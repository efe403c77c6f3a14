import { createReadStream, statSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';

const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mjs': 'text/javascript',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

const isFile = (file: string) => statSync(file, { throwIfNoEntry: false })?.isFile() ?? false;

/** Sends a file of the web build; addresses that name no file belong to the app's own navigation. */
export function sendWebApp(directory: string, path: string, response: ServerResponse): void {
  const named = join(directory, normalize(path));
  const file = isFile(named) ? named : join(directory, 'index.html');
  if (file !== named && extname(path)) {
    response.writeHead(path === '/favicon.ico' ? 204 : 404).end();
    return;
  }
  if (!isFile(file)) {
    response
      .writeHead(503, { 'Content-Type': 'text/plain' })
      .end('The web build is missing: run "npm start".');
    return;
  }
  response.writeHead(200, {
    'Content-Type': contentTypes[extname(file)] ?? 'application/octet-stream',
    // The names of the other files change with their content.
    'Cache-Control': path.startsWith('/_expo/') ? 'max-age=31536000, immutable' : 'no-cache',
  });
  createReadStream(file).pipe(response);
}
