import { t } from '@/i18n/translate';
import type { ImageSource } from '@/ui/icon/Image';
import { color } from '@/ui/theme/color';
import { BottomDialog, type DialogButton } from './BottomDialog';
import { openOverlayDialog } from './overlayDialog';

interface BottomConfirmOptions {
  title?: string;
  message?: string;
  icon?: ImageSource;
  onCancel?: () => void;
  onConfirm?: () => void;
  /** The dialog went away without an answer; neither of the others is called then. */
  onDismiss?: () => void;
  /** Fields that replace those of the default buttons; an own `onPress` also has to close the overlay. */
  leftButton?: DialogButton;
  rightButton?: DialogButton;
}

/** Asks for a yes or no at the bottom of the screen. */
export function showBottomConfirm({
  title,
  message,
  icon,
  onCancel,
  onConfirm,
  onDismiss,
  leftButton = {},
  rightButton = {},
}: BottomConfirmOptions) {
  openOverlayDialog({
    onGone: onDismiss,
    render: ({ answer, handOver }) => {
      const pressOf = ({ onPress }: DialogButton, callback?: () => void) =>
        onPress ? () => handOver(onPress) : () => answer(callback);
      return (
        <BottomDialog
          visible
          position="bottom"
          coverScreen={false}
          onDecline={onDismiss && (() => answer(onDismiss))}
          title={title}
          description={message}
          icon={icon}
          leftButton={{
            testID: 'cancel',
            title: t('cancel'),
            color: color.shallowBlue,
            textStyle: { color: color.blueText },
            ...leftButton,
            onPress: pressOf(leftButton, onCancel),
          }}
          rightButton={{
            testID: 'confirm',
            title: t('confirm'),
            color: color.main,
            textStyle: { color: color.white },
            ...rightButton,
            onPress: pressOf(rightButton, onConfirm),
          }}
        />
      );
    },
  });
}
