// Stands in for what the app doesn't have yet; WalletConnect takes these lines away and is imported in their
// place.

/** Ends the session of WalletConnect, version 1. */
export async function killSession(): Promise<void> {}
