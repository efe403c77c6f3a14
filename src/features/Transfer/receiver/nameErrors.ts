import { t } from '@/i18n/translate';

export class ENSError extends Error {
  override name = 'ENSError';
}

/** A name without an address for the chain; the message is for the user. */
export class ENSResolveError extends ENSError {
  override name = 'ENSResolveError';

  constructor() {
    super(t('cant_resolve_address'));
  }
}
