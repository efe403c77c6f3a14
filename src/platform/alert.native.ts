import { Alert } from 'react-native';
import type { ShowDialog } from './alertTypes';
import { trackAlert } from './openAlerts';

export const alert: ShowDialog = (title, message, buttons = [{ text: 'OK' }], options = {}) => {
  const answer = trackAlert(buttons, options);
  Alert.alert(
    title ?? '',
    message ?? undefined,
    buttons.map((button) => ({ ...button, onPress: () => answer(button.onPress) })),
    { ...options, onDismiss: () => answer(options.onDismiss) },
  );
};
