import { isSystemDialogOpen } from './systemDialog';

const listeners: (() => void)[] = [];

// Text fields keep their key events from bubbling, so the key is caught on its way down.
function handleKey(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || isSystemDialogOpen()) return;
  event.preventDefault();
  listeners.at(-1)?.();
}

/** Only the listener added last hears the key: it belongs to what lies on top. */
export function addEscapeListener(listener: () => void): () => void {
  if (listeners.length === 0) document.addEventListener('keydown', handleKey, true);
  listeners.push(listener);
  return () => {
    listeners.splice(listeners.indexOf(listener), 1);
    if (listeners.length === 0) document.removeEventListener('keydown', handleKey, true);
  };
}
