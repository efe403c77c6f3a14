import type { IncomingHttpHeaders } from 'node:http';
import type { EthereumChains } from '../ethereum/chains';
import type { State } from './state';

/** One call, with all that a service may need to answer it. */
export interface Context {
  /** The base address under which the caller reached the local network. */
  url: string;
  headers: IncomingHttpHeaders;
  chains: EthereumChains;
  state: State;
}

/** Gets positional parameters one by one; named ones, or a bare value, as the only argument. */
type Method = (...params: never[]) => unknown;

export interface Service {
  /** JSON-RPC methods by name. */
  methods?: Record<string, Method>;
  /** Answers a GET below the service's address: texts are pages, the rest is JSON, undefined is "not found". */
  get?(path: string, query: URLSearchParams): unknown;
  /**
   * Answers a POST below the address of a node or service that doesn't speak JSON-RPC. A body that isn't JSON is
   * a Buffer.
   */
  post?(path: string, body: never, query: URLSearchParams): unknown;
  /** Takes callers without a login and without the app's common headers. */
  isPublic?: boolean;
}

export type MakeService = (context: Context) => Service;

/** Rejects a JSON-RPC call with a message that the app shows or translates. */
export class ServiceError extends Error {
  constructor(
    message: string,
    readonly code = -32000,
    readonly data?: unknown,
  ) {
    super(message);
  }
}

/** A chain's own answer to a call that it refuses. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: object,
  ) {
    super(JSON.stringify(body));
  }
}

interface RpcRequest {
  id?: number | string;
  method?: string;
  params?: unknown;
}

async function run(name: string, service: Service, { method = '', params }: RpcRequest): Promise<unknown> {
  const methods = service.methods ?? {};
  const handler = Object.hasOwn(methods, method) ? methods[method] : undefined;
  if (!handler) {
    console.error(`\x1b[31mlocal network: the service "${name}" has no method "${method}"\x1b[0m`);
    throw new ServiceError(`Method not found: ${method}`, -32601);
  }
  return handler(...((Array.isArray(params) ? params : [params]) as never[]));
}

/** The JSON-RPC 2.0 answer to a request body. */
export async function answerRpc(name: string, service: Service, body: string): Promise<object> {
  let request: RpcRequest = {};
  try {
    request = JSON.parse(body);
  } catch {
    return { jsonrpc: '2.0', id: null, error: { code: -32700, message: 'Parse error' } };
  }
  const { id = null } = request;
  try {
    return { jsonrpc: '2.0', id, result: (await run(name, service, request)) ?? null };
  } catch (error) {
    if (!(error instanceof ServiceError)) console.error(`local network: ${name} ${request.method}:`, error);
    const { message, code = -32603, data } = error as ServiceError;
    return { jsonrpc: '2.0', id, error: { code, message, data } };
  }
}
