import { useState } from 'react';

/** A list that a pull replaces; when that fails it stays as it is. */
export function usePulledList<Item>(given: Item[], load: () => Promise<Item[]>) {
  const [items, setItems] = useState(given);
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = async () => {
    setRefreshing(true);
    try {
      setItems(await load());
    } catch {
      // The next pull tries again.
    } finally {
      setRefreshing(false);
    }
  };
  return { items, refreshing, onRefresh };
}
