import { createContext, useContext, useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView, View } from 'react-native';

type ReadFirst = (confirm: () => void) => void;

/** Whatever confirms a step goes through it: until the end has been on the screen, a press only scrolls on. */
export const ReadFirstContext = createContext<ReadFirst>((confirm) => confirm());
export const useReadFirst = (): ReadFirst => useContext(ReadFirstContext);

/** What is gone sooner hasn't been seen, and a second tap of the same finger hasn't seen anything new. */
const GLANCE = 500;
/** The last lines stay for the eye to go on from. */
const SCREENFUL = 0.9;
/** So much room a row and the step leave below the last line: there is nothing to see. */
const MARGIN = 20;

/** Follows whether the end of what scrolls has been seen. It stays so until other deeds show. */
export function useReading(deeds: string | undefined) {
  const scroll = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const view = useRef<{
    deeds?: string;
    offset: number;
    scrolledAt: number;
    endSince?: number;
    isRead?: true;
  }>({
    offset: 0,
    scrolledAt: 0,
  }).current;

  const getHeight = () => scroll.current?.getNativeScrollRef()?.offsetHeight ?? 0;

  const look = () => {
    if (view.deeds !== deeds) Object.assign(view, { deeds, endSince: undefined, isRead: undefined });
    const height = getHeight();
    // Another step covers it.
    if (!height || !content.current) return;
    const now = Date.now();
    if (view.offset + height >= content.current.offsetHeight - MARGIN) {
      view.endSince ??= now;
    } else {
      // It has grown since, or was scrolled back.
      if (view.endSince !== undefined && now - view.endSince > GLANCE) view.isRead = true;
      view.endSince = undefined;
    }
  };
  useEffect(look);

  const readFirst: ReadFirst = (confirm) => {
    if (deeds === undefined) return confirm();
    if (Math.abs(Date.now() - view.scrolledAt) < GLANCE) return undefined;
    look();
    if (view.isRead || view.endSince !== undefined) return confirm();
    view.scrolledAt = Date.now();
    scroll.current?.scrollTo({ y: view.offset + getHeight() * SCREENFUL });
    return undefined;
  };

  return {
    scroll: {
      ref: scroll,
      scrollEventThrottle: 16,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        view.offset = nativeEvent.contentOffset.y;
        look();
      },
    },
    content,
    readFirst,
  };
}
