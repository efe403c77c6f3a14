import { createContext, type ReactNode } from 'react';

/** The title of the row around a control: it names a control that has no name of its own. */
export const RowTitle = createContext<string | undefined>(undefined);

export const textOf = (node: ReactNode): string | undefined => (typeof node === 'string' ? node : undefined);
