import type { AxiosRequestConfig } from 'axios';
import { APP_ID } from '@/base/buildConfig';
import { TIMEOUT } from '@/base/constants';
import { getDeviceLocale, getDeviceToken, getUserAgent } from '@/base/device';
import { addQuandrelBreadcrumb, captureQuandrelException } from '@/base/errorReporter';
import { gatewayHttpClient } from '@/platform/gateway';
import { selectAuthToken, selectCurrency, selectLocale } from '@/store/deviceSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { ApiError, toApiError } from './apiError';
import { getAuthHost } from './hosts';
import { isOwnBackend } from './ownHosts';
import { repeatAfterLogin } from './relogin';
import { requestErrorLog, requestLog } from './requestLog';

export type HttpHeaders = Record<string, string>;
export type RequestConfig = Omit<AxiosRequestConfig, 'headers'> & { url: string; headers?: HttpHeaders };

interface JsonRpcAnswer {
  result?: unknown;
  error?: { code?: number; message?: string; data?: unknown };
}

const CONTENT_TYPE: HttpHeaders = { 'Content-Type': 'application/json' };
const TOKEN_PREFIX = 'Token ';

/** The common headers of the app's own backend; no other host may receive them. */
export const getHeaders = (): HttpHeaders => ({
  Authorization: `${TOKEN_PREFIX}${selectAuthToken()}`,
  'X-IDENTIFIER': selectIdentity()?.identifier ?? '',
  'X-CLIENT-VERSION': getUserAgent(),
  'X-DEVICE-TOKEN': getDeviceToken(),
  'X-LOCALE': selectLocale(),
  'X-CURRENCY': selectCurrency(),
  'X-DEVICE-LOCALE': getDeviceLocale(),
  'X-APP-ID': APP_ID,
  ...CONTENT_TYPE,
});

const getHeadersFor = async (url: string) => ((await isOwnBackend(url)) ? getHeaders() : CONTENT_TYPE);

const methodOf = (config: RequestConfig): string => config.data?.method ?? config.method ?? 'get';

/** What is asked for: the URL, with the JSON-RPC method. */
const nameOf = ({ data, url }: RequestConfig): string => (data?.method ? `${url} ${data.method}` : url);

async function send<T>(config: RequestConfig): Promise<T> {
  const startAt = Date.now();
  const res = await gatewayHttpClient.request<T>({
    timeout: TIMEOUT,
    validateStatus: (status) => status >= 200 && status < 300,
    ...config,
  });
  if (res.data) requestLog({ config, method: methodOf(config), res, startAt, time: Date.now() - startAt });
  return res.data;
}

async function needsLogin(failure: unknown, config: RequestConfig): Promise<boolean> {
  const status = (failure as { response?: { status?: number } } | null)?.response?.status;
  const carriesToken = config.headers?.Authorization?.startsWith(TOKEN_PREFIX) ?? false;
  // The login's own call can't wait for a login.
  return status === 401 && carriesToken && config.url !== getAuthHost() && (await isOwnBackend(config.url));
}

/** Settles with the replayed call; headers that the caller added to the common ones are sent again. */
function sendAfterLogin<T>(config: RequestConfig, startAt: number): Promise<T> {
  return new Promise((resolve, reject) => {
    const replay = () =>
      send<T>({ ...config, headers: { ...config.headers, ...getHeaders() } }).then(resolve, reject);
    repeatAfterLogin(replay, startAt, nameOf(config)).catch(reject);
  });
}

async function sendWithLogin<T>(config: RequestConfig, startAt: number): Promise<T> {
  try {
    return await send<T>(config);
  } catch (failure) {
    if (await needsLogin(failure, config)) return sendAfterLogin<T>(config, startAt);
    throw failure;
  }
}

/** Resolves with the answer's body. Sends the headers given and no others. */
export async function sendRequest<T = unknown>(config: RequestConfig): Promise<T> {
  const startAt = Date.now();
  const body = await sendWithLogin<T>(config, startAt).catch((failure) => {
    const error = toApiError(failure);
    requestErrorLog({ config, method: methodOf(config), error, startAt, time: Date.now() - startAt });
    throw error;
  });
  if (!body) throw new ApiError('null response');
  return body;
}

export async function get<T = unknown>(
  url: string,
  params?: object,
  timeout = TIMEOUT,
  headers?: HttpHeaders,
) {
  return sendRequest<T>({
    method: 'get',
    url,
    params,
    timeout,
    headers: { ...(await getHeadersFor(url)), ...headers },
  });
}

export async function post<T = unknown>(
  url: string,
  data?: unknown,
  headers?: HttpHeaders,
  timeout = TIMEOUT,
) {
  return sendRequest<T>({
    method: 'post',
    url,
    data,
    timeout,
    headers: { ...(await getHeadersFor(url)), ...headers },
  });
}

async function callJsonrpc<T = unknown>(
  url: string,
  method: string,
  params?: unknown,
  timeout = TIMEOUT,
  headers?: HttpHeaders,
): Promise<T> {
  if (selectIsOffline()) throw new Error('network_request_failed');
  const answer = await sendRequest<JsonRpcAnswer>({
    method: 'post',
    url,
    data: { jsonrpc: '2.0', id: 1, method, params },
    timeout,
    headers: headers ?? (await getHeadersFor(url)),
  });
  if (answer.error) {
    const error = toApiError(answer.error);
    requestErrorLog({ config: { url, ...answer }, method: 'JSON RPC', error });
    throw error;
  }
  if (answer.result === undefined) throw new ApiError('result is undefined');
  return answer.result as T;
}

/** JSON-RPC 2.0 over POST; resolves with `result`, which may be null. Given headers replace all others. */
export const jsonrpc = { get: callJsonrpc };

/** JSON-RPC for the exchange's services, with its trail and failures in the crash reports. */
export const quandrelJsonrpc = {
  async get<T = unknown>(url: string, method: string, params?: unknown, timeout = TIMEOUT): Promise<T> {
    addQuandrelBreadcrumb(`API: rpc ${method}`);
    try {
      return await callJsonrpc<T>(url, method, params, timeout);
    } catch (error) {
      captureQuandrelException(error, { extras: { url, method, params } });
      throw error;
    }
  },
};
