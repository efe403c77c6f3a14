import { isOmniToken, isToken } from '@/base/addresses/addresses';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { isBitcoin, isCosmos, isEthereum, isTron } from '@/base/chainTypes';
import { is } from '@/base/is';
import { isolateText } from '@/base/text';
import { getOmniDecimals } from '@/chains/bitcoin/walletServer';
import { describeDenom } from '@/chains/cosmos/client';
import { isAtom } from '@/chains/cosmos/format';
import { createEthereumClient } from '@/chains/ethereum/client';
import { describeTRC10, describeTRC20 } from '@/chains/tron/client';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { getNodeUrls } from '@/store/networks/rpcUrls';
import { dispatch } from '@/store/storeAccessor';
import { ADDED_BY_HAND, cutSymbol } from '@/store/tokens/decimals';
import { updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SourceToken } from '@/store/tokens/types';

type TokenUpdate = Partial<AssetTokenRecord> & { id: string };
type ListedToken = Pick<AssetTokenRecord, 'chainType' | 'address' | 'walletAddress' | 'decimal'>;

/** What a node says that the chain says of a token. */
interface Description {
  decimal: number;
  /** Not every chain keeps one. */
  symbol?: string;
}

type Ask = (url: string, token: ListedToken) => Promise<Description>;

async function askEthereum(url: string, { address }: ListedToken): Promise<Description> {
  const node = createEthereumClient(url);
  const [decimals, symbol] = await Promise.all([
    node.getTokenDecimals(address),
    node.getTokenSymbol(address).catch(() => undefined),
  ]);
  return { decimal: decimals.toNumber(), symbol };
}

const askOmni: Ask = async (url, { address }) => ({ decimal: await getOmniDecimals(url, address) });

/** Nothing for coins, whose decimals the app knows, and where no node tells any. */
function findAsk({ chainType, address }: ListedToken): Ask | undefined {
  if (isEthereum(chainType)) return isToken(address) ? askEthereum : undefined;
  if (isBitcoin(chainType)) return isOmniToken(address) ? askOmni : undefined;
  if (isCosmos(chainType)) return isAtom(address) ? undefined : (url) => describeDenom(url, address);
  if (!isTron(chainType)) return undefined;
  const type = getAssetType(address);
  if (type === AssetType.TRC10) return (url) => describeTRC10(url, address);
  return type === AssetType.TRC20
    ? (url, { walletAddress }) => describeTRC20(url, address, walletAddress)
    : undefined;
}

const MAX_DECIMALS = 255;

/** Nothing when the node doesn't answer, or knows nothing of the token. */
async function askNode(ask: Ask, url: string, token: ListedToken): Promise<Description | undefined> {
  const told = await ask(url, token).catch(() => undefined);
  const isUsable =
    told && Number.isInteger(told.decimal) && told.decimal >= 0 && told.decimal <= MAX_DECIMALS;
  return isUsable ? told : undefined;
}

/**
 * With the decimals that two sources agree on: the token's list and the node in use, else the network's other nodes
 * too. The node's word alone counts where nobody else has one. Nothing without an answer; rejects when no two agree.
 */
async function describe(token: ListedToken, network: NetworkRecord): Promise<Description | undefined> {
  const ask = findAsk(token);
  const omniUrls = isOmniToken(token.address) ? network.omni?.rpcUrls : undefined;
  const [url, ...others] = omniUrls ?? getNodeUrls(network);
  const first = ask && url ? await askNode(ask, url, token) : undefined;
  if (!ask || !first || first.decimal === token.decimal) return first;
  const answers = [
    first.decimal,
    ...(await Promise.all(others.map((other) => askNode(ask, other, token)))).map((told) => told?.decimal),
    // Some lists tell none.
    token.decimal,
  ].filter(Number.isInteger);
  if (answers.length === 1) return first;
  const count = (decimal: number | undefined) => answers.filter((answer) => answer === decimal).length;
  const [agreed] = answers
    .filter((answer) => count(answer) > 1)
    .sort((one, other) => count(other) - count(one));
  if (agreed === undefined) throw new Error('invalid_decimal');
  return { ...first, decimal: agreed };
}

/** Whether the token's decimals are those of a list, which alone could change what amounts mean. */
export const isDecimalListed = (token: AssetTokenRecord): boolean =>
  findAsk(token) !== undefined && !token.isDecimalConfirmed && token.mode !== ADDED_BY_HAND;

const toPlainName = (symbol: string) => isolateText(cutSymbol(symbol)).toLowerCase();

const isNamedSo = ({ symbol }: Description, other: string): boolean =>
  symbol !== undefined && toPlainName(symbol) === toPlainName(other);

/** Not where the chain keeps no symbol of the token. */
const isMisnamed = (told: Description, symbol: string): boolean =>
  Boolean(told.symbol && toPlainName(told.symbol)) && !isNamedSo(told, symbol);

/** New symbols that the contracts don't know, by token: they aren't asked about again while the app runs. */
const refusedSymbols = new Map<string, string>();

/** What a token's contract changes in its record, now that a list has named the token once more. */
async function settle(listed: SourceToken, network: NetworkRecord): Promise<TokenUpdate[]> {
  const id = genAssetTokenId({ ...listed, tokenAddress: listed.address });
  const stored = selectAssetTokenById(id);
  if (!stored) return [];
  const symbol = cutSymbol(listed.symbol);
  const isRenamed = Boolean(symbol) && symbol !== stored.symbol && refusedSymbols.get(id) !== symbol;
  // Elsewhere the forms ask: lists of accounts can be long, and few of their tokens are ever paid with.
  const isNew = isEthereum(stored.chainType) && isDecimalListed(stored);
  if (!isRenamed && !isNew) return [];

  // What can't be settled now is asked again by the next refresh, and before a payment.
  const told = await describe(stored, network).catch(() => undefined);
  if (!told) return [];
  const takesName = isRenamed && isNamedSo(told, symbol);
  if (isRenamed && !takesName) refusedSymbols.set(id, symbol);
  return [
    {
      id,
      ...(isNew && { decimal: told.decimal, isDecimalConfirmed: true }),
      ...(takesName && { symbol, name: listed.name }),
      isMisnamed: isMisnamed(told, takesName ? symbol : stored.symbol),
    },
  ];
}

/** Nodes refuse whoever asks more at the same time, and the balances are asked for just then. */
const AT_ONCE = 5;

/** Networks whose node is being asked: with a slow one the next list comes first, and the one after it asks again. */
const busy = new Set<string>();

/** Asks the contracts of listed tokens for what the lists alone can't change, and stores it as the answers come. */
export async function confirmTokens(tokens: SourceToken[], network: NetworkRecord): Promise<void> {
  if (busy.has(network.id)) return;
  busy.add(network.id);
  try {
    for (let start = 0; start < tokens.length; start += AT_ONCE) {
      const group = tokens.slice(start, start + AT_ONCE);
      const updates = (await Promise.all(group.map((token) => settle(token, network)))).flat();
      if (updates.length > 0) dispatch(updateAssetToken(updates));
    }
  } finally {
    busy.delete(network.id);
  }
}

/**
 * The decimals to pay a listed token with, which are stored once they are confirmed. Rejects when no two sources
 * agree, or nobody tells any.
 */
export async function confirmDecimal(token: AssetTokenRecord, network: NetworkRecord): Promise<number> {
  const told = await describe(token, network);
  const { decimal } = told ?? token;
  if (is.nil(decimal)) throw new Error('invalid_decimal');
  if (!told) return decimal;
  const update = { decimal, isDecimalConfirmed: true, isMisnamed: isMisnamed(told, token.symbol) };
  dispatch(updateAssetToken({ id: token.id, ...update }));
  return decimal;
}
