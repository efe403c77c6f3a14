export interface ProtocolToken {
  address: string;
  symbol: string;
  logo_url?: string;
  amount: number | string;
  value: number | string;
}

export interface ProtocolItem {
  /** The kind of position. */
  name: string;
  tokens?: ProtocolToken[];
}

/** An entry of a DeFi portfolio, as the backend sends it. */
export interface Protocol {
  protocol: string;
  logo_url?: string;
  site_url?: string;
  total_value: number | string;
  items?: ProtocolItem[];
}

/** The positions of each kind, in the order in which the kinds first come. */
export function groupItems(items: ProtocolItem[] | null | undefined): [string, ProtocolItem[]][] {
  const groups = new Map<string, ProtocolItem[]>();
  for (const item of items ?? []) groups.set(item.name, [...(groups.get(item.name) ?? []), item]);
  return [...groups];
}
