import { toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { type ChainType, isBitcoinCash } from '@/base/chainTypes';
import { spellOutMarks } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import { DataRow } from '@/features/SignFlow/steps/DataRow';
import { formatApproveValue } from '@/features/SignFlow/steps/formatApproveValue';
import { type TextKey, t, tt } from '@/i18n/translate';
import { type Deed, formatPayment, isUnlimited, type Right } from '@/wallet/signer/facts/facts';
import { Warning } from './Warning';

export const formatAddress = (address: string, chainType: ChainType): string =>
  toChecksumAddress(isBitcoinCash(chainType) ? cashPrefix(address) : address, chainType);

export function formatRight(right: Right): string {
  const { asset, amount, change, isEnd } = right;
  const { symbol, decimal } = asset;
  if (isEnd) return '0';
  if (amount === undefined) return symbol;
  // Of a collection it is the number of a piece.
  if (decimal === null && !isUnlimited(right)) return `${symbol} #${amount}`;
  const text =
    decimal || isUnlimited(right) ? formatApproveValue(amount, symbol, decimal) : `${amount} ${symbol}`;
  if (!change) return text;
  return t(change === 'raise' ? 'increase_$amount' : 'decrease_$amount', { amount: text });
}

interface Props {
  deed: Deed;
  chainType: ChainType;
  /** Of the labels, in design points. */
  width?: number;
  /** The address that the sheet names already. */
  receiver?: string;
}

/** One thing that a signature does, in the rows of a sheet. */
export function DeedRows({ deed, chainType, width, receiver }: Props) {
  const renderAddress = (label: TextKey, address: string) => (
    <RowLabel label={t(label)} width={width} value={formatAddress(address, chainType)} />
  );
  switch (deed.kind) {
    case 'payment':
      return (
        <>
          <RowLabel label={t('payment_amount')} width={width} value={formatPayment(deed)} />
          {deed.from ? renderAddress('payer_address', deed.from) : null}
          {renderAddress('payee_address', deed.to)}
        </>
      );
    case 'right':
      return (
        <>
          <RowLabel label={t('allowance_amount')} width={width} value={formatRight(deed)} />
          <RowLabel
            label={t('allowance_address')}
            width={width}
            value={formatAddress(deed.holder, chainType)}
          >
            {deed.isEnd ? null : <Warning text={t('approve_security_default_second_confirm_2')} />}
          </RowLabel>
        </>
      );
    case 'trade':
      return (
        <>
          <RowLabel label={t('payment_amount')} width={width} value={formatPayment(deed.sold)} />
          <RowLabel label={t('receive_amount')} width={width} value={formatPayment(deed.bought)} />
          {renderAddress('payee_address', deed.to)}
        </>
      );
    case 'call':
      return (
        <>
          {deed.contract && deed.contract !== receiver ? renderAddress('contract', deed.contract) : null}
          {deed.data ? <DataRow label={t('data')} data={deed.data} width={width} /> : null}
        </>
      );
    case 'action':
      return (
        <>
          {deed.holders ? <Warning text={t('sign_handover_warning')} /> : null}
          {deed.rows.map(([label, value]) => (
            <RowLabel
              key={label}
              label={deed.rows.length > 1 ? tt(label) : deed.name}
              width={width}
              value={spellOutMarks(value)}
            />
          ))}
        </>
      );
    case 'message':
      return <RowLabel label={t('message')} width={width} value={deed.text} />;
    case 'blind':
      return (
        <>
          <Warning text={t('sign_hash_warning')} />
          <RowLabel label={t('data')} width={width} value={deed.data} />
        </>
      );
  }
}
