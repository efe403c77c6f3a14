/** The browser's own dialogs lie above everything and keep the keys to themselves. */
export const isSystemDialogOpen = () => document.querySelector('dialog[open]') !== null;
