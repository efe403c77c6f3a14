/*
 * Gives a test account two invented positions on the main Ethereum chain and any other account or
 * chain an empty result. Amounts stay in tokens, while values are multiplied by the rate from
 * getRate.
 */
import { isTestAccount, token } from '../ethereum/chains';
import { getRate } from './market';
import type { Context } from './service';
import { findChain } from './tokens';

/** The DeFi positions of the test accounts. */
export function getProtocols(context: Context, chainId: string, address: string) {
  const { url, chains } = context;
  const rate = getRate(context);
  const makeToken = (symbol: string, amount: number, value: number) => ({
    address: token.address,
    symbol,
    logo_url: `${url}/images/${symbol}.svg`,
    amount,
    value: value * rate,
  });
  // A protocol's total has to be kept equal to its items by hand: 170 + 170.25 = 340.25, before
  // the rate.
  const protocols = [
    {
      protocol: 'Harbour Lending',
      total_value: 2150.5,
      items: [{ name: 'Lending', tokens: [makeToken('TSD', 2150.5, 2150.5)] }],
    },
    {
      protocol: 'Tidal Pools',
      total_value: 340.25,
      items: [{ name: 'Liquidity', tokens: [makeToken('TSD', 170, 170), makeToken('ETH', 0.07, 170.25)] }],
    },
  ].map((protocol) => ({
    ...protocol,
    total_value: protocol.total_value * rate,
    logo_url: `${url}/images/${encodeURIComponent(protocol.protocol)}.svg`,
    site_url: `${url}/hosts/dapps/provider`,
  }));
  // Compares the chain object itself, so this needs findChain to return the entry of chains and
  // not a copy.
  const isMainnet = findChain(chains, chainId) === chains.ethereum;
  const held = isMainnet && isTestAccount(address) ? protocols : [];
  return {
    total_value: held.reduce((sum, { total_value }) => sum + total_value, 0),
    protocol_list: held,
  };
}
