import { chainTypes, findByChain } from '@/base/chainTypes';
import { addHexPrefix } from '@/base/format/numbers';
import {
  isTransactionMode,
  type PreviewParams,
  type SignParams,
  signModes,
} from '@/wallet/signRequest/signRequest';
import { validateSignFields } from '@/wallet/signRequest/validation/validate';
import { chainSigning } from './chainSigning';
import { getSender, type HWDisplayTexts } from './deviceTexts';
import { type Check, checkFields } from './inputChecks';
import { formatMessage } from './inputFormats';

function getCheck(signMode: string, signParams: SignParams, previewParams: PreviewParams): Check {
  if (!isTransactionMode(signMode)) {
    return { record: { ...signParams, toSignMessage: signParams.data }, rules: ['toSignMessage'] };
  }
  const isOnline = signMode === signModes.onlineTransaction;
  const { check = checkFields() } = findByChain(chainSigning, signParams.chainType) ?? {};
  return check(isOnline, signParams, previewParams);
}

/** The last check before a signature, now with the authentication. Throws the text of the first rule that fails. */
export function validateSignInput(
  signMode: string,
  signParams: SignParams,
  previewParams: PreviewParams,
  skipValidFields?: string[] | null,
): void {
  const { record, rules } = getCheck(signMode, signParams, previewParams);
  const { valid, message } = validateSignFields(
    record,
    rules.filter((rule) => !skipValidFields?.includes(rule)),
  );
  if (!valid) throw new Error(message);
}

/** What the signing back end of the chain takes. */
export function formatSignParams(signMode: string, signParams: SignParams): object {
  if (!isTransactionMode(signMode)) return formatMessage(signParams);
  const signing = findByChain(chainSigning, signParams.chainType);
  if (!signing) throw new Error('invalid chainType');
  return signing.toKeyStore(signParams);
}

/** The transaction as the hardware wallet takes it; nothing for a chain that it signs otherwise. */
export const formatHWSignTxInput = (signParams: SignParams, displayTexts: object): object | undefined =>
  findByChain(chainSigning, signParams.chainType)?.toDevice(signParams, displayTexts);

/** What the hardware wallet shows of a transaction or message. */
export const formatHWSignPreviewParams = (
  signParams: SignParams,
  previewParams: PreviewParams,
): HWDisplayTexts => ({
  payment: '',
  receiver: signParams.to ?? '',
  sender: getSender(signParams, previewParams),
  fee: '',
  ...findByChain(chainSigning, signParams.chainType)?.describe(signParams, previewParams),
});

/** Typed data has a signature scheme of its own. */
export const isTypedDataMethod = (signMethod?: string): boolean =>
  Boolean(signMethod?.startsWith('eth_signTypedData'));

/** The message as the hardware wallet takes it; nothing for a chain whose messages it doesn't sign. */
export function formatHWSignMsgInput(signParams: SignParams, signMethod?: string): object | undefined {
  const { chainType, data, isHex, publicKey, useTronHeader } = signParams;
  switch (chainType) {
    case chainTypes.ETHEREUM:
      // The device knows bytes by their prefix alone.
      return {
        message: isHex && data ? addHexPrefix(data) : data,
        isPersonalSign: !isTypedDataMethod(signMethod),
      };
    case chainTypes.EOS:
      return { data, isHex, pubkey: publicKey };
    case chainTypes.TRON:
      return { message: data, isHex, isTronHeader: useTronHeader ?? false };
    default:
      return undefined;
  }
}
