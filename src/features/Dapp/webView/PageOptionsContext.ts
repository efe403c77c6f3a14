import { createContext, useContext } from 'react';
import { defaultOptions, type PageOptions } from '../bridge/pageOptions';

/** What the page has chosen for the browser around it. */
export const PageOptionsContext = createContext<PageOptions>({ ...defaultOptions });

export const usePageOptions = (): PageOptions => useContext(PageOptionsContext);
