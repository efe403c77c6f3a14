import { toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { type ChainType, isBitcoinCash } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import { spellOutMarks } from '@/base/text';
import { formatApproveValue } from '@/features/SignFlow/steps/formatApproveValue';
import { nameText } from '@/i18n/fixedTexts';
import { type TextKey, t } from '@/i18n/translate';
import { type Asset, type Deed, formatPayment, isUnlimited, type Right } from '@/wallet/signer/facts/facts';

export interface DeedText {
  label: string;
  value: string;
  /** As long as whoever asks wants: bytes that nobody reads, or a text to sign. */
  as?: 'data' | 'text';
  /** Stands with the row. */
  warning?: TextKey;
}

export const formatAddress = (address: string, chainType: ChainType): string =>
  toChecksumAddress(isBitcoinCash(chainType) ? cashPrefix(address) : address, chainType);

function writeRight(right: Right, addName: (text: string) => string): string {
  const { asset, amount, change, isEnd } = right;
  const { symbol, decimal } = asset;
  if (isEnd) return addName('0');
  if (amount === undefined) return symbol;
  const isAny = isUnlimited(right);
  // Of a collection it is the number of a piece.
  if (decimal === null && !isAny) return `${symbol} #${amount}`;
  const isBare = isAny || (Boolean(decimal) && toBN(amount).isZero());
  const text = decimal || isAny ? formatApproveValue(amount, symbol, decimal) : `${amount} ${symbol}`;
  const named = isBare ? addName(text) : text;
  if (!change) return named;
  return t(change === 'raise' ? 'increase_$amount' : 'decrease_$amount', { amount: named });
}

/** How much of what. */
export const formatRight = (right: Right): string =>
  writeRight(right, (text) => `${text} ${right.asset.symbol}`);

/** For sheets whose first line names the token. */
export const formatAllowance = (right: Right): string => writeRight(right, (text) => text);

/** What is moved where the asker's side says what it is called and how it is counted: contract and base units. */
export function describeToldToken({ asset, amount }: { asset: Asset; amount?: string }): string | undefined {
  if (asset.toldBy !== 'asker' || !asset.contract) return undefined;
  const isCounted = amount !== undefined && asset.decimal !== null && !isUnlimited({ amount });
  return isCounted ? `${asset.contract}\n${amount}` : asset.contract;
}

function describe(deed: Deed, chainType: ChainType): (DeedText | false)[] {
  const makeRow = (label: TextKey, value: string, more?: Partial<DeedText>): DeedText => ({
    label: t(label),
    value,
    ...more,
  });
  const makeAddress = (label: TextKey, address = '', more?: Partial<DeedText>): DeedText | false =>
    address !== '' && makeRow(label, formatAddress(address, chainType), more);
  const makeToken = (moved: Parameters<typeof describeToldToken>[0]): DeedText | false => {
    const token = describeToldToken(moved);
    return token !== undefined && makeRow('contract', token);
  };
  switch (deed.kind) {
    case 'payment':
      return [
        makeRow('payment_amount', formatPayment(deed)),
        makeToken(deed),
        makeAddress('payer_address', deed.from),
        makeAddress('payee_address', deed.to),
      ];
    case 'right':
      return [
        makeRow('allowance_amount', formatRight(deed)),
        makeToken(deed),
        makeAddress(
          'allowance_address',
          Number(deed.holder) === 0 && isUnlimited(deed) ? t('unknown') : deed.holder,
          deed.isEnd ? {} : { warning: 'approve_security_default_second_confirm_2' },
        ),
      ];
    case 'trade': {
      const { sold, bought, to } = deed;
      return [
        ...sold.flatMap((goods) => [makeRow('payment_amount', formatPayment(goods)), makeToken(goods)]),
        ...bought.flatMap((goods) => [
          makeRow('return', formatPayment(goods)),
          // Any contract can call itself a coin that is worth something.
          goods.asset.toldBy === 'contract'
            ? makeRow('contract', goods.asset.contract ?? '')
            : makeToken(goods),
        ]),
        makeAddress('quandrel_config_add_payee', to),
      ];
    }
    case 'call':
      return [
        makeAddress('contract', deed.contract),
        deed.data !== '' && makeRow('data', deed.data, { as: 'data' }),
      ];
    case 'action': {
      const [, second] = deed.rows;
      return deed.rows.map(([label, value]) => ({
        label: nameText(second ? label : deed.name),
        value: spellOutMarks(value),
      }));
    }
    case 'message':
      return [makeRow('message', deed.text, { as: 'text' })];
    case 'blind':
      return [makeRow('data', deed.data, { as: 'text' })];
  }
}

/** What a signature does, in the rows of a sheet. */
export const describeDeed = (deed: Deed, chainType: ChainType): DeedText[] =>
  describe(deed, chainType).filter((row) => row !== false);

/** The danger that the rows of a deed don't show. */
export function findDanger(deed: Deed): TextKey | undefined {
  if (deed.kind === 'blind') return 'sign_hash_warning';
  return deed.kind === 'action' && deed.holders ? 'sign_handover_warning' : undefined;
}
