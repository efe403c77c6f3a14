import { toBeHex } from 'ethers/utils';
import { ADDRESS_ETH, APPROVE_METHOD_ID } from '@/base/constants';
import { textOf } from '@/base/text';
import type { Deed } from '@/wallet/signer/facts/facts';
import { readNumber, type SignedData, toAddress } from './signedData';
import { readCoins, readTokensCall } from './tokens';

/** A call that anybody can hand in at the contract in the signer's name, as Polygon's tokens take it. */
export function readCall(data: SignedData): Deed[] {
  const callData = textOf(data.message.functionSignature);
  if (!/^0x[\da-f]{8,}$/i.test(callData)) return [];
  const contract = toAddress(data.domain.verifyingContract);
  return readTokensCall(data, contract, callData) ?? [{ kind: 'call', contract, data: callData }];
}

/** By this call, the account lets whoever pays its fee take a token for it: the token and how much of it. */
const FEE_ALLOWANCE = /^0x949431dc0{24}([\da-f]{40})([\da-f]{64})/i;

/** A transaction of the signer's own, which later versions of zkSync take as typed data. Addresses are numbers there. */
export function readTransaction(data: SignedData): Deed[] {
  const { message } = data;
  if (!('gasPerPubdataByteLimit' in message)) return [];
  const [to = '0', value = '0', payer = '0'] = [message.to, message.value, message.paymaster].map(readNumber);
  const contract = toAddress(toBeHex(to, 20));
  const callData = textOf(message.data);
  const call = { kind: 'call', contract, data: callData } as const;
  const deeds: Deed[] = callData === '0x' ? [] : (readTokensCall(data, contract, callData) ?? [call]);
  const [, token, limit] = FEE_ALLOWANCE.exec(textOf(message.paymasterInput)) ?? [];
  if (token) {
    const approval = `${APPROVE_METHOD_ID}${toBeHex(payer, 32).slice(2)}${limit}`;
    deeds.push(...(readTokensCall(data, toAddress(`0x${token}`), approval) ?? []));
  }
  if (value === '0') return deeds;
  return [...deeds, { kind: 'payment', ...readCoins(data, ADDRESS_ETH, value), to: contract }];
}
