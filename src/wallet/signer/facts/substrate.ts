import { toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Facts } from './facts';
import type { FactSource } from './source';

/** The bytes were compared with the payload when they came. What a page's call does, only the assembly service knows. */
export function readSubstrate(
  { chainType, request }: SealedTransactionOf<'KUSAMA' | 'POLKADOT'>,
  { ask }: FactSource,
): Facts {
  const asset = getChainCoin(chainType);
  if (!('method' in request)) {
    const { amount, to, fee = 0, tip = 0 } = request;
    return {
      deeds: [{ kind: 'payment', asset, amount: toBN(amount).toFixed(), to }],
      fee: { amount: toBN(fee).plus(toBN(tip)).toFixed(), asset },
    };
  }
  const { method, tip = 0 } = request;
  const decoded = ask(method, () => chainClients[chainType].decodeMethod({ chainType, method }));
  const fee = toBN(tip).gt(0) ? { fee: { amount: toBN(tip).toFixed(), asset } } : {};
  if (!decoded?.args || !decoded.method) return { deeds: [{ kind: 'blind', data: method }], ...fee };
  const { sectionName, methodName } = decoded.method;
  const rows: [string, string][] = [['args', JSON.stringify(decoded.args, null, 2)]];
  return { deeds: [{ kind: 'action', name: `${sectionName}.${methodName}`, rows }], ...fee };
}
