import { toBN } from '@/base/math';
import { getBandwidthPrice, getRamPrice } from '@/chains/eos/node';
import { RESOURCE_AT_NEW } from '@/chains/eos/resources';
import { t } from '@/i18n/translate';
import type { EosTxPayload } from '@/wallet/eos/transactions';

/** In EOS: per KiB of RAM and net, and per millisecond of CPU. */
export interface ResourcePrices {
  ram: number;
  cpu: number;
  net: number;
}

export async function loadPrices(): Promise<ResourcePrices> {
  const [ram, { cpu, net }] = await Promise.all([getRamPrice(), getBandwidthPrice()]);
  const prices = { ram, cpu, net };
  if (!Object.values(prices).every((price) => price > 0 && Number.isFinite(price))) {
    throw new Error('eos_resource_price_failed');
  }
  return prices;
}

const KIB = 1024;
const PLACES = 4;

/** What a new account begins with, and what that costs in EOS. */
export function calcTotal(prices: ResourcePrices) {
  const { ram, cpu, net } = RESOURCE_AT_NEW;
  const ramCost = toBN(ram).times(prices.ram).div(KIB).toFixed(PLACES);
  return {
    ramCost,
    cpuCost: toBN(cpu).toFixed(PLACES),
    netCost: toBN(net).toFixed(PLACES),
    total: toBN(ramCost).plus(cpu).plus(net).toFixed(PLACES),
    /** In bytes, microseconds and bytes. */
    ram,
    cpu: toBN(cpu).div(prices.cpu).times(1000).toNumber(),
    net: toBN(net).div(prices.net).times(KIB).toNumber(),
  };
}

export interface NewAccount {
  accountName: string;
  ownerKey: string;
  activeKey: string;
}

const toAuthority = (key: string) => ({
  threshold: 1,
  keys: [{ key, weight: 1 }],
  accounts: [],
  waits: [],
});

/** Creates the account and gives it what it begins with. */
export function getNewAccountPayload(
  creator: string,
  contractAddress: string,
  { accountName: name, ownerKey, activeKey }: NewAccount,
  { ramCost, cpuCost, netCost, total }: ReturnType<typeof calcTotal>,
): EosTxPayload {
  return {
    payinfo: {
      from: creator,
      to: name,
      amount: total,
      contractAddress,
      orderInfo: t('new_eos_wallet'),
    },
    actions: [
      {
        name: 'newaccount',
        account: 'eosio',
        data: { creator, name, owner: toAuthority(ownerKey), active: toAuthority(activeKey) },
      },
      {
        name: 'buyram',
        account: 'eosio',
        data: { payer: creator, receiver: name, quant: `${ramCost} EOS` },
      },
      {
        name: 'delegatebw',
        account: 'eosio',
        data: {
          from: creator,
          receiver: name,
          stake_net_quantity: `${netCost} EOS`,
          stake_cpu_quantity: `${cpuCost} EOS`,
          transfer: 1,
        },
      },
    ],
  };
}
