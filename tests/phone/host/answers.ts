/*
 * Turns an address and a test's handler into an `Answer`: a function that gives a response, or
 * undefined when the request isn't its own. The handler settles the request by calling `fulfill`,
 * `abort` or `fallback` on its route; `fallback` gives undefined, which leaves the request to the
 * next answer.
 */
import type { Route } from '../../journeys/phone';
import type { Answer } from './network';

/** In an address `**` stands for any part of it. */
function toPattern(address: string | RegExp): RegExp {
  if (address instanceof RegExp) return address;
  const parts = address.split('**').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'));
  return new RegExp(`^${parts.join('.*')}$`);
}

const toText = (body: RequestInit['body']) => (body ? Buffer.from(Object(body)).toString() : null);

/** Lets a test answer the requests to an address. */
export function makeAnswer(address: string | RegExp, handle: (route: Route) => unknown): Answer {
  const pattern = toPattern(address);
  return (url, init) => {
    if (!pattern.test(url)) return Promise.resolve(undefined);
    return new Promise((resolve, reject) => {
      const handled = handle({
        request: () => ({
          url: () => url,
          method: () => init.method ?? 'GET',
          postData: () => toText(init.body),
        }),
        fetch: () => fetch(url, init),
        fallback: async () => resolve(undefined),
        abort: async () => reject(new Error('Network request failed')),
        fulfill: async ({ json, body = JSON.stringify(json), headers }) =>
          resolve(new Response(body, { headers: { 'Content-Type': 'application/json', ...headers } })),
      });
      // A handler whose promise fails makes the request fail too, instead of leaving it open.
      Promise.resolve(handled).catch(reject);
    });
  };
}
