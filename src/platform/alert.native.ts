import { Alert } from 'react-native';
import type { ShowDialog } from './alertTypes';

export const alert: ShowDialog = (title, message, buttons, options) =>
  Alert.alert(title ?? '', message ?? undefined, buttons, options);
