import { getHostFromUrl } from '@/base/url';
import type { NetworkBlockExplorer, NetworkBlockExplorerTemplate } from '@/store/models/types';
import { StandardType } from './types';

type Page = keyof NetworkBlockExplorerTemplate;
type Explorer = NetworkBlockExplorer | null | undefined;

const eip3091: Partial<NetworkBlockExplorerTemplate> = {
  tx: '$explorer_url/tx/$tx_hash',
  address: '$explorer_url/address/$address',
};

export const constructBlockExplorer = (url?: string | null): NetworkBlockExplorer => ({
  name: getHostFromUrl(url),
  url: url ?? '',
  standard: StandardType.EIP3091,
});

export const getExplorer = (blockExplorers: readonly NetworkBlockExplorer[] | null | undefined) =>
  blockExplorers?.[0];

/** The address of an explorer's page; empty without an explorer. */
function getPageUrl(explorer: Explorer, page: Page, values: Record<string, string>): string {
  if (!explorer?.url) return '';
  const template = (explorer.standard === StandardType.NONE && explorer.template?.[page]) || eip3091[page];
  const all: Record<string, string> = { explorer_url: explorer.url.replace(/\/+$/, ''), ...values };
  return template?.replace(/\$([a-z_]+)/g, (mark, name: string) => all[name] ?? mark) ?? '';
}

export const getTxUrl = (explorer: Explorer, txHash: string) =>
  getPageUrl(explorer, 'tx', { tx_hash: txHash });

export const getAddressUrl = (explorer: Explorer, address: string) =>
  getPageUrl(explorer, 'address', { address });
