import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** A sheet needs this long to slide up. */
const OPENING = 300;
const PAUSE = 500;

/** When the sheet has slid up; nothing for one that the user has opened himself. */
const VisibleAtContext = createContext<number | undefined>(undefined);

/** Goes round a sheet that opens unasked, under a finger that was meant for something else. */
export function UnexpectedSheet({ children }: { children: ReactNode }) {
  const [visibleAt] = useState(() => Date.now() + OPENING);
  return <VisibleAtContext.Provider value={visibleAt}>{children}</VisibleAtContext.Provider>;
}

/** False until the user has had time to see what has just become visible on an unexpected sheet. */
export function useHasBeenSeen(): boolean {
  const visibleAt = useContext(VisibleAtContext);
  const [hasBeenSeen, setHasBeenSeen] = useState(visibleAt === undefined);
  useEffect(() => {
    if (visibleAt === undefined) return;
    const opening = Math.min(Math.max(visibleAt - Date.now(), 0), OPENING);
    const timer = setTimeout(() => setHasBeenSeen(true), opening + PAUSE);
    return () => clearTimeout(timer);
  }, [visibleAt]);
  return hasBeenSeen;
}

const takeTouch = () => true;

/** Keeps touches from what its parent holds until that has been seen. */
export const TouchPause = () =>
  useHasBeenSeen() ? null : (
    <View testID="touchPause" onStartShouldSetResponder={takeTouch} style={StyleSheet.absoluteFill} />
  );
