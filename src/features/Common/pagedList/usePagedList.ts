import { useCallback, useEffect, useRef, useState } from 'react';

export interface Page<Item, Cursor> {
  items: Item[];
  hasNext: boolean;
  /** Asks for the next page. */
  cursor: Cursor;
}

/** Without a cursor the first page is meant. */
export type LoadPage<Item, Cursor> = (cursor?: Cursor) => Promise<Page<Item, Cursor>>;

/** "query" begins the list anew, "pull" is the user's wish to refresh it, "more" asks for its next page. */
type Loading = 'query' | 'pull' | 'more';

interface State<Item> {
  items: Item[];
  hasNext: boolean;
  loading?: Loading;
  /** The latest page couldn't be loaded. */
  hasFailed: boolean;
}

interface Options<Item, Cursor> {
  /** Shown until the first page arrives. */
  initialItems?: Item[];
  /** Says which items of a page the list itself is to hold; only the newest request's answer gets here. */
  accept?: (page: Page<Item, Cursor>, isFirst: boolean) => Item[];
}

/**
 * A list that loads page by page, and anew with every other `load`. Answers that a newer request has overtaken
 * are dropped; a failure leaves the list as it is unless it holds what an earlier `load` has brought.
 */
export function usePagedList<Item, Cursor>(
  load: LoadPage<Item, Cursor>,
  { initialItems = [], accept = ({ items }) => items }: Options<Item, Cursor> = {},
) {
  const [state, setState] = useState<State<Item>>({
    items: initialItems,
    hasNext: true,
    loading: 'query',
    hasFailed: false,
  });
  const latest = useRef({
    run: 0,
    loading: 'query' as Loading | undefined,
    hasNext: true,
    cursor: undefined as Cursor | undefined,
    source: load,
    accept,
  }).current;
  latest.accept = accept;

  const request = useCallback(
    async (loading: Loading) => {
      latest.run += 1;
      const { run } = latest;
      const isOvertaken = () => run !== latest.run;
      const cursor = loading === 'more' ? latest.cursor : undefined;
      latest.loading = loading;
      setState((current) => ({ ...current, loading }));

      try {
        const page = await load(cursor);
        if (isOvertaken()) return;
        const isFirst = cursor === undefined;
        const items = latest.accept(page, isFirst);
        const { hasNext } = page;
        Object.assign(latest, { loading: undefined, source: load, cursor: page.cursor, hasNext });
        setState((current) => ({
          items: isFirst ? items : [...current.items, ...items],
          hasNext,
          hasFailed: false,
        }));
      } catch {
        if (isOvertaken()) return;
        const isOutdated = latest.source !== load;
        Object.assign(latest, { loading: undefined, source: load });
        if (isOutdated) Object.assign(latest, { cursor: undefined, hasNext: true });
        setState(({ items, hasNext }) => ({
          items: isOutdated ? [] : items,
          hasNext: isOutdated || hasNext,
          hasFailed: true,
        }));
      }
    },
    [load, latest],
  );

  useEffect(() => {
    void request('query');
    return () => {
      latest.run += 1;
    };
  }, [request, latest]);

  /** For a pull, which is ignored while the first page loads anyway. */
  const refresh = useCallback(() => {
    if (!latest.loading || latest.loading === 'more') void request('pull');
  }, [request, latest]);

  const retry = useCallback(() => void request('query'), [request]);

  const loadMore = useCallback(() => {
    if (latest.hasNext && !latest.loading) void request('more');
  }, [request, latest]);

  return { ...state, refresh, retry, loadMore };
}
