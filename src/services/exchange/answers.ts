import { isEthereum } from '@/base/chainTypes';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { textOf } from '@/base/text';
import { isAmount, isValidURL } from '@/base/validators';
import { ApiError } from '@/services/http/apiError';
import type {
  Amount,
  ExchangeConfig,
  OrderRecord,
  OrderToken,
  OtcConfig,
  QuandrelNews,
  SuggestedToken,
  TradableToken,
} from './types';

// Reads the answers of the exchange's servers: each field by itself, and only as what it has to be.

type Fields = Record<string, unknown>;

const ADDRESS = /^0x[0-9a-f]{40}$/i;
const CONTRACTS = [
  'AMMQuoter',
  'AMMWrapper',
  'AllowanceTarget',
  'PMM',
  'RFQ',
  'PermanentStorage',
  'Quandrel',
  'UserProxy',
];
const MAX_DECIMALS = 77;
const MAX_GAS = 30_000_000;
const MAX_SECONDS = 86_400;
const FEE_DIVIDEND = 10_000;
/** In percent. Only the user himself may choose more. */
export const MAX_USUAL_SLIPPAGE = 5;

export const fieldsOf = (value: unknown): Fields => (is.objectLike(value) ? (value as Fields) : {});

export const optionalText = (value: unknown) => textOf(value) || undefined;

export const amountOf = (value: unknown): Amount | undefined =>
  isAmount(value) && toBN(value as Amount).isFinite() ? (value as Amount) : undefined;

export function numberWithin(value: unknown, min: number, max: number): number | undefined {
  const number = is.numberLike(value) ? Number(value) : Number.NaN;
  return number >= min && number <= max ? number : undefined;
}

export function integerWithin(value: unknown, min: number, max: number): number | undefined {
  const number = numberWithin(value, min, max);
  return Number.isInteger(number) ? number : undefined;
}

export const gasOf = (value: unknown) => integerWithin(value, 1, MAX_GAS);

export const feeShareOf = (value: unknown) => numberWithin(value, 0, FEE_DIVIDEND);

/** The value, without which the answer is of no use. */
export function needed<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new ApiError('invalid_response');
  return value;
}

type Read<Entry> = (fields: Fields) => Entry | undefined;

const readableEntriesOf = <Entry>(list: unknown, read: Read<Entry>): Entry[] =>
  Array.isArray(list)
    ? list.map((entry) => read(fieldsOf(entry))).filter((entry) => entry !== undefined)
    : [];

/** The readable entries; an answer that is something else than a list or nothing is a failure. */
export function listOf<Entry>(answer: unknown, read: Read<Entry>): Entry[] {
  if (!is.nil(answer) && !Array.isArray(answer)) throw new ApiError('invalid_response');
  return readableEntriesOf(answer, read);
}

/** Without the fields that hold nothing. */
const compact = <Value extends object>(value: Value): Value =>
  Object.fromEntries(Object.entries(value).filter(([, field]) => field !== undefined)) as Value;

const textsOf = (value: unknown): string[] | undefined =>
  Array.isArray(value) ? value.filter((text) => is.string(text) && text !== '') : undefined;

const addressOf = (value: unknown) => (ADDRESS.test(textOf(value)) ? textOf(value) : undefined);

export function toTradableToken(fields: Fields): TradableToken | undefined {
  const symbol = textOf(fields.symbol);
  const xChainType = optionalText(fields.xChainType);
  const isOnEthereum = !xChainType || isEthereum(xChainType.toUpperCase());
  const contractAddress = isOnEthereum ? addressOf(fields.contractAddress) : textOf(fields.contractAddress);
  const decimal = integerWithin(fields.decimal, 0, MAX_DECIMALS);
  if (!symbol || contractAddress === undefined || decimal === undefined) return undefined;
  return compact({
    symbol,
    contractAddress,
    decimal,
    precision: integerWithin(fields.precision, 0, decimal) ?? decimal,
    logo: textOf(fields.logo),
    opposites: textsOf(fields.opposites),
    xChainType,
    minTradeAmount: amountOf(fields.minTradeAmount),
    maxTradeAmount: amountOf(fields.maxTradeAmount),
    gasLimit: gasOf(fields.gasLimit),
  });
}

export function toSuggestedToken(fields: Fields): SuggestedToken | undefined {
  const [symbol, contractAddress] = [textOf(fields.symbol), textOf(fields.contractAddress)];
  return symbol ? { symbol, contractAddress, logo: textOf(fields.logo) } : undefined;
}

function toOrderToken(value: unknown): OrderToken {
  const fields = fieldsOf(value);
  return compact({
    symbol: textOf(fields.symbol),
    contractAddress: optionalText(fields.contractAddress),
    decimal: integerWithin(fields.decimal, 0, MAX_DECIMALS),
    logo: optionalText(fields.logo),
  });
}

export function toOrderRecord(fields: Fields): OrderRecord | undefined {
  const status = textOf(fields.status).toLowerCase();
  if (!status) return undefined;
  const { gasFee, stdFee } = fieldsOf(fields.feeDetail);
  return compact({
    executeTxHash: textOf(fields.executeTxHash),
    txHash: optionalText(fields.txHash),
    status,
    timestamp: numberWithin(fields.timestamp, 0, Number.MAX_SAFE_INTEGER) ?? 0,
    finishedTimestamp: numberWithin(fields.finishedTimestamp, 0, Number.MAX_SAFE_INTEGER),
    from: textOf(fields.from),
    to: textOf(fields.to),
    fromToken: toOrderToken(fields.fromToken),
    toToken: toOrderToken(fields.toToken),
    fromTokenAmountUnit: amountOf(fields.fromTokenAmountUnit),
    toTokenAmountUnit: amountOf(fields.toTokenAmountUnit),
    feeFactor: feeShareOf(fields.feeFactor),
    feeDetail: compact({ gasFee: feeShareOf(gasFee), stdFee: feeShareOf(stdFee) }),
    feeTokenSymbol: optionalText(fields.feeTokenSymbol),
    feeTokenAmountUnit: amountOf(fields.feeTokenAmountUnit),
    actualTokenSymbol: optionalText(fields.actualTokenSymbol),
    actualTokenUnit: amountOf(fields.actualTokenUnit),
  });
}

function toAddressBook(value: unknown): Record<string, string> | undefined {
  if (!is.objectLike(value)) return undefined;
  const fields = fieldsOf(value);
  const book: Record<string, string> = {};
  for (const name of CONTRACTS) {
    const address = addressOf(fields[name]);
    if (address) book[name] = address;
  }
  return is.string(fields.version) ? { ...book, version: fields.version } : book;
}

function toSlippageConfig(value: unknown): ExchangeConfig['slippageConfig'] {
  const fields = fieldsOf(value);
  const [min, max, step, standard] = [fields.min, fields.max, fields.step, fields.default].map((percent) =>
    numberWithin(percent, 0, 100),
  );
  if (min === undefined || max === undefined || !step || standard === undefined) return undefined;
  const isUsual = min <= standard && standard <= Math.min(max, MAX_USUAL_SLIPPAGE);
  return isUsual ? { min, max, step, default: standard } : undefined;
}

/** Only what the exchange may set: no hosts, and nothing that the user has chosen. */
export function toExchangeConfig(answer: unknown): ExchangeConfig {
  const fields = fieldsOf(answer);
  return compact({
    addressBookV5: toAddressBook(fields.addressBookV5),
    networkId: integerWithin(fields.networkId, 1, Number.MAX_SAFE_INTEGER),
    erc20ProxyContractAddress: addressOf(fields.erc20ProxyContractAddress),
    exchangeContractAddress: addressOf(fields.exchangeContractAddress),
    wethContractAddress: addressOf(fields.wethContractAddress),
    orderExpirationSeconds: integerWithin(fields.orderExpirationSeconds, 1, MAX_SECONDS),
    mmOrderExpirationSeconds: integerWithin(fields.mmOrderExpirationSeconds, 1, MAX_SECONDS),
    feeFactor: numberWithin(fields.feeFactor, 0, 100),
    showFeeFactor: typeof fields.showFeeFactor === 'boolean' ? fields.showFeeFactor : undefined,
    slippageConfig: toSlippageConfig(fields.slippageConfig),
    defaultGas: gasOf(fields.defaultGas),
    percentAmountGasScale: numberWithin(fields.percentAmountGasScale, 1, 100),
  });
}

/** Also reads what older versions have stored. */
export function toOtcConfig(value: unknown): OtcConfig {
  const { urls, tokens } = fieldsOf(value);
  return {
    urls: readableEntriesOf(urls, ({ language, url }) =>
      is.string(language) && isValidURL(url) ? { language, url: textOf(url) } : undefined,
    ),
    tokens: readableEntriesOf(tokens, ({ chainType, symbol, address }) =>
      is.string(chainType) && is.string(symbol) ? { chainType, symbol, address: textOf(address) } : undefined,
    ),
  };
}

export function toNews({ title, url, image, published_on }: Fields): QuandrelNews | undefined {
  if (!is.string(title) || !isValidURL(url)) return undefined;
  return compact({
    title,
    url: textOf(url),
    image: isValidURL(image) ? textOf(image) : undefined,
    published_on: is.number(published_on) ? published_on : optionalText(published_on),
  });
}

/** An amount in base units, as plain digits. */
export function baseUnitsOf(value: unknown): string | undefined {
  const units = toBN(amountOf(value));
  return units.isInteger() ? units.toFixed() : undefined;
}
