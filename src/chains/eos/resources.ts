export interface Resources {
  /** In bytes. */
  ram: number;
  /** In microseconds. */
  cpu: number;
  /** In bytes. */
  net: number;
}

/** How stakes are split at first, and the units in which what is left of each resource is counted. */
export const RESOURCE_MANAGEMENT = { rate: 0.7, ram: 1024, cpu: 4096, net: 10240 };

/** What one action of each kind is taken to cost. */
export const ACTION_FEE: Record<string, Resources> = {
  transfer: { ram: 0, cpu: 1000, net: 20 },
  buyram: { ram: 0, cpu: 4000, net: 20 },
  sellram: { ram: 0, cpu: 4000, net: 20 },
  delegatebw: { ram: 0, cpu: 5000, net: 23 },
  undelegatebw: { ram: 615, cpu: 5000, net: 23 },
  newaccount: { ram: 615, cpu: 5000, net: 23 },
  updateauth: { ram: 0, cpu: 2000, net: 80 },
};

/** In bytes: what the payer fills with somebody's first balance of a token. */
export const FIRST_BALANCE_RAM = 240;

/** What a new account receives: bytes of RAM, and stakes in EOS. */
export const RESOURCE_AT_NEW = { ram: 4608, cpu: 0.25, net: 0.04 };

interface AccountLimits {
  ramQuota: number;
  ramUsage: number;
  netLimit: { available: number };
  cpuLimit: { available: number };
}

/** What an account has left. */
export const getResBalance = ({ ramQuota, ramUsage, netLimit, cpuLimit }: AccountLimits): Resources => ({
  ram: ramQuota - ramUsage,
  net: netLimit.available,
  cpu: cpuLimit.available,
});

/** What a transaction of these actions is taken to cost. */
export function calcFee(names: string[]): Resources {
  const costs = names.flatMap((name) => (Object.hasOwn(ACTION_FEE, name) ? (ACTION_FEE[name] ?? []) : []));
  const sum = (resource: keyof Resources) => costs.reduce((total, cost) => total + cost[resource], 0);
  return { ram: sum('ram'), net: sum('net'), cpu: sum('cpu') };
}

const ORDER = ['ram', 'cpu', 'net'] as const;

/** The first resource of which there isn't more than the cost, `factor` times over. */
export const findShortResource = (available: Resources, cost: Resources, factor: number) =>
  ORDER.find((resource) => !(available[resource] > cost[resource] * factor));

export function validateResources(
  available: Resources,
  cost: Resources,
  factor: number,
): { valid: boolean; message: string } {
  const short = findShortResource(available, cost, factor);
  return { valid: !short, message: short ? `insufficient_${short}` : '' };
}
