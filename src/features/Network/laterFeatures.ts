// Stands in for what the app doesn't have yet; WalletConnect takes these lines away and is imported in their
// place.

interface SignClient {
  session: { values: { requiredNamespaces: Record<string, { chains?: string[] }> }[] };
}

/** The client of WalletConnect, version 2, once it runs. */
export const signClient = undefined as SignClient | undefined;

/** Ends every session. */
export async function disconnectSession(): Promise<void> {}
