/** All number and text formatting of the app. */
export { formatFailedMessage } from '@/base/failures/failures';
export {
  formatFee,
  formatFeeValue,
  formatFiatValue,
  formatGas,
  formatGasPrice,
  formatTokenFee,
} from '@/base/format/fees';
export {
  addHexPrefix,
  calcTotal,
  formatAmount,
  formatAssetBalance,
  formatListAmount,
  formatMoney,
  formatNumHelper,
  formatSmartAmount,
  formatToUnit,
  formatValuePrecision,
  formatWithMiniValue,
  fromDecimalToUnit,
  fromUnitToDecimal,
  isValidDecimal,
  PLACEHOLDER_VALUE,
  padLeft,
  toSafeNumStr,
} from '@/base/format/numbers';
export { ellipsis, ellipsisAddress, textOverflow } from '@/base/format/text';
export { formatCDNSpeed, formatCDNUrl, formatTokenBalance, formatTokenValue } from '@/base/format/tokens';
