import { randomUUID } from './randomBytes';
import { setting } from './settings';

type EventParams = Record<string, unknown>;

let clientId: string | undefined;
let userId: string | undefined;

// ANALYTICS_URL is the full collecting address, its keys included, of a service that takes
// {client_id, user_id, events: [{name, params}]}.
async function send(name: string, params: EventParams): Promise<void> {
  const address = setting('ANALYTICS_URL', '');
  if (!address) return;
  clientId ??= userId ?? randomUUID();
  const body = JSON.stringify({ client_id: clientId, user_id: userId, events: [{ name, params }] });
  const answer = await fetch(address, { method: 'POST', body, keepalive: true, credentials: 'omit' });
  if (!answer.ok) throw new Error(`The analytics service answered ${answer.status}`);
}

/** Sends to the analytics service of the build; does nothing in a build without one. */
export const analyticsClient = {
  setUserId(id: string): void {
    userId = id;
  },
  logEvent: (name: string, params: EventParams = {}): Promise<void> => send(name, params),
  logScreenView: (screen: { screen_name: string; screen_class: string }): Promise<void> =>
    send('screen_view', screen),
};
