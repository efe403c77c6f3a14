import { ADDRESS_BTC, OMNI_ID } from '@/base/constants';
import { is } from '@/base/is';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { readCoins } from '@/chains/bitcoin/coins';
import { getBalance, getUnspend } from '@/chains/bitcoin/walletServer';
import { toFields, toNumeric, toOptionalText, toText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { BitcoinExtra } from '@/wallet/signer/requests';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { getWallet } from '@/wallet/transfer/transfer';

const CHAIN = 'BITCOIN';

/** What is paid: the wallet's own word counts, not the page's. */
function describeCoin({ protocol, extra, from, chainId }: Record<string, unknown>) {
  if (protocol !== 'OMNI') return { contractAddress: ADDRESS_BTC, symbol: 'BTC', decimal: 8 };
  const { propertyId } = toFields(extra);
  const tokenAddress = `${OMNI_ID}_${propertyId}`;
  const place = { chainType: CHAIN, chainId: chainId as string, walletAddress: String(from) } as const;
  const token = selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress }));
  return {
    contractAddress: token?.address ?? ADDRESS_BTC,
    symbol: token?.symbol ?? String(propertyId),
    decimal: token?.decimal ?? 8,
  };
}

/** Only the first of these is signed on Bitcoin itself; the others are those of an Omni token. */
function readExtra(value: unknown): BitcoinExtra | undefined {
  if (!value) return undefined;
  const { opReturn, propertyId, feeMode } = toFields(value);
  return {
    ...(is.string(opReturn) && { opReturn }),
    ...(!is.nil(propertyId) && { propertyId: toNumeric(propertyId) }),
    ...(is.string(feeMode) && { feeMode }),
  };
}

export function buildBitcoinTxRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): SignRequest<TransactionParams<'BITCOIN'>> {
  const request = toFields(payload);
  const { from, to, amount, outputs, memo, chainId, orderInfo, internalUsed, protocol, extra } = request;
  const [feePrice, feeSize] = [request.feePrice, request.feeSize] as Numeric[];
  // There is no part of a satoshi.
  const fee = toBN(feeSize || 0)
    .times(toBN(feePrice || 0))
    .integerValue(RoundingMode.ROUND_UP)
    .toFixed();
  return {
    signParams: {
      chainType: CHAIN,
      to: toText(to),
      amount: toNumeric(amount),
      outputs: readCoins(outputs),
      fee,
      internalUsed: toNumeric(internalUsed),
      chainId: toNumeric(chainId),
      protocol: toOptionalText(protocol),
      extra: readExtra(extra),
    },
    previewParams: {
      from: toOptionalText(from),
      memo: toOptionalText(memo),
      feePrice,
      feeSize,
      orderInfo,
      ...describeCoin(request),
      ...dappInfo,
    },
    options: { previewType: 'PreviewTransfer', throwError: true },
  };
}

/** Any payment would do: the place doesn't depend on it. */
const SMALLEST_PAYMENT = ['546', '1'] as const;

/** The last place that the account has used for change. Far behind it, where a page may point, nobody looks for coins. */
export async function findInternalUsed(payload: unknown): Promise<number> {
  const wallet = getWallet(CHAIN, String(toFields(payload).from));
  const { internalUsed } = await getUnspend(wallet, ...SMALLEST_PAYMENT);
  return internalUsed;
}

export const getBtcBalance = (address: unknown) => getBalance(String(address));

export async function getBtcUnspent(payload: unknown) {
  const { address, amount, feePrice, outputSize } = toFields(payload);
  const wallet = getWallet(CHAIN, String(address));
  return getUnspend(wallet, amount as string, feePrice as string, outputSize as number | undefined);
}

export const getBtcFeePrice = ({ chainId }: Pick<NetworkRecord, 'chainId'>) =>
  selectFeeGearsByChain(CHAIN, chainId)?.gears?.[0]?.feePrice;
