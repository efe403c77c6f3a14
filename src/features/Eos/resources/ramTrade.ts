import { type BigNumber, toBN, toFixed } from '@/base/math';
import { formatPrecision } from '@/chains/eos/accounts';
import { t } from '@/i18n/translate';
import type { EosTxPayload } from '@/wallet/eos/transactions';
import { EOS_PRECISION } from './amounts';
import type { EosHolder } from './useEosAccount';

export interface Purchase {
  amount: BigNumber;
  receiver: string;
}

export function getBuyPayload(
  { wallet, token }: Pick<EosHolder, 'wallet' | 'token'>,
  price: number,
  { amount, receiver }: Purchase,
): EosTxPayload {
  const payer = wallet.address;
  const quantity = formatPrecision(amount);
  return {
    payinfo: {
      from: payer,
      to: receiver,
      amount: quantity,
      orderInfo: t('buy_ram'),
      memo: '',
      contractAddress: token.address,
      isBuy: true,
      bytes: Number(toFixed(amount.times(price), 0)),
    },
    actions: [{ name: 'buyram', account: 'eosio', data: { payer, receiver, quant: `${quantity} EOS` } }],
  };
}

export function getSellPayload(
  { wallet, token }: Pick<EosHolder, 'wallet' | 'token'>,
  price: number,
  bytes: string,
): EosTxPayload {
  const account = wallet.address;
  // Without a price nobody knows what the sale will bring.
  const previewAmount = price > 0 ? toBN(toFixed(toBN(bytes).div(price), EOS_PRECISION)).toFixed() : '-';
  return {
    payinfo: {
      from: account,
      to: account,
      amount: '0',
      previewAmount,
      orderInfo: t('sell_ram'),
      memo: '',
      contractAddress: token.address,
      isBuy: false,
      bytes,
      skipValidFields: ['eosBalance', 'amount'],
    },
    actions: [{ name: 'sellram', account: 'eosio', data: { account, bytes } }],
  };
}

/** The whole number of bytes to sell; throws the message for the user otherwise. */
export function checkSoldBytes(typed: string, free: number): string {
  const text = typed.trim();
  const bytes = toBN(text);
  if (!bytes.gt(0)) throw new Error(t('invalid_amount'));
  if (!/^\d+$/.test(text)) throw new Error(t('please_input_an_integer'));
  if (bytes.gt(free)) throw new Error(t('insufficient_balance'));
  return bytes.toFixed();
}
