/** The system runs one instance of an app. */
export const claimInstance = async (): Promise<boolean> => true;

export async function takeOverInstance(): Promise<void> {}
