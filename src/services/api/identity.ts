/*
 * Sends profile fields to the Rails host and returns the identity it answers with.
 */
import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

export interface IdentityProfile {
  email?: string;
  quizPassed?: boolean;
}

export const identityApi = {
  // Called without a profile it sends an empty one; a null answer gives undefined.
  async updateIdentityProfile(profile: IdentityProfile = {}): Promise<IdentityProfile | undefined> {
    const answer = await jsonrpc.get<{ identity?: IdentityProfile } | null>(
      getRailsHost(),
      'identity.profile',
      [profile],
    );
    return answer?.identity;
  },
};
