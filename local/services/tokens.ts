import { ADDRESS_ETH } from '@/base/constants';
import { type EthereumChain, type EthereumChains, type Token, token } from '../ethereum/chains';
import { exchangeTokens } from '../ethereum/exchange';
import { getNativeSymbol } from './networks';
import type { Context } from './service';

const makeEntry = (url: string, address: string, name: string, symbol: string, decimal: number) => ({
  address,
  name,
  symbol,
  decimal,
  logo: `${url}/images/${symbol}.svg`,
  logoUrl: `${url}/images/${symbol}.svg`,
  verified: true,
  mode: 'SYSTEM',
  riskInfo: { riskLevel: 0, message: '', messageType: '' },
});

export type TokenEntry = ReturnType<typeof makeEntry>;

/** A token of an account: the balance is in the token's smallest unit. */
export type AccountToken = TokenEntry & { balance: string; associated: boolean };

/** Where the exchange trades. */
const EXCHANGE_CHAIN = 1;

const toChainId = (id: string | number) => Number(String(id).replace('eip155:', ''));

/** The chain that a CAIP-2 id or a chain id names, if it runs here. */
export const findChain = ({ ethereum, goerli, bnb, optimism, shop }: EthereumChains, id: string | number) =>
  [ethereum, goerli, bnb, optimism, shop].find((chain) => chain.chainId === toChainId(id));

function makeCoin(url: string, { chainId }: EthereumChain) {
  const symbol = getNativeSymbol(`eip155:${chainId}`) ?? '';
  return makeEntry(url, ADDRESS_ETH, symbol === 'ETH' ? 'Ether' : symbol, symbol, 18);
}

const makeToken = (url: string, { address, name, symbol, decimals }: Token) =>
  makeEntry(url, address, name, symbol, decimals);

/** Services of other networks than Ethereum write addresses without a checksum. */
const plainToken = { ...token, address: token.address.toLowerCase() };

const listTokens = ({ chainId }: EthereumChain): Token[] =>
  chainId === EXCHANGE_CHAIN ? [token, ...exchangeTokens] : [plainToken];

/** The tokens whose name, symbol or address fits; none on chains that don't run here. */
export function searchTokens({ url, chains }: Context, id: string | number, query: string): TokenEntry[] {
  const text = query.toLowerCase();
  const chain = findChain(chains, id);
  if (!chain) return [];
  const tokens = listTokens(chain).map((one) => makeToken(url, one));
  return [makeCoin(url, chain), ...tokens].filter(
    ({ address, name, symbol }) =>
      address.toLowerCase() === text || `${symbol} ${name}`.toLowerCase().includes(text),
  );
}

async function readTokens(url: string, chain: EthereumChain, account: string): Promise<AccountToken[]> {
  const tokens = listTokens(chain).map(async (one) => {
    const balance = await chain.getTokenBalance(account, one.address);
    return { ...makeToken(url, one), balance: String(balance), associated: balance > 0n };
  });
  const coins = await chain.getBalance(account);
  const coin = { ...makeCoin(url, chain), balance: String(coins), associated: true };
  const [dollar, ...others] = await Promise.all(tokens);
  return [coin, dollar, ...others.filter(({ associated }) => associated)].filter((one) => one !== undefined);
}

/** The tokens of an account as the chain holds them; none on chains that don't run here. */
export async function getTokens(
  { url, chains }: Context,
  id: string | number,
  account: string,
): Promise<AccountToken[]> {
  const chain = findChain(chains, id);
  return chain ? readTokens(url, chain, account) : [];
}
