import { t } from '@/i18n/translate';

/** The stored name of a recovered identity until the user names it; screens show the text of this key. */
export const DEFAULT_NAME = 'identity_name';

export const getShownName = (name: string): string => (name === DEFAULT_NAME ? t(name) : name);
