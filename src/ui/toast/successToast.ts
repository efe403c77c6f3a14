import { Toast } from '@/ui/toast/Toast';

/** A little longer than the toast shows. */
const LATEST = 1600;

/** Tells of a success and goes on once, when the notice has gone, also when another one has replaced it. */
export function showSuccess(message: string, goOn: () => void): void {
  let isDone = false;
  const finish = () => {
    if (isDone) return;
    isDone = true;
    clearTimeout(timer);
    goOn();
  };
  const timer = setTimeout(finish, LATEST);
  Toast.success(message, finish);
}
