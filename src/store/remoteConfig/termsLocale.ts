import { selectLocale } from '@/store/deviceSelectors';

/** Whether the language that the user has chosen gets the Chinese terms. */
export const isZHTermByAppLocale = (): boolean => /zh/i.test(selectLocale());
export const getTermLocaleByAppLocale = () => (isZHTermByAppLocale() ? 'zh-cn' : 'en-us');
