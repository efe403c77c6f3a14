import { toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { type CallPayload, canHideTip } from '@/chains/substrate/payload';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Deed, Facts } from './facts';
import type { FactSource } from './source';

/** Calls that themselves name a kind of proxy, and are no handover. */
const PROXY_CALL = /^proxy\.(?!proxy)/i;

/** After it somebody else can sign for the account. Of a call inside another only the arguments may tell. */
const isHandover = (name: string, args: string) =>
  /addproxy|createrecovery/i.test(name + args) ||
  /"friends"/i.test(args) ||
  (!PROXY_CALL.test(name) && /"proxy_?type"/i.test(args));
const ADDRESS = /"([1-9A-HJ-NP-Za-km-z]{46,50})"/g;

/** What a page's call does, only the assembly service can tell. */
function readCall(
  chainType: 'KUSAMA' | 'POLKADOT',
  payload: CallPayload & { input: { rawData: string } },
  { ask }: FactSource,
): Deed {
  const { method, genesisHash, input } = payload;
  if (canHideTip(payload, input.rawData)) return { kind: 'blind', data: method };
  const query = { chainType, method, genesisHash };
  const decoded = ask(method, () => chainClients[chainType].decodeMethod(query));
  if (!decoded?.args || !decoded.method) return { kind: 'blind', data: method };
  const { sectionName, methodName, meta } = decoded.method;
  const names = meta ? `(${meta.args.map(({ name }) => name).join(', ')})` : '';
  const name = `${sectionName}.${methodName}${names}`;
  const args = JSON.stringify(decoded.args, null, 2);
  const receivers = [...new Set([...args.matchAll(ADDRESS)].map(([, address = '']) => address))];
  return {
    kind: 'action',
    name,
    rows: [
      ['method', name],
      ['args', args],
    ],
    ...(isHandover(name, args) ? { holders: receivers } : { receivers }),
  };
}

/** The bytes were compared with the payload when the assembly service gave them. */
export function readSubstrate(
  { chainType, request }: SealedTransactionOf<'KUSAMA' | 'POLKADOT'>,
  source: FactSource,
): Facts {
  const asset = getChainCoin(chainType);
  const tip = toBN(request.tip || 0);
  if ('method' in request) {
    return {
      deeds: [readCall(chainType, request, source)],
      ...(tip.gt(0) && { fee: { amount: tip.toFixed(), asset } }),
    };
  }
  const { amount, to, fee = 0 } = request;
  return {
    deeds: [{ kind: 'payment', asset, amount: toBN(amount).toFixed(), to }],
    fee: { amount: toBN(fee).plus(tip).toFixed(), asset },
  };
}
