type BackListener = () => boolean;

const listeners: BackListener[] = [];
let leaving = false;

// One extra history entry catches the browser's back button; it is laid anew after each press.
function catchNextPress() {
  leaving = false;
  if (!window.history.state?.velmoraBack) window.history.pushState({ velmoraBack: true }, '');
}

function handlePress() {
  // A link that arrives in the page's address is no press.
  if (leaving || window.location.hash.includes('link=')) return;
  const handled = [...listeners].reverse().some((listener) => listener());
  if (!handled) exitApp();
  else if (!leaving) catchNextPress();
}

/** The listener added last is asked first; the first that answers true has handled the press. */
export function addBackListener(listener: BackListener): () => void {
  if (listeners.length === 0 && globalThis.window?.history) {
    catchNextPress();
    window.addEventListener('popstate', handlePress);
  }
  listeners.push(listener);
  return () => {
    const index = listeners.indexOf(listener);
    if (index >= 0) listeners.splice(index, 1);
    if (listeners.length === 0) globalThis.window?.removeEventListener('popstate', handlePress);
  };
}

/** Goes back to the page before the app; in a tab without one the app stays. */
export function exitApp(): void {
  leaving = true;
  window.history.back();
  setTimeout(catchNextPress, 500);
}
