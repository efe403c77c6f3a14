/** A page's address loses its link as soon as that is read: each one is a new one. */
export const launchRequests = {
  wasOpened: async (_link: string): Promise<boolean> => false,
  noteOpened: async (_link: string): Promise<void> => {},
};
