/** The system runs one instance of an app. */
export const claimInstance = async (_stepBack: () => Promise<void>): Promise<boolean> => true;

export async function takeOverInstance(_stepBack: () => Promise<void>): Promise<void> {}
