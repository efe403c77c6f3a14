import { findByChain } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { analytics } from '@/services/analytics/analytics';
import { genWalletId } from '@/store/models/ids';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { type FormResult, type FormRule, type FormRules, validate } from '@/ui/form/validate';
import type { SignParams } from '@/wallet/signRequest/signParams';
import {
  type PreviewParams,
  type SignFlowOptions,
  type SignMode,
  signModes,
} from '@/wallet/signRequest/signRequest';
import type { CheckedFields } from './checkedFields';
import { requestChecks } from './requestChecks';
import type { RuleName } from './ruleNames';
import { rules } from './rules';

type Fields = Record<string, unknown>;

const messageKeys = {
  invalid_chainType: 'invalid_chainType',
  invalid_address: 'invalid_address',
  invalid_non_bech32_address: 'invalid_non_bech32_address',
  invalid_contract_address: 'invalid_contract_address',
  duplicate_address: 'duplicate_address',
  invalid_amount: 'invalid_amount',
  insufficient_balance: '$symbol_insufficient_balance',
  insufficient_miner_fee: '$symbol_insufficient_miner_fee',
  insufficient_balance_and_miner_fee: '$symbol_insufficient_balance_and_miner_fee',
  invalid_gas: 'invalid_gas',
  invalid_feeData: 'invalid_feeData',
  excessive_feeData: 'excessive_feeData',
  invalid_data: 'invalid_data',
  invalid_password_empty: 'invalid_password_empty',
  invalid_nonce: 'invalid_nonce',
  invalid_decimal: 'invalid_decimal',
  invalid_fee: 'invalid_fee',
  invalid_outputs: 'invalid_outputs',
  invalid_chainId: 'invalid_chainId',
  invalid_fileId: 'cannot_sign_with_watching_wallet',
  invalid_internalUsed: 'invalid_internalUsed',
  invalid_toSignData: 'invalid_toSignData',
  invalid_signature: 'invalid_signature',
  invalid_memo: 'invalid_memo',
  invalid_symbol: 'invalid_symbol',
  invalid_opreturn: 'invalid_opreturn',
} as const;
type MessageName = keyof typeof messageKeys;
type Message = (placeholders?: Fields) => string;

/** The text of each failure in the current language. */
export const signValidationMessages = Object.fromEntries(
  Object.entries(messageKeys).map(([name, key]): [string, Message] => [
    name,
    (placeholders = {}) => t(key, placeholders),
  ]),
) as Record<MessageName, Message>;

/** Runs the rules of each field, in their order, on its value. */
export function validateAll(ruleSets: FormRules<Fields>, values: Fields): FormResult<Fields> {
  let result: FormResult<Fields> = { valid: true, messages: {} };
  validate(ruleSets, values, (_valid, found) => {
    result = found;
  });
  return result;
}

type Rule = FormRule<unknown>;

/** The rules of every field; most look at more than the field's own value. */
function getRuleTable(record: CheckedFields): Record<RuleName, Rule[]> {
  const { chainType, chainId, to, amount, value, contractAddress, feeToken, fee, tip } = record;
  const from = String(record.from ?? '');
  const { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = record;
  const messages = signValidationMessages;
  const ofToken = { symbol: record.symbol ?? '' };
  const ofFee = { symbol: feeToken?.symbol ?? '' };
  const rule = (validator: Rule['validator'], message: string): Rule => ({ validator, message });

  const coversToken = (isFeeIncluded: boolean) => () =>
    rules.isSufficientTokenBalance(
      from,
      contractAddress,
      value,
      gas,
      gasPrice,
      maxFeePerGas,
      isFeeIncluded,
      chainId,
    );
  const coversCosmos = (isFeeIncluded: boolean) => () =>
    rules.isSufficientCosmosBalance(fee, from, contractAddress, amount, isFeeIncluded);
  const coversEthFee = () => rules.isSufficientEthFee(from, gas, gasPrice, maxFeePerGas, feeToken, chainId);
  const coversEos = () => rules.isSufficientEosBalance(amount, from, contractAddress);
  const coversCosmosFee = () => rules.isSufficientCosmosFee(fee, from, contractAddress);
  const coversSubstrate = () =>
    rules.isSufficientSubstrateBalance(fee, tip, from, contractAddress, amount, chainType);
  const isOtherAddress = () => !rules.isSameFromAndTo(from, to, chainType, amount, record.protocol);
  const isFeeValid = () => rules.isValidFeeData(gasPrice, maxFeePerGas, maxPriorityFeePerGas);
  const isFeeLimited = () => rules.isLimitedFeeData(gasPrice, maxFeePerGas, maxPriorityFeePerGas, chainId);

  return {
    chainType: [rule(rules.isValidChainType, messages.invalid_chainType())],
    chainId: [rule((id) => rules.isValidChainId(id, chainType), messages.invalid_chainId())],
    fileId: [rule(rules.isValidFileId, messages.invalid_fileId())],
    internalUsed: [rule(rules.isValidInternalUsed, messages.invalid_internalUsed())],
    opReturn: [rule(() => rules.isValidOpReturn(record.extra, chainType), messages.invalid_opreturn())],
    from: [rule((address) => rules.isAddress(address, chainType), messages.invalid_address())],
    to: [
      rule((address) => rules.isAddress(address, chainType), messages.invalid_address()),
      rule(isOtherAddress, messages.duplicate_address()),
      rule(
        (address) => !rules.isBech32Address(String(address), chainType),
        messages.invalid_non_bech32_address(),
      ),
    ],
    contractAddress: [rule((address) => rules.isAddress(address), messages.invalid_contract_address())],
    decimal: [rule(rules.isValidDecimal, messages.invalid_decimal())],
    memo: [rule(rules.isValidMemo, messages.invalid_memo())],
    symbol: [rule(rules.isValidSymbol, messages.invalid_symbol())],
    amount: [rule(rules.isValidAmount, messages.invalid_amount())],
    value: [rule(rules.isValidAmount, messages.invalid_amount())],
    tokenBalance: [rule(coversToken(false), messages.insufficient_balance(ofToken))],
    ethFee: [rule(coversEthFee, messages.insufficient_miner_fee(ofFee))],
    tokenBalanceAndFee: [rule(coversToken(true), messages.insufficient_balance_and_miner_fee(ofFee))],
    eosBalance: [rule(coversEos, messages.insufficient_balance(ofToken))],
    gas: [rule(rules.isValidGas, messages.invalid_gas())],
    feeData: [rule(isFeeValid, messages.invalid_feeData()), rule(isFeeLimited, messages.excessive_feeData())],
    data: [rule(rules.isValidData, messages.invalid_data())],
    nonce: [rule(rules.isValidNonce, messages.invalid_nonce())],
    password: [rule(rules.isValidPassword, messages.invalid_password_empty())],
    outputs: [rule(rules.isValidOutputs, messages.invalid_outputs())],
    fee: [rule(rules.isValidBitcoinFee, messages.invalid_fee())],
    toSignMessage: [rule(rules.isValidToSignMessage, messages.invalid_toSignData())],
    toSignTypedData: [rule(rules.isValidToSignTypedData, messages.invalid_toSignData())],
    signature: [rule(rules.isValidSignature, messages.invalid_signature())],
    cosmosFee: [rule(coversCosmosFee, messages.insufficient_miner_fee(ofToken))],
    cosmosBalance: [rule(coversCosmos(false), messages.insufficient_balance(ofToken))],
    cosmosBalanceAndFee: [rule(coversCosmos(true), messages.insufficient_balance_and_miner_fee(ofToken))],
    substrateBalance: [rule(coversSubstrate, messages.insufficient_balance(ofToken))],
  };
}

/** Checks the named fields of a record, in that order, and tells the first failure. */
export function validateSignFields(
  record: CheckedFields,
  fieldNames: readonly RuleName[],
): { valid: boolean; message: string } {
  const table = getRuleTable(record);
  const ruleSets = Object.fromEntries(fieldNames.map((name) => [name, { validate: table[name] }]));
  const { valid, messages } = validateAll(ruleSets, record);
  return { valid, message: Object.values(messages)[0]?.[0] ?? '' };
}

/** Throws the text for the user when the request can't be signed. */
export function validateSignRequest(
  signMode: SignMode,
  signParams: SignParams,
  previewParams: PreviewParams,
  { skipValidFields = [] }: Pick<SignFlowOptions, 'skipValidFields'> = {},
): void {
  const { chainType } = signParams;
  const wallet = selectWalletById(genWalletId(chainType, previewParams.from ?? ''));
  if (!wallet && signMode !== signModes.onlineSignAddColdWallet) throw new Error(t('can_not_find_wallet'));

  const check = findByChain(requestChecks, chainType);
  if (!check) throw new Error(t('invalid_chainType'));
  const { record, rules: names } = check(signMode, { ...previewParams, ...signParams }, previewParams);
  const { valid, message } = validateSignFields(
    record,
    names.filter((name) => !skipValidFields.includes(name)),
  );
  if (valid) return;
  analytics.track('transfer_send_next$error', { message, chainType, symbol: previewParams.symbol });
  throw new Error(message);
}
