import type { Payment } from '@/wallet/signer/facts/facts';
import { isOwner, readNumber, type SignedData, toAddress } from './signedData';
import { findAsset } from './tokens';

const PAYMENTS = ['TransferWithAuthorization', 'ReceiveWithAuthorization'];

/** A payment that anybody, or its payee alone, can hand in at the token. */
export function readPayment(data: SignedData): Payment[] {
  const { from, to, value } = data.message;
  const amount = readNumber(value);
  if (!PAYMENTS.includes(data.primaryType) || amount === undefined) return [];
  const asset = findAsset(data, data.domain.verifyingContract);
  return [
    {
      kind: 'payment',
      asset,
      amount,
      ...(!isOwner(data, from) && { from: toAddress(from) }),
      to: toAddress(to),
    },
  ];
}
