import { TIMEOUT } from '@/base/constants';
import { gatewayHttpClient } from '@/platform/gateway';
import { getNodeHeaders } from '@/services/http/nodeHeaders';
import { selectIsOffline } from '@/store/localData/globalSelectors';

/** Nodes explain a refusal in the answer's body, which becomes the message of the error. */
export async function postToNode<Answer>(url: string, body: object): Promise<Answer> {
  if (selectIsOffline()) throw new Error('network_request_failed');
  const { status, data } = await gatewayHttpClient.post(url, body, {
    headers: getNodeHeaders(),
    timeout: TIMEOUT,
    validateStatus: () => true,
  });
  if (status >= 200 && status < 300) return data;
  // Whatever answers without a reason of this form is no node.
  const message = data?.error?.what ? JSON.stringify(data) : `Request failed with status code ${status}`;
  throw Object.assign(new Error(message), { status });
}

export const withoutEndSlash = (url: string) => url.replace(/\/+$/, '');
