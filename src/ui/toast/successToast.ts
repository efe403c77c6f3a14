import { Toast } from '@/ui/toast/Toast';

/** A little longer than the toast shows. */
const LATEST = 1600;

function showThen(show: (onClose: () => void) => unknown, goOn: () => void): void {
  let isDone = false;
  const finish = () => {
    if (isDone) return;
    isDone = true;
    clearTimeout(timer);
    goOn();
  };
  const timer = setTimeout(finish, LATEST);
  show(finish);
}

/** Tells of a success and goes on once, when the notice has gone, also when another one has replaced it. */
export const showSuccess = (message: string, goOn: () => void): void =>
  showThen((onClose) => Toast.success(message, onClose), goOn);

/** As above, with a notice at the top of the screen. */
export const showInfo = (message: string, goOn: () => void): void =>
  showThen((onClose) => Toast.info(message, onClose), goOn);
