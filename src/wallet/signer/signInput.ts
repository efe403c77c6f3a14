import { findByChain } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { isTransactionMode, type PreviewParams, signModes } from '@/wallet/signRequest/signRequest';
import type { Check, CheckedFields } from '@/wallet/signRequest/validation/checkedFields';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';
import { validateSignFields } from '@/wallet/signRequest/validation/validate';
import { chainSigning } from './chainSigning';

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
