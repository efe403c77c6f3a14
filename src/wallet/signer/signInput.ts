import { findByChain } from '@/base/chainTypes';
import { addHexPrefix } from '@/base/format/numbers';
import { t } from '@/i18n/translate';
import { isTransactionMode, type PreviewParams, signModes } from '@/wallet/signRequest/signRequest';
import type { Check, CheckedFields } from '@/wallet/signRequest/validation/checkedFields';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';
import { validateSignFields } from '@/wallet/signRequest/validation/validate';
import { chainSigning } from './chainSigning';
import type { HWDisplayTexts } from './deviceTexts';
import type { SealedMessageOf, SealedTransactionOf } from './sealed';

/** What unlocks the key: the password, or the derived key that biometrics have released. */
export interface Authentication {
  password?: string;
  derivedKey?: string;
}

function getCheck(signMode: string, signed: CheckedFields, previewParams: PreviewParams): Check {
  if (!isTransactionMode(signMode)) {
    return { record: { ...signed, toSignMessage: signed.data }, rules: ['toSignMessage'] };
  }
  const signing = findByChain(chainSigning, signed.chainType);
  if (!signing) throw new Error(t('invalid_chainType'));
  const isOnline = signMode === signModes.onlineTransaction;
  return signing.check(isOnline, { ...previewParams, ...signed }, previewParams);
}

/** The last check before a signature, now with the authentication. Throws the text of the first rule that fails. */
export function validateSignInput(
  signMode: string,
  signed: CheckedFields,
  previewParams: PreviewParams,
  skipValidFields?: RuleName[],
): void {
  const { record, rules } = getCheck(signMode, signed, previewParams);
  const { valid, message } = validateSignFields(
    record,
    rules.filter((rule) => !skipValidFields?.includes(rule)),
  );
  if (!valid) throw new Error(message);
}

/** The transaction as the hardware wallet takes it. Cosmos needs the device's public key first. */
export function formatHWSignTxInput(sealed: SealedTransactionOf, texts: HWDisplayTexts): object {
  switch (sealed.chainType) {
    case 'ETHEREUM': {
      const { gasLimit, gasPrice, ...input } = sealed.input;
      return { ...input, gasLimit, ...(gasPrice && { gasPrice }) };
    }
    case 'BITCOIN': {
      const { to, amount, fee, outputs, internalUsed, segWit, protocol, extra } = sealed.input;
      const amounts = { amount: Number(amount), fee: Number(fee) };
      const coins = { unspents: outputs, changeAddressIndex: internalUsed + 1 };
      return { to, ...amounts, ...coins, segWit, protocol, extra };
    }
    case 'EOS': {
      const { transactions, chainId } = sealed.input;
      return { transactions: transactions.map((entry) => ({ ...entry, ...texts, chainId })) };
    }
    default:
      return sealed.input;
  }
}

/** The message as the hardware wallet takes it. */
export function formatHWSignMsgInput(sealed: SealedMessageOf): object {
  switch (sealed.chainType) {
    case 'ETHEREUM': {
      const { data, isHex } = sealed.input;
      // The device knows bytes by their prefix alone.
      return { message: isHex ? addHexPrefix(data) : data, isPersonalSign: sealed.kind !== 'typedData' };
    }
    case 'EOS': {
      const { data, isHex, publicKey } = sealed.input;
      return { data, isHex, pubkey: publicKey };
    }
    case 'TRON': {
      const { data, isHex, useTronHeader = false } = sealed.request;
      return { message: data, isHex, isTronHeader: useTronHeader };
    }
  }
}
