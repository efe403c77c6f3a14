/*
 * Asks the auth host for a token, either with a signed proof or with a refresh token.
 */
import { jsonrpc } from '@/services/http/client';
import { getAuthHost } from '@/services/http/hosts';

/** Proof that this device holds the identity's key. */
export interface SignedAuthentication {
  /** Seconds. */
  accessTime: number;
  identifier: string;
  deviceToken: string;
  signature: string;
}

export const authApi = {
  async getAuthTokenBySignature(signed: SignedAuthentication): Promise<string | undefined> {
    const { accessTime, identifier, deviceToken, signature } = signed;
    // The params are positional, so their order is part of the call.
    const answer = await jsonrpc.get<{ Token?: string } | null>(getAuthHost(), 'authService.auth', [
      accessTime,
      identifier,
      deviceToken,
      signature,
    ]);
    // Undefined when the answer is null or has no Token; the capital letter matters.
    return answer?.Token;
  },
  getAuthTokenByRefreshToken: (refreshToken: string) =>
    jsonrpc.get(getAuthHost(), 'authService.refresh', [{ refreshToken }]),
};
