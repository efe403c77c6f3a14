interface KeyEvent {
  key: string;
  preventDefault: () => void;
  stopPropagation: () => void;
}

/** Props that act on keys which the toolkit leaves alone, by their names. */
export const keyHandlers = (actions: Record<string, () => void>): object => ({
  onKeyDown: (event: KeyEvent) => {
    const action = Object.hasOwn(actions, event.key) && actions[event.key];
    if (!action) return;
    event.preventDefault();
    event.stopPropagation();
    action();
  },
});
