import { eventBus } from '@/base/eventBus';
import { storage } from '@/base/storage';

declare module '@/base/eventBus' {
  interface AppEvents {
    [hide: `OneTimeTipHide-${string}`]: [];
  }
}

const eventOf = (id: string) => `OneTimeTipHide-${id}` as const;

/** Tips that wait for their dismissal: it counts also after the tip has gone from the screen. */
const waiting = new Set<string>();

async function wasDismissed(id: string): Promise<boolean> {
  try {
    return Boolean(await storage.getItem(id));
  } catch {
    return false;
  }
}

function keepDismissal(id: string): void {
  if (waiting.has(id)) return;
  waiting.add(id);
  eventBus.once(eventOf(id), () => {
    waiting.delete(id);
    storage.setItem(id, '1').catch(() => {
      // The tip shows again the next time.
    });
  });
}

/** Dismisses the tip for good. */
export const dismissTip = (id: string): void => void eventBus.emit(eventOf(id));

/** Tells whether the tip is to be seen, until the returned function is called. */
export function followTip(id: string, onChange: (isVisible: boolean) => void): () => void {
  const hide = () => onChange(false);
  let isFollowed = true;
  void wasDismissed(id).then((isDismissed) => {
    if (isDismissed || !isFollowed) return;
    keepDismissal(id);
    eventBus.on(eventOf(id), hide);
    onChange(true);
  });
  return () => {
    isFollowed = false;
    eventBus.removeListener(eventOf(id), hide);
  };
}
