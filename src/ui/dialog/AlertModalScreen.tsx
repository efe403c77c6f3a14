import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { type AlertContentProps, renderContent } from './AlertModal';

const textOf = (value: unknown) => (value === undefined || value === null ? undefined : String(value));
const handlerOf = (value: unknown) => (typeof value === 'function' ? () => void value() : undefined);

/** The alert's card as a screen of its own. Links open it too: its texts stay texts and only functions are called. */
function AlertScreen({
  messages,
  message,
  title,
  cancelText,
  confirmText,
  onCancel,
  onConfirm,
  ...rest
}: AlertContentProps) {
  return renderContent({
    ...rest,
    title: textOf(title),
    messages: Array.isArray(messages) ? messages.map(textOf) : undefined,
    message: textOf(message),
    cancelText: textOf(cancelText),
    confirmText: textOf(confirmText),
    onCancel: handlerOf(onCancel),
    onConfirm: handlerOf(onConfirm),
  });
}

AlertScreen.navigationOptions = { headerShown: false };

export const AlertModalScreen = withScreenComponent(AlertScreen);
