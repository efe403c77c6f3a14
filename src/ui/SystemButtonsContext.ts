import { createContext } from 'react';

/** The height of Android's buttons for back and home where the app ends above them, in device points. */
export const SystemButtonsContext = createContext(0);
