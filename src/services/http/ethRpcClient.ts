import { TIMEOUT } from '@/base/constants';
import { is } from '@/base/is';
import { t } from '@/i18n/translate';
import { gatewayHttpClient } from '@/platform/gateway';
import { getNodeHeaders } from '@/services/http/nodeHeaders';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { ApiError, isHtml, toApiError } from './apiError';
import { hostOf, requestWeb3Log, requestWeb3LogError } from './requestLog';

export interface EthPayload {
  jsonrpc: '2.0';
  id: number | string;
  method: string;
  params: unknown;
}

export interface EthReply {
  jsonrpc?: string;
  id?: number | string | null;
  result?: unknown;
  error?: { code?: number; message?: string; data?: unknown };
}

/** One request of a batch; exactly one of its callbacks runs. */
export interface EthRequest<T = unknown> {
  method: string;
  params: unknown[];
  onResult(result: T): void;
  onError(error: Error): void;
}

export interface EthBatch {
  add<T>(request: EthRequest<T>): void;
  /** Sends all added requests at once; resolves when each of them has its answer. */
  execute(): Promise<void>;
}

export interface EthClient {
  /** The node's address; undefined until the shared client has one. */
  readonly url: string | undefined;
  /** Resolves with the answer's `result`; a node's error keeps its message, code and data. */
  request<T = unknown>(method: string, params?: unknown[]): Promise<T>;
  /** Sends JSON-RPC messages unchanged and resolves with the node's whole reply; fails where a message gets none. */
  send(payload: EthPayload): Promise<EthReply>;
  send(payload: EthPayload[]): Promise<EthReply[]>;
  createBatch(): EthBatch;
}

export interface SharedEthClient extends EthClient {
  setProvider(url: string): void;
}

const INVALID_RESPONSE = 'Invalid JSON RPC response: ';

const invalidResponse = (text: string) =>
  new ApiError(`${INVALID_RESPONSE}${isHtml(text) ? t('network_error') : text}`);

function connectionError(host: string, failure: unknown): ApiError {
  const { code } = failure as { code?: string };
  const isTimeout = code === 'ECONNABORTED' || code === 'ETIMEDOUT';
  return new ApiError(
    isTimeout
      ? `CONNECTION TIMEOUT: timeout of ${TIMEOUT} ms reached`
      : `CONNECTION ERROR: Couldn't connect to node ${host}.`,
  );
}

function parseReply(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw invalidResponse(text);
  }
}

/** Nodes answer errors with any HTTP status, so the reply alone decides. */
async function postToNode(url: string, data: unknown): Promise<unknown> {
  const { data: text } = await gatewayHttpClient
    .request<string>({
      method: 'post',
      url,
      data: JSON.stringify(data),
      headers: getNodeHeaders(),
      timeout: TIMEOUT,
      responseType: 'text',
      transformResponse: (body) => body,
      validateStatus: () => true,
    })
    .catch((failure) => {
      throw connectionError(hostOf(url), failure);
    });
  return parseReply(text);
}

async function sendToNode(url: string | undefined, data: EthPayload | EthPayload[]): Promise<unknown> {
  if (selectIsOffline()) throw new Error('network_request_failed');
  if (!url) throw new Error('Provider not set or invalid');
  const startAt = Date.now();
  const method = Array.isArray(data) ? `batch of ${data.length}` : data.method;
  const log = (result: unknown) => ({ host: url, method, data, result, startAt, time: Date.now() - startAt });
  try {
    const reply = await postToNode(url, data);
    const isFailure = Boolean((reply as EthReply | null)?.error);
    (isFailure ? requestWeb3LogError : requestWeb3Log)(log(reply));
    return reply;
  } catch (error) {
    requestWeb3LogError(log(error));
    throw error;
  }
}

function resultOf<T>(reply: EthReply | null | undefined): T {
  if (reply?.error) throw toApiError(reply.error);
  if (reply?.result === undefined) throw invalidResponse(JSON.stringify(reply) ?? '');
  return reply.result as T;
}

/** Gateways answer in their own words that they are busy, which a page would take for the result. */
function toReply(answer: unknown): EthReply {
  const { result, error } = (answer ?? {}) as EthReply;
  if (result === undefined && !is.objectLike(error)) throw invalidResponse(JSON.stringify(answer));
  return { jsonrpc: '2.0', ...(answer as EthReply) };
}

function makeClient(url?: string): SharedEthClient {
  let nodeUrl = url;
  let lastId = 0;
  const toPayload = (method: string, params: unknown[]): EthPayload => {
    lastId += 1;
    return { jsonrpc: '2.0', id: lastId, method, params };
  };

  return {
    get url() {
      return nodeUrl;
    },
    setProvider(next) {
      nodeUrl = next;
    },
    async request<T>(method: string, params: unknown[] = []) {
      return resultOf<T>((await sendToNode(nodeUrl, toPayload(method, params))) as EthReply);
    },
    async send(payload: EthPayload | EthPayload[]) {
      const answer = await sendToNode(nodeUrl, payload);
      return (Array.isArray(payload) ? answer : toReply(answer)) as never;
    },
    createBatch() {
      const requests: EthRequest<never>[] = [];
      return {
        add: (request) => void requests.push(request),
        async execute() {
          const sent = requests.splice(0);
          if (sent.length === 0) return;
          const payloads = sent.map(({ method, params }) => toPayload(method, params));
          const replies = sendToNode(nodeUrl, payloads);
          await Promise.all(
            sent.map(({ onResult, onError }, index) =>
              replies
                // A node that takes no batches answers with a single error.
                .then((all) => (Array.isArray(all) ? all.find(({ id }) => id === payloads[index]?.id) : all))
                .then((reply) => resultOf<never>(reply as EthReply))
                .then(onResult, onError),
            ),
          );
        },
      };
    },
  };
}

/** A client that stays with one node, for flows of several calls. */
export const createEthClient = (url: string): EthClient => makeClient(url);

/** Follows the current network; for single calls only. */
export const ethRpcClient: SharedEthClient = makeClient();
