/** All number and text formatting of the app. */
export { formatFailedMessage } from '@/chains/failures/failures';
export {
  formatFee,
  formatFeeValue,
  formatFiatValue,
  formatGas,
  formatGasPrice,
  formatTokenFee,
} from '@/chains/format/fees';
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
} from '@/chains/format/numbers';
export { ellipsis, ellipsisAddress, textOverflow } from '@/chains/format/text';
export { formatCDNSpeed, formatCDNUrl, formatTokenBalance, formatTokenValue } from '@/chains/format/tokens';
