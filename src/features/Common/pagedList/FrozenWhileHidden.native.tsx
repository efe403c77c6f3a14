import type { ReactNode } from 'react';

/** Phones keep the layout of a page that another one covers. */
export const FrozenWhileHidden = ({ children }: { children: ReactNode }) => children;
