const TEXT_KEY = /^[a-z]+(_[a-z\d]+)+$/i;
const PLAIN_TEXTS = ['invalid word in phrase', 'only support sr25519'];
const LONGEST = 60;

/**
 * A failure that may leave the key store: its message is a text key. Messages of other libraries can repeat
 * their input, so they are replaced.
 */
export function toFailure(error: unknown): Error {
  const message = error instanceof Error ? error.message : '';
  const isKnown = PLAIN_TEXTS.includes(message) || (TEXT_KEY.test(message) && message.length <= LONGEST);
  return new Error(isKnown ? message : 'unexpected_error_occurred');
}
