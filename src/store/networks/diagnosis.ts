import { captureException } from '@/base/errorReporter';
import { is } from '@/base/is';
import type { NetworkRecord } from '@/store/models/types';
import { getRpcUrls } from './rpcUrls';

type Candidate = Partial<NetworkRecord> | null | undefined;

export const diagnoseNetworkID = (id: unknown) => id !== '';
export const diagnoseNetworkRPCs = (rpcUrlObjs: unknown) => !is.nil(rpcUrlObjs);
export const diagnoseNetworkSelectedRPC = (url: unknown) => !is.nil(url) && url !== '';

const fieldTests = {
  id: diagnoseNetworkID,
  rpcUrlObjs: diagnoseNetworkRPCs,
  selectedRpc: diagnoseNetworkSelectedRPC,
};

export const HEALTHY_NETWORK_REQUIRED_FIELDS = Object.keys(fieldTests) as (keyof typeof fieldTests)[];

/** Whether a wallet can use the network: its selected RPC URL must be one of its own. */
export function diagnoseNetwork(network: Candidate): boolean {
  if (!network) return false;
  return (
    HEALTHY_NETWORK_REQUIRED_FIELDS.every((field) => fieldTests[field](network[field])) &&
    [...getRpcUrls(network.rpcUrlObjs), ...getRpcUrls(network.customRpcUrlObjs)].includes(
      network.selectedRpc ?? '',
    )
  );
}

/** Users' own RPC URLs often carry access keys behind the host. */
function withoutKeys(network: Candidate): Candidate {
  if (!network) return network;
  const cut = (url: string) => /^[a-z\d+.-]+:\/\/[^/?#]*/i.exec(url)?.[0].replace(/\/\/.*@/, '//') ?? '';
  const { selectedRpc, rpcUrlObjs, customRpcUrlObjs, rpcUrls, isSystem } = network;
  const isOwnUrl = !getRpcUrls(rpcUrlObjs).includes(selectedRpc ?? '');
  return {
    ...network,
    ...(customRpcUrlObjs && {
      customRpcUrlObjs: customRpcUrlObjs.map((rpcUrlObj) => ({ ...rpcUrlObj, url: cut(rpcUrlObj.url) })),
    }),
    ...(rpcUrls && !isSystem && { rpcUrls: rpcUrls.map(cut) }),
    ...(selectedRpc && isOwnUrl && { selectedRpc: cut(selectedRpc) }),
  };
}

const makeReport = (network: Candidate) => {
  const json = JSON.stringify(withoutKeys(network));
  return { error: new Error(`Network ${json} is unhealthy`), extras: { network: json } };
};

/** Makes a test report the networks that fail it; an empty record stands for no network and passes. */
export const withErrorReporter =
  (test: (network: Candidate) => boolean, { throwable = false } = {}) =>
  (network: Candidate): boolean => {
    if (is.empty(network) || test(network)) return true;
    const { error, extras } = makeReport(network);
    captureException(error, { extras });
    if (throwable) throw error;
    return false;
  };

export const isHealthyNetwork = (network: Candidate) => withErrorReporter(diagnoseNetwork)(network);

/** Reports an unhealthy network and hands the record on. */
export function withReporter<Network extends Candidate>(network: Network): Network {
  isHealthyNetwork(network);
  return network;
}
