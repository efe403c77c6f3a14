import { useEffect, useState } from 'react';
import { eventBus } from '@/base/eventBus';

const TICK = 1000;

interface Watcher {
  onCount: (seconds: number) => void;
  onOver: () => void;
}

/** Counts an offer down. Timers stand still in the background: ticks or clock, whichever comes first ends it. */
function createExpiry({ onCount, onOver }: Watcher) {
  let timer: ReturnType<typeof setInterval>;
  let isOver = false;
  let ticks = Number.POSITIVE_INFINITY;
  let end = Number.POSITIVE_INFINITY;

  const getSecondsLeft = () => Math.min(ticks, Math.ceil((end - Date.now()) / TICK));
  const stop = () => clearInterval(timer);
  const expire = () => {
    stop();
    isOver = true;
    onCount(0);
    onOver();
  };
  const isExpired = () => {
    if (!isOver && getSecondsLeft() <= 0) expire();
    return isOver;
  };
  return {
    expire,
    isExpired,
    stop,
    start(seconds: number) {
      stop();
      ticks = seconds;
      end = Date.now() + seconds * TICK;
      onCount(seconds);
      timer = setInterval(() => {
        ticks -= 1;
        isExpired();
      }, TICK);
    },
    /** For a count that is shown anew, or has stood still on the screen. */
    resume() {
      if (Number.isFinite(ticks) && !isExpired()) onCount(getSecondsLeft());
    },
  };
}

export function useExpiry() {
  const [isOver, setIsOver] = useState(false);
  const [seconds, setSeconds] = useState(0);
  const [expiry] = useState(() => createExpiry({ onCount: setSeconds, onOver: () => setIsOver(true) }));

  useEffect(() => {
    eventBus.on('AppState/FromBackgroundToActive', expiry.resume);
    return () => {
      eventBus.removeListener('AppState/FromBackgroundToActive', expiry.resume);
      expiry.stop();
    };
  }, [expiry]);

  return { isOver, seconds, ...expiry };
}
