/** A client on which every operation name is valid. */
export const makeRpcClient = <Client extends object>(
  call: (operation: string, params?: unknown) => Promise<unknown>,
): Client =>
  new Proxy({} as Client, {
    get: (_client, operation) =>
      // A client with a member `then` could not be awaited.
      typeof operation === 'symbol' || operation === 'then'
        ? undefined
        : (params?: unknown) => call(operation, params),
  });
