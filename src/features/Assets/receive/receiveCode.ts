import { isOmniToken, toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix, toLegacyAddress } from '@/base/addresses/cashAddress';
import { type ChainType, isBitcoin, isBitcoinCash, isEthereum } from '@/base/chainTypes';
import { encodeUrlScheme } from '@/base/codes/scheme';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { isAmbiguous, withDecimalPoint } from '@/features/Transfer/inputs/decimalKeyboard';
import type { AssetTokenRecord } from '@/store/models/types';

export type BchAddressType = 'cash' | 'legacy';

interface Receiver {
  chainType: ChainType;
  address: string;
  bchAddressType?: BchAddressType;
}

type ReceivedToken = Pick<AssetTokenRecord, 'address' | 'chainId' | 'decimal' | 'isMain'>;

interface Request extends Receiver {
  isZkSync?: boolean;
  /** The token that the screen was opened for. */
  assetToken?: Pick<AssetTokenRecord, 'address'>;
  /** The token of the amount. */
  receivedToken?: ReceivedToken;
  /** In whole units, in plain digits. */
  amount?: string;
}

/** The address as its owner reads and copies it. */
export function getAddressText({ chainType, address, bchAddressType = 'cash' }: Receiver): string {
  if (isBitcoinCash(chainType)) {
    return bchAddressType === 'legacy' ? toLegacyAddress(address) : cashPrefix(address);
  }
  return toChecksumAddress(address, chainType);
}

/** Whether a code can ask for an amount in the wallet's coin or tokens. */
export const canAskForAmount = ({
  chainType,
  isZkSync,
  assetToken,
}: Pick<Request, 'chainType' | 'isZkSync' | 'assetToken'>): boolean =>
  (isEthereum(chainType) && !isZkSync) || (isBitcoin(chainType) && !isOmniToken(assetToken?.address));

function getPaymentParams(chainType: ChainType, token: ReceivedToken, amount: string) {
  if (isBitcoin(chainType)) return { params: { amount } };
  const { address, chainId, decimal, isMain } = token;
  const value = fromUnitToDecimal(amount, decimal).toFixed();
  return { chainId, params: { contractAddress: isMain ? undefined : address, decimal, value } };
}

/** What the code on the screen says: the address, or a payment request once an amount is set. */
export function getReceiveCode(request: Request): string {
  const { chainType, address, receivedToken, amount } = request;
  if (isBitcoinCash(chainType)) return getAddressText(request);
  if (!canAskForAmount(request) || !amount || !receivedToken) return address;
  return encodeUrlScheme({
    protocol: chainType.toLowerCase(),
    targetAddress: address,
    ...getPaymentParams(chainType, receivedToken, amount),
  });
}

/** No token counts further. */
const MAX_VALUE = toBN(2).pow(256);

export type AmountFault = 'ambiguous_$amount' | 'invalid_receive_amount' | 'invalid_receive_amount_decimal';

/** The typed amount in plain digits, or the key of the text that tells what is wrong with it. */
export function readReceiveAmount(
  typed: string,
  decimal: number,
): { amount: string } | { fault: AmountFault } {
  const text = withDecimalPoint(typed.trim());
  if (isAmbiguous(text)) return { fault: 'ambiguous_$amount' };
  const number = toBN(text);
  const isAmount =
    is.numberLike(text) && !number.isLessThan(0) && fromUnitToDecimal(number, decimal).isLessThan(MAX_VALUE);
  if (!isAmount) return { fault: 'invalid_receive_amount' };
  if ((number.decimalPlaces() ?? 0) > decimal) return { fault: 'invalid_receive_amount_decimal' };
  return { amount: number.abs().toFixed() };
}
