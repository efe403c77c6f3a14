import { type BigNumber, toBN } from '@/base/math';
import { formatPrecision } from '@/chains/eos/accounts';
import type { Stake } from '@/chains/eos/node';
import { t } from '@/i18n/translate';
import type { EosTxPayload } from '@/wallet/eos/transactions';
import { readWeight } from './amounts';
import type { StakeTransfer } from './EosAccountField';
import type { EosHolder } from './useEosAccount';

/** Per EOS staked, in microseconds and bytes; 0 until they are known. */
export interface StakePrices {
  cpu: number;
  net: number;
}

export interface StakingRow extends Stake {
  /** With what others stake for the account, which only the own row tells. */
  total_cpu_weight?: string;
  total_net_weight?: string;
}

type Account = Pick<EosHolder, 'wallet' | 'token' | 'info'>;

const toEos = (amount: BigNumber) => `${formatPrecision(amount)} EOS`;

/** The account's own stake first, as the account's record tells it. */
export function arrangeRows({ wallet, info }: Account, rows: Stake[]): StakingRow[] {
  const own = info.selfDelegatedBandwidth;
  if (!own) return rows;
  const { address } = wallet;
  const ownRow = {
    from: address,
    to: address,
    cpu_weight: toEos(readWeight(own.cpuWeight)),
    net_weight: toEos(readWeight(own.netWeight)),
    total_cpu_weight: info.totalResources?.cpuWeight,
    total_net_weight: info.totalResources?.netWeight,
  };
  return [ownRow, ...rows.filter(({ to }) => to !== address)];
}

/** What the account has to keep, in microseconds and bytes: without resources it could do nothing any more. */
const RESERVE = { cpu: 4000, net: 10_240 };

function getRefundable(row: StakingRow, resource: 'cpu' | 'net', price: number): BigNumber {
  const own = readWeight(row[`${resource}_weight`]);
  const ofOthers = readWeight(row[`total_${resource}_weight`]).minus(own);
  const reserve = toBN(RESERVE[resource]).div(price).minus(ofOthers);
  // Most CPU is rented: a stake that gives less than the reserve keeps nobody going.
  if (resource === 'cpu' && price > 0 && reserve.gt(own)) return own;
  const refundable = own.minus(reserve.gt(0) ? reserve : 0);
  return refundable.gt(0) ? refundable : toBN(0);
}

/** The account's own stake without its reserve. */
export function getDefaultStakingRow(rows: StakingRow[], account: string, prices: StakePrices): StakingRow {
  const own = rows.find(({ to }) => to === account);
  if (!own) return { from: account, to: account, cpu_weight: '0.00 EOS', net_weight: '0.00 EOS' };
  return {
    ...own,
    cpu_weight: toEos(getRefundable(own, 'cpu', prices.cpu)),
    net_weight: toEos(getRefundable(own, 'net', prices.net)),
  };
}

/** What can be taken back of the stake for an account. */
export const findStakingRow = (
  rows: StakingRow[],
  to: string,
  own: string,
  prices: StakePrices,
): StakingRow => (to !== own && rows.find((row) => row.to === to)) || getDefaultStakingRow(rows, own, prices);

export interface NewStake {
  amount: BigNumber;
  /** The share of CPU. */
  rate: number;
  receiver: string;
  transfer: StakeTransfer;
}

export function getStakePayload({ wallet, token }: Account, stake: NewStake): EosTxPayload {
  const { amount, rate, receiver, transfer } = stake;
  const from = wallet.address;
  const cpu = toBN(formatPrecision(amount.times(rate)));
  return {
    payinfo: {
      from,
      to: receiver,
      amount: amount.toFixed(),
      contractAddress: token.address,
      orderInfo: t('stake_net_cpu'),
      memo: '',
    },
    actions: [
      {
        name: 'delegatebw',
        account: 'eosio',
        data: {
          from,
          receiver,
          stake_cpu_quantity: toEos(cpu),
          stake_net_quantity: toEos(amount.minus(cpu)),
          transfer,
          memo: 'stake cpu & net by Velmora',
        },
      },
    ],
  };
}

export interface Unstake {
  row: StakingRow;
  cpu: BigNumber;
  net: BigNumber;
}

export const getUnstakePayload = (
  { token }: Pick<Account, 'token'>,
  { row: { from, to }, cpu, net }: Unstake,
): EosTxPayload => ({
  payinfo: {
    from,
    to,
    amount: formatPrecision(cpu.plus(net)),
    orderInfo: t('refund'),
    memo: '',
    contractAddress: token.address,
    skipValidFields: ['eosBalance', 'amount'],
  },
  actions: [
    {
      name: 'undelegatebw',
      account: 'eosio',
      data: {
        from,
        receiver: to,
        unstake_cpu_quantity: toEos(cpu),
        unstake_net_quantity: toEos(net),
        memo: 'unstake cpu & net by Velmora',
      },
    },
  ],
});
