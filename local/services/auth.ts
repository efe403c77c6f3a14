/*
 * Exchanges a signed message for a random login token, which it adds to the state's tokens.
 */
import { randomBytes } from 'node:crypto';
import { isAuthenticationValid } from '@/native/keyStore/legacy/identity';
import { type MakeService, ServiceError } from './service';

const MAX_AGE_S = 300;

/** Gives a login token for a message that the identity has just signed. */
export const auth: MakeService = ({ state }) => ({
  isPublic: true,
  methods: {
    'authService.auth'(accessTime: number, identifier: string, deviceToken: string, signature: string) {
      // The difference counts in both directions: a time up to 300 seconds ahead of this clock
      // passes as well.
      const isRecent = Math.abs(Date.now() / 1000 - accessTime) <= MAX_AGE_S;
      if (!isRecent || !isAuthenticationValid({ accessTime, identifier, deviceToken }, signature)) {
        throw new ServiceError('signature is invalid');
      }
      const Token = randomBytes(20).toString('hex');
      state.tokens.add(Token);
      return { Token };
    },
  },
});
