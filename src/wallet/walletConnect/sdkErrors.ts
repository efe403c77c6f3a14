/** What the protocol calls the reasons for an end or a refusal. */
export const SDK_ERRORS = {
  USER_REJECTED_METHODS: { code: 5002, message: 'User rejected methods.' },
  UNSUPPORTED_METHODS: { code: 5101, message: 'Unsupported methods.' },
  USER_DISCONNECTED: { code: 6000, message: 'User disconnected.' },
};
