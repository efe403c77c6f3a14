/** A page has no store. */
export const askForRating = async (): Promise<void> => {};
