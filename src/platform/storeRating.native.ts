import { requestReview } from 'expo-store-review';

/** Asks the system to let the user rate the app in its store. */
export const askForRating = (): Promise<void> => requestReview();
