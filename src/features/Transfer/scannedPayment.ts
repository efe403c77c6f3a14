import { isToken, isUpperCaseEqual } from '@/base/addresses/addresses';
import { isAddress } from '@/base/chains';
import { type ChainType, isEos, isEthereum } from '@/base/chainTypes';
import { readEosAmount, toAmount } from '@/base/codes/amounts';
import { Scheme } from '@/base/codes/scheme';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { isSameChain } from '@/store/wallets/walletNetwork';

interface Sender {
  wallet: Pick<WalletRecord, 'chainType'>;
  token: Pick<AssetTokenRecord, 'address' | 'symbol' | 'decimal'>;
  network: Pick<NetworkRecord, 'chainId'>;
  /** The form counts things, which a code's value in coins says nothing about. */
  countsUnits?: boolean;
}

type Fields = Partial<Record<string, string>>;

function readCode(text: string): { scheme?: Scheme; receiver?: string; fields: Fields } {
  const scheme = new Scheme(text);
  if (scheme.invalid) return { receiver: isAddress(text) ? text : undefined, fields: {} };
  const { params, targetAddress } = scheme;
  if (scheme.contractFunction !== 'transfer') {
    return { scheme, receiver: targetAddress || params.address || params.to, fields: params };
  }
  const fields = { ...params, value: params.uint256, contractAddress: targetAddress };
  return { scheme, receiver: params.address, fields };
}

/** Whether the code asks for another token than the form's. */
function isForOtherToken({ contractAddress, token: symbol, value }: Fields, { token, wallet }: Sender) {
  if (contractAddress && !isUpperCaseEqual(contractAddress, token.address)) return true;
  if (symbol && !isUpperCaseEqual(symbol, token.symbol)) return true;
  // A value that names no token counts the chain's coin.
  const isForCoin = !contractAddress && !symbol && !toBN(value || 0).isZero();
  return isForCoin && isEthereum(wallet.chainType) && isToken(token.address);
}

/** In whole units; the empty text for nothing and for no number. */
function readAmount(
  chainType: ChainType | undefined,
  fields: Fields,
  { token, countsUnits }: Sender,
): string {
  if (countsUnits) return chainType ? fields.amount || '0' : '';
  if (isEos(chainType)) return readEosAmount(fields);
  if (fields.amount || !isEthereum(chainType)) return toAmount(fields.amount);
  return toAmount(fromDecimalToUnit(toAmount(fields.value), token.decimal));
}

interface ScannedPayment {
  receiver: string;
  amount?: string;
  memo?: string;
}

/**
 * What a payment code asks for; without an amount or a memo the payer's own holds. Throws the text for the user
 * when the form's wallet can't pay it.
 */
export function readScannedPayment(text: string, sender: Sender): ScannedPayment {
  const { wallet, network } = sender;
  const refuse = (message: string, key: TextKey, options = {}): never => {
    track('scan_result', { scheme: 'Transfer', from: 'Transfer', message });
    throw new Error(t(key, options));
  };

  const { scheme, receiver, fields } = readCode(text.trim());
  const { chainType, chainId } = scheme ?? {};
  if (chainType && chainType !== wallet.chainType) {
    refuse('invalid chainType qrcode', 'invalid_$chaintype_qrcode', { chainType });
  }
  if (chainId && !isSameChain(chainId, network.chainId)) {
    refuse('invalid network qrcode', 'network_not_match');
  }
  if (!receiver || !isAddress(receiver, wallet.chainType))
    return refuse('invalid address', 'invalid_address');
  if (isForOtherToken(fields, sender)) refuse('invalid token qrcode', 'invalid_token_qrcode');

  const amount = readAmount(chainType, fields, sender);
  const asked = fields.amount || (isEthereum(chainType) && fields.value) || '0';
  if (!amount && Number.parseFloat(asked) !== 0) refuse('invalid amount', 'invalid_amount');
  track('scan_result', { scheme: 'Transfer', from: 'Transfer' });
  return { receiver, ...(amount && { amount }), ...(fields.memo && { memo: fields.memo }) };
}
