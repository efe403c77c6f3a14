/*
 * Shows the system's alert and routes button presses and dismissal through trackAlert's answer.
 * The spread lets options.cancelable override the default taken from findNo, while onDismiss comes
 * last so that the wrapper stays in place.
 */
import { Alert } from 'react-native';
import type { ShowDialog } from './alertTypes';
import { findNo, trackAlert } from './openAlerts';

export const alert: ShowDialog = (title, message, buttons = [{ text: 'OK' }], options = {}) => {
  const { answer, cancel } = trackAlert(buttons, options);
  const no = findNo(buttons);
  Alert.alert(
    title ?? '',
    message ?? undefined,
    buttons.map((button) => ({ ...button, onPress: () => answer(button.onPress) })),
    { cancelable: Boolean(no), ...options, onDismiss: () => answer(options.onDismiss ?? no?.onPress) },
  );
  return cancel;
};
