import type { NetworkRecord, NetworkRpcUrlObject } from '@/store/models/types';

export type WithRpcUrls = Partial<Pick<NetworkRecord, 'selectedRpc' | 'rpcUrlObjs' | 'customRpcUrlObjs'>>;

export const getRpcUrls = (rpcUrlObjs: readonly NetworkRpcUrlObject[] | null | undefined): string[] =>
  (rpcUrlObjs ?? []).map(({ url }) => url);

export const convertRpcUrl2Obj = (url: string): NetworkRpcUrlObject => ({ url });

const withoutSlash = (url: string) => url.replace(/\/$/, '');

/** One trailing "/" makes no difference. */
export const compareRPC = (one: string, other: string) => withoutSlash(one) === withoutSlash(other);

/** The URL in use: the selected one while it is one of the network's own, else the first of these. */
export function getSelectedRpcUrl(network: WithRpcUrls | null | undefined): string | undefined {
  const urls = [...getRpcUrls(network?.rpcUrlObjs), ...getRpcUrls(network?.customRpcUrlObjs)];
  const selected = network?.selectedRpc;
  if (!selected || urls.includes(selected)) return selected || urls[0];
  return urls.find((url) => compareRPC(url, selected)) ?? urls[0];
}

const MAX_NODES = 4;

/** The URL in use, then the network's other nodes: for questions that one node alone may answer wrongly. */
export function getNodeUrls(network: WithRpcUrls): string[] {
  const urls = [getSelectedRpcUrl(network) ?? '', ...getRpcUrls(network.rpcUrlObjs)].filter(Boolean);
  const isFirst = (url: string, index: number) => urls.findIndex((one) => compareRPC(one, url)) === index;
  return urls.filter(isFirst).slice(0, MAX_NODES);
}

/** What a new custom network selects first. */
export const getDefaultSelectedRpcUrlObj = (rpcUrlObjs: NetworkRpcUrlObject[]) => rpcUrlObjs[0];

export const replaceRpcUrl = (rpcUrlObjs: NetworkRpcUrlObject[], oldUrl: string, newUrl: string) =>
  rpcUrlObjs.map((rpcUrlObj) => (rpcUrlObj.url === oldUrl ? { ...rpcUrlObj, url: newUrl } : rpcUrlObj));
