/*
 * Holds which transaction filter is chosen and draws the bar for choosing it; the caller gets the
 * filter's key and the finished element.
 */
import { useState } from 'react';
import { type TextKey, t } from '@/i18n/translate';
import type { TxFilter } from '@/store/transactions/transactions';
import { AssetTxTabs } from './AssetTxTabs';

const TABS: { key: TxFilter; title: TextKey }[] = [
  { key: 'ALL', title: 'all' },
  { key: 'SEND', title: 'out' },
  { key: 'RECEIVE', title: 'in' },
  { key: 'FAILED', title: 'failed' },
];

/** The tabs over a coin's transactions, and the one that is chosen. */
export function useTxTabs() {
  // Translated once, at mounting, so the array stays the same between renders.
  const [tabs] = useState(() => TABS.map(({ key, title }) => ({ key, title: t(title) })));
  const [selectedIndex, setSelectedIndex] = useState(0);
  return {
    tab: tabs[selectedIndex]?.key ?? 'ALL',
    tabs: <AssetTxTabs tabs={tabs} selectedIndex={selectedIndex} onChange={setSelectedIndex} />,
  };
}
