/*
 * Runs the backend, the blockchain nodes, the sites and the web app behind a single HTTP server on
 * this machine. startLocalNetwork makes the state, the device and the chains once, and every
 * request works on these same objects. Each request first passes the cross-origin check, then the
 * sites, and is then sent on by the first part of its path; what fits no place there ends at the
 * web app or the development server. Errors that no handler turns into an answer come together in
 * the server's catch and become a 500. The caller has to call close, which ends the server, the
 * sockets and the chains.
 */
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { answerDevice, readDevicePage } from './device';
import { type LocalDevice, makeDevice } from './device/device';
import {
  type Account,
  accounts,
  type Chains,
  type EthereumChains,
  openChains,
  type Token,
  token,
} from './ethereum/chains';
import { explore } from './explorer';
import { drawBanner, drawLogo } from './images';
import { findNode, findService } from './services';
import { attachQuotes } from './services/exchangeQuotes';
import { nodeUrlOf } from './services/networks';
import { answerRpc, type Context, Refusal, type Service } from './services/service';
import { makeState, type State } from './services/state';
import { findChain } from './services/tokens';
import { answerSite, findSiteName } from './sites';
import { serveSockets } from './sockets';
import { attachBridge } from './walletConnect/bridge';
import { attachRelay } from './walletConnect/relay';
import { sendWebApp } from './webApp';
import { WEB_BUILD } from './webBuild';

export { TEST_PHRASE } from './ethereum/chains';

/**
 * The loopback address: only programs on this machine can connect.
 */
const HOST = '127.0.0.1';

export interface LocalNetworkOptions {
  /** 0 takes a free one. */
  port: number;
  /** The folder of the web build; as a rule that of `npm start`. */
  webDir?: string;
  /** A running development server to send visitors to, in place of the web build. */
  devServer?: string;
}

export interface LocalNetwork extends Chains {
  /**
   * Has no slash at the end and carries the port that was really taken, even when 0 was asked for.
   */
  url: string;
  /** The Ethereum node's address as the app knows it. */
  ethereumUrl: string;
  accounts: Account[];
  token: Token;
  /** What the backend remembers; change it to see how the app takes it. */
  state: State;
  /** A hardware wallet in reach of the phones. */
  device: LocalDevice;
  close(): Promise<void>;
}

/** Pages of the sites speak with the nodes themselves, as they would elsewhere. */
const SITE_ORIGIN = /^https?:\/\/([a-z0-9-]+\.)+localhost(:\d+)?$/;
/**
 * Anchored at both ends, so localhost with or without a port fits, but a longer host name that
 * merely begins with localhost doesn't.
 */
const LOCAL_ORIGIN = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/**
 * Joins the bytes before anything is decoded, since a character of several bytes may be split
 * between two chunks. The stream can be read only once, so a request must reach just one reader of
 * its body.
 */
async function readBytes(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  return Buffer.concat(chunks);
}

const readBody = async (request: IncomingMessage) => (await readBytes(request)).toString();

async function readContent(request: IncomingMessage): Promise<unknown> {
  const bytes = await readBytes(request);
  // A binary upload stays a Buffer. Anything else is parsed as JSON, with an empty body read as
  // {}; malformed JSON throws a SyntaxError, which answerRest passes on, so that it ends as a 500.
  const isFile = request.headers['content-type']?.startsWith('application/binary');
  return isFile ? bytes : JSON.parse(bytes.toString() || '{}');
}

function send(response: ServerResponse, status: number, type: string, body: string): void {
  response.writeHead(status, { 'Content-Type': type }).end(body);
}

const sendJson = (response: ServerResponse, status: number, body: unknown) =>
  send(response, status, 'application/json', JSON.stringify(body));

/** Lets pages of this machine read the answer; true when that was all the request asked for. */
function allowLocalPages({ method, url, headers }: IncomingMessage, response: ServerResponse): boolean {
  const { origin } = headers;
  // Pages of this machine may read everything, pages of the sites only what lies under /nodes/.
  // The origin is sent back literally instead of a star, hence the Vary header, which keeps caches
  // from giving one origin's answer to another.
  const isOpen =
    LOCAL_ORIGIN.test(origin ?? '') || (url?.startsWith('/nodes/') && SITE_ORIGIN.test(origin ?? ''));
  if (origin && isOpen) {
    response.setHeader('Access-Control-Allow-Origin', origin);
    response.setHeader('Access-Control-Allow-Headers', headers['access-control-request-headers'] ?? '*');
    response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE');
    response.setHeader('Access-Control-Max-Age', '600');
    response.setHeader('Vary', 'Origin');
  }
  // A preflight ends here for any origin; one that isn't open gets the 204 without the allowing
  // headers, and its browser then holds back the real request.
  if (method !== 'OPTIONS') return false;
  response.writeHead(204).end();
  return true;
}

/** The backend takes only calls of the app, and once it asks for a login only those with a valid token. */
function refuse(
  { isPublic }: Service,
  { headers, state }: Context,
): [status: number, message: string] | undefined {
  if (isPublic) return undefined;
  // Node has header names in lower case, so they are looked up that way. The first one missing
  // decides the message, and a missing header (400) comes before a missing login (401).
  const missing = ['x-client-version', 'x-device-token', 'x-app-id'].find((name) => !headers[name]);
  if (missing) return [400, `The header ${missing} is missing`];
  const loginToken = headers.authorization?.replace('Token ', '') ?? '';
  return state.requiresLogin && !state.tokens.has(loginToken) ? [401, 'Unauthorized'] : undefined;
}

/** For services that don't speak JSON-RPC. */
async function answerRest(
  service: Service,
  path: string,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  try {
    // A service without the fitting method gives undefined through the optional call, just like
    // one that knows nothing at the path, and both become a 404. An answer of null is a real
    // answer and goes out with 200.
    const answer =
      request.method === 'POST'
        ? await service.post?.(path, (await readContent(request)) as never, query)
        : await service.get?.(path, query);
    if (answer !== undefined) return sendJson(response, 200, answer);
    console.error(`local network: nothing at ${request.method} ${request.url}`);
    sendJson(response, 404, { message: 'Not Found' });
  } catch (error) {
    // A Refusal is an answer that the service chose, with its own status and body; other errors go
    // up to the server's catch.
    if (!(error instanceof Refusal)) throw error;
    sendJson(response, error.status, error.body);
  }
}

async function answerService(
  path: string,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
  context: Context,
): Promise<void> {
  const { name, makeService, rest } = findService(path);
  // The service is made anew for each request, so whatever has to outlast the request must live in
  // the context's state or chains.
  const service = makeService(context);
  const refusal = refuse(service, context);
  if (refusal) {
    const [status, message] = refusal;
    return sendJson(response, status, { error: { message } });
  }
  if (request.method === 'POST') {
    // A POST with a further path goes to the service's own post, if it has one; otherwise the body
    // is taken as a JSON-RPC call.
    if (service.post && rest) return answerRest(service, rest, query, request, response);
    return sendJson(response, 200, await answerRpc(name, service, await readBody(request)));
  }
  const answer = await service.get?.(rest, query);
  if (answer === undefined) {
    console.error(`local network: nothing at ${request.method} /hosts/${path}`);
    return sendJson(response, 404, { error: { message: 'Not found' } });
  }
  // A service that returns a string from get means a page; other values go out as JSON.
  if (typeof answer === 'string') return send(response, 200, 'text/html; charset=utf-8', answer);
  sendJson(response, 200, answer);
}

async function answerNode(
  place: string,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
  context: Context,
): Promise<void> {
  const [id = '', ...rest] = place.split('/');
  // For a place such as eip155-5 the chain is looked up as 5. An Ethereum chain gets the body
  // unread and its answer goes back as it is; other ids are looked up among the simulated nodes.
  const chain = findChain(context.chains, id.replace('eip155-', ''));
  if (chain) return send(response, 200, 'application/json', await chain.forward(await readBody(request)));
  const node = findNode(id)?.(context);
  if (!node) return sendJson(response, 503, { error: { message: `No node of ${id} runs on this machine` } });
  if (node.methods) return sendJson(response, 200, await answerRpc(id, node, await readBody(request)));
  // Puts back the slash that split took away: from x/a/b the node x gets the path /a/b.
  return answerRest(node, `/${rest.join('/')}`, query, request, response);
}

async function answerExplorer(path: string, response: ServerResponse, chains: EthereumChains): Promise<void> {
  const [id = '', kind, subject] = path.split('/');
  const chain = findChain(chains, id.replace('eip155-', ''));
  const text = chain && (await explore(chain, kind, subject));
  send(response, text ? 200 : 404, 'text/plain', text ?? 'Nothing is known about this address.');
}

export async function startLocalNetwork({
  port,
  webDir = WEB_BUILD,
  devServer,
}: LocalNetworkOptions): Promise<LocalNetwork> {
  const state = makeState();
  const device = makeDevice();
  const chains = openChains();

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (allowLocalPages(request, response)) return;
    // Built from the Host header, so links in the answers, such as those of token logos, lead back
    // by the name that the client used.
    const url = `http://${request.headers.host}`;
    const { pathname, searchParams } = new URL(request.url ?? '/', url);
    const path = decodeURIComponent(pathname);
    // Sites have to come before the places below, since a site may have a path such as /images of
    // its own.
    const site = findSiteName(request);
    if (site) return answerSite(site, path, request, response, () => readBody(request));
    // Splits /hosts/a/b into hosts and a/b; for / both are empty.
    const [, place = '', rest = ''] = /^\/([^/]*)\/?(.*)$/.exec(path) ?? [];
    const context = { url, headers: request.headers, chains, state };

    if (place === 'hosts') return answerService(rest, searchParams, request, response, context);
    if (place === 'nodes') return answerNode(rest, searchParams, request, response, context);
    if (place === 'device' && request.method === 'POST')
      return sendJson(response, 200, await answerDevice(device, rest, await readBody(request)));
    if (place === 'device') return send(response, 200, 'text/html; charset=utf-8', readDevicePage());
    if (place === 'explorer') return answerExplorer(rest, response, chains);
    if (place === 'banners')
      return send(response, 200, 'image/svg+xml', drawBanner(rest.replace('.svg', '')));
    if (place === 'images') return send(response, 200, 'image/svg+xml', drawLogo(rest.replace('.svg', '')));
    // 307 makes the client repeat the request with the same method and body; request.url is the
    // raw one, so the query and its encoding stay as they were.
    if (devServer) return void response.writeHead(307, { Location: devServer + request.url }).end();
    sendWebApp(webDir, path, response);
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error) => {
      // A page that closes takes its questions along.
      if (error === request.errored) return;
      console.error(`local network: ${request.method} ${request.url}:`, error);
      // Once the headers are out, the status can't change any more, so cutting the connection is
      // the only way to show the failure.
      if (!response.headersSent) sendJson(response, 500, { error: { message: String(error) } });
      else response.destroy();
    });
  });
  // One that closes a resting connection can do so just when the next request is on its way.
  server.keepAliveTimeout = 0;
  const sockets = serveSockets(server, {
    // Over these, DApps elsewhere reach the app.
    '/walletConnect/relay': attachRelay,
    '/walletConnect/bridge': attachBridge,
    '/hosts/quandrel/publisher/exchange/websocket': attachQuotes({ chains, state }),
  });
  try {
    // once rejects when the server emits an error instead, for example because the port is taken.
    // The chains are open by then, so they must be stopped before the error goes on.
    await once(server.listen(port, HOST), 'listening');
  } catch (error) {
    await chains.stop();
    throw error;
  }

  const url = `http://${HOST}:${(server.address() as AddressInfo).port}`;
  // stop is kept from the caller, who ends the chains through close, together with the server.
  const { stop, ...running } = chains;
  return {
    ...running,
    url,
    ethereumUrl: nodeUrlOf(url, 'eip155:1'),
    accounts,
    token,
    state,
    device,
    async close() {
      // close alone only stops new connections, and resting ones never time out here, so the rest
      // are cut. Sockets that were upgraded don't count among the server's connections and are
      // closed on their own.
      server.close();
      sockets.close();
      server.closeAllConnections();
      await stop();
    },
  };
}
