import { Dimensions } from 'react-native';

/** The window as the app found it at its start; the app keeps to portrait. */
export const startWindow = Dimensions.get('window');
