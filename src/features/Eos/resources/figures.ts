import { toBN } from '@/base/math';
import { RESOURCE_MANAGEMENT } from '@/chains/eos/resources';
import type { EosAccountInfo } from '@/store/models/types';
import { readWeight } from './amounts';
import { formatCpu, formatNet, formatRam } from './units';

type Info = Partial<EosAccountInfo>;

const addWeights = (weights: { cpuWeight?: unknown; netWeight?: unknown } | undefined) =>
  readWeight(weights?.cpuWeight).plus(readWeight(weights?.netWeight));

/** Where the account's EOS is. What others stake for the account counts as well. */
export function getAsset({ totalResources, refundRequest }: Info, balance: string | undefined) {
  const unstaked = toBN(balance || 0);
  const staked = addWeights(totalResources);
  const refunding = addWeights(refundRequest);
  return { unstaked, staked, refunding, total: unstaked.plus(staked).plus(refunding) };
}

export const getFreeRam = ({ ramQuota = 0, ramUsage = 0 }: Info): number => ramQuota - ramUsage;

const toStatus = (available: number, unit: number) => Math.round(available / unit);

/** What the bars show. */
export function getResources(info: Info) {
  const { ramQuota = 0, cpuLimit, netLimit } = info;
  const ram = getFreeRam(info);
  const [cpu, net] = [cpuLimit?.available ?? 0, netLimit?.available ?? 0];
  return {
    ram: {
      remain: formatRam(ram),
      quota: formatRam(ramQuota),
      status: toStatus(ram, RESOURCE_MANAGEMENT.ram),
    },
    cpu: {
      remain: formatCpu(cpu),
      quota: formatCpu(cpuLimit?.max ?? 0),
      status: toStatus(cpu, RESOURCE_MANAGEMENT.cpu),
    },
    net: {
      remain: formatNet(net),
      quota: formatNet(netLimit?.max ?? 0),
      status: toStatus(net, RESOURCE_MANAGEMENT.net),
    },
  };
}
