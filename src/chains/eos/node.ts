import { ADDRESS_EOS } from '@/base/constants';
import { toBN } from '@/base/math';
import type { EosAccount, EosNode } from '@/chains/providers/eosNode';
import { eosApi } from '@/chains/providers/providers';

/** A token's address is its symbol, "@" and the account of its contract. */
export const genEosAddress = (contract: string, symbol: string): string => `${symbol}@${contract}`;

export function addressToAccount(address: string): string {
  return address.split('@')[1] || address;
}

/** The part of an asset text before the symbol. */
export const readQuantity = (quantity: unknown): string | undefined =>
  /^-?[\d.]+/.exec(String(quantity ?? ''))?.[0];

/** The node that is selected at the time. */
export function getNode(): EosNode {
  if (!eosApi.jsonRpc) throw new Error('network_request_failed');
  return eosApi.jsonRpc;
}

export async function getAccount(accountName: string): Promise<EosAccount> {
  return getNode().get_account(accountName);
}

export async function getAccountNames(publicKey: string): Promise<string[]> {
  const { account_names } = await getNode().history_get_key_accounts(publicKey);
  if (!account_names?.length) throw new Error('account_name_is_not_exist');
  return account_names;
}

export async function getBlockNumber(): Promise<number> {
  return Number((await getNode().get_info()).head_block_num);
}

/** In whole units: amounts of EOS tokens carry their decimals. */
export async function getBalance({
  address,
  walletAddress,
  symbol = address.split('@')[0] ?? '',
}: {
  address: string;
  walletAddress: string;
  symbol?: string;
}): Promise<string | number> {
  const [balance] = await getNode().get_currency_balance(addressToAccount(address), walletAddress, symbol);
  return balance?.split(' ')[0] ?? 0;
}

export async function getEOSBalanceByAccount(account: string): Promise<string> {
  const contract = addressToAccount(ADDRESS_EOS);
  const [balance] = await getNode().get_currency_balance(contract, account, 'EOS');
  return balance ?? '0 EOS';
}

export interface RamMarket {
  base: { balance: string };
  quote: { balance: string };
}

export async function getRamInfo(): Promise<RamMarket | undefined> {
  const query = { json: true, code: 'eosio', scope: 'eosio', table: 'rammarket' };
  return (await getNode().get_table_rows<RamMarket>(query)).rows[0];
}

export interface Stake {
  from: string;
  to: string;
  net_weight: string;
  cpu_weight: string;
}

/** What the account has staked, for itself and for others. */
export async function getStakedInfo(account: string, limit = 20): Promise<Stake[]> {
  const query = { json: true, code: 'eosio', scope: account, table: 'delband', limit };
  return (await getNode().get_table_rows<Stake>(query)).rows;
}

const KIB = 1024;

/** EOS per KiB. */
export async function getRamPrice(): Promise<number> {
  const market = await getRamInfo();
  const eos = toBN(readQuantity(market?.quote.balance));
  return eos
    .div(toBN(readQuantity(market?.base.balance)))
    .times(KIB)
    .toNumber();
}

/** What the chain gives for a stake: EOS per millisecond and per KiB. Its own reserve for rent always has one. */
export async function getBandwidthPrice(account = 'eosio.reserv'): Promise<{ cpu: number; net: number }> {
  const { cpu_weight, net_weight, cpu_limit, net_limit } = await getAccount(account);
  const getPrice = (weight: number | string, max: number, unit: number) =>
    toBN(weight).div(10_000).div(toBN(max).div(unit)).toNumber();
  return {
    cpu: getPrice(cpu_weight, cpu_limit.max, 1000),
    net: getPrice(net_weight, net_limit.max, KIB),
  };
}
