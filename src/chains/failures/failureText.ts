import { matchEthSendMsg, textOf } from '@/chains/failures/sendErrors';
import { t, tt } from '@/i18n/translate';

const CONNECTION_KEYS = ['invalid_connection', 'invalid_provider'];

/**
 * What the user reads when a question to a node or service has failed. Lost connections, which the clients
 * describe in English, get the app's own texts; a node's reasons keep its words.
 */
export function toFailureText(failure: unknown): string {
  const { message, isUnknown } = matchEthSendMsg(failure);
  // Nothing was sent that the user could look for.
  if (message === 'transaction_network_error') return t('network_error');
  const isConnection = isUnknown || CONNECTION_KEYS.includes(message);
  return tt(isConnection ? message : textOf(failure));
}
