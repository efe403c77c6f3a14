// The browser scales texts with the whole page, and its fonts need no patch.
export {};
