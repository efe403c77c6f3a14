/*
 * Fixes the icon and title of a bottom dialog, while the caller controls its visibility, text and
 * buttons; the left button may be left out.
 */
import { t } from '@/i18n/translate';
import { BottomDialog, type DialogButton } from '@/ui/dialog/BottomDialog';
import { icon } from '@/ui/style';

interface Props {
  visible: boolean;
  description: string;
  onClose?: () => void;
  leftButton?: DialogButton;
  rightButton: DialogButton;
}

/** Comes before a phrase can be read. */
export const ScreenshotWarning = (props: Props) => (
  <BottomDialog position="bottom" icon={icon.screenShotBan} title={t('dont_capture_screen')} {...props} />
);
