// What the start calls of features that the app doesn't have yet. Nothing here does anything: each feature
// takes its lines away and gives the importing module its own.

/** Loads what the exchange shows. */
export async function updateQuandrelConfig(): Promise<void> {}
export async function updateQuandrelTokens(): Promise<void> {}
export async function updateOtcConfig(): Promise<void> {}
