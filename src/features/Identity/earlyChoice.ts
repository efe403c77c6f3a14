import type { LandingChoice } from './LandingPage';

let earlyChoice: LandingChoice | undefined;

/** Keeps what was chosen on the landing page while there was no app yet. */
export const keepEarlyChoice = (choice: LandingChoice): void => {
  earlyChoice = choice;
};

export function takeEarlyChoice(): LandingChoice | undefined {
  const choice = earlyChoice;
  earlyChoice = undefined;
  return choice;
}
