/*
 * Gives the selected Tezos node's URL without its end slash, and the translated general error
 * message.
 */
import { withoutEndSlash } from '@/chains/providers/nodeRequest';
import { providerRegistry } from '@/chains/providers/providers';
import { t } from '@/i18n/translate';

export const getHost = (): string => withoutEndSlash(providerRegistry.xtz.rpcUrl);

export const getTezosDefaultErrorMessage = (): string => t('tezos_api_failed');
