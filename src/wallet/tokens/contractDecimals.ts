import { isToken } from '@/base/addresses/addresses';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { isEthereum, isTron } from '@/base/chainTypes';
import { createEthereumClient } from '@/chains/ethereum/client';
import { getTRC20Decimals } from '@/chains/tron/client';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { getNodeUrls } from '@/store/networks/rpcUrls';
import { dispatch } from '@/store/storeAccessor';
import { ADDED_BY_HAND } from '@/store/tokens/decimals';
import { updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SourceToken } from '@/store/tokens/types';

type DecimalUpdate = Pick<AssetTokenRecord, 'id' | 'decimal' | 'isDecimalConfirmed'>;
type ListedToken = Pick<AssetTokenRecord, 'chainType' | 'address' | 'walletAddress' | 'decimal'>;

const hasContract = ({ chainType, address }: ListedToken) =>
  isEthereum(chainType) ? isToken(address) : isTron(chainType) && getAssetType(address) === AssetType.TRC20;

/** What a node says that the token's contract says; nothing when it doesn't answer. */
const askNode = async (url: string, { chainType, address, walletAddress }: ListedToken) => {
  try {
    return isTron(chainType)
      ? await getTRC20Decimals(url, address, walletAddress)
      : (await createEthereumClient(url).getTokenDecimals(address)).toNumber();
  } catch {
    return undefined;
  }
};

/**
 * The decimals that two sources agree on: the token's list and the node in use, else the network's other nodes too.
 * Nothing without an answer; rejects when no two agree.
 */
async function findDecimals(token: ListedToken, network: NetworkRecord): Promise<number | undefined> {
  const [url, ...others] = getNodeUrls(network);
  const first = url && hasContract(token) ? await askNode(url, token) : undefined;
  if (first === undefined || first === token.decimal) return first;
  const answers = [
    first,
    ...(await Promise.all(others.map((other) => askNode(other, token)))),
    token.decimal,
  ];
  const count = (decimal: number | undefined) => answers.filter((answer) => answer === decimal).length;
  const [agreed] = answers
    .filter((answer) => answer !== undefined && count(answer) > 1)
    .sort((one, other) => count(other) - count(one));
  if (agreed === undefined) throw new Error('invalid_decimal');
  return agreed;
}

/** Whether the token's decimals are those of a list, which alone could change what amounts mean. */
export const isDecimalListed = (token: AssetTokenRecord): boolean =>
  hasContract(token) && !token.isDecimalConfirmed && token.mode !== ADDED_BY_HAND;

/** Asks for the decimals of listed tokens, each until they are confirmed. */
export async function askContractDecimals(
  tokens: SourceToken[],
  network: NetworkRecord,
): Promise<DecimalUpdate[]> {
  const answers = tokens.map(async (token): Promise<DecimalUpdate[]> => {
    const id = genAssetTokenId({ ...token, tokenAddress: token.address });
    const stored = selectAssetTokenById(id);
    if (stored && !isDecimalListed(stored)) return [];
    // What can't be settled now is asked again by the next refresh, and before a payment.
    const decimal = await findDecimals({ ...token, ...stored }, network).catch(() => undefined);
    return decimal === undefined ? [] : [{ id, decimal, isDecimalConfirmed: true }];
  });
  return (await Promise.all(answers)).flat();
}

/**
 * The decimals to pay a listed token with, which are stored once they are confirmed. Rejects when no two sources
 * agree.
 */
export async function confirmDecimal(token: AssetTokenRecord, network: NetworkRecord): Promise<number> {
  const decimal = await findDecimals(token, network);
  if (decimal === undefined) return token.decimal;
  dispatch(updateAssetToken({ id: token.id, decimal, isDecimalConfirmed: true }));
  return decimal;
}
