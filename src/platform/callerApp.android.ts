import { BackHandler } from 'react-native';

/** The app that was open before comes back: the one whose link opened this one. */
export const callerApp = { goBack: (): void => BackHandler.exitApp() };
