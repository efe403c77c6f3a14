import { Toast } from '@/ui/toast/Toast';

/** How every notice about a trade is shown. */
export const toastInfo = (message: string, onClose?: () => void): void => {
  Toast.show({ type: 'info', model: 'banner', align: 'top', duration: 3000, message, onClose });
};
