/** Only Android lets an app give way; elsewhere the system shows the user the way back. */
export const callerApp = { goBack: (): void => {} };
