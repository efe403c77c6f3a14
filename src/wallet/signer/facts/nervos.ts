import deepEqual from 'fast-deep-equal';
import { toBN } from '@/base/math';
import { ellipsis } from '@/base/text';
import { type Script, scriptToAddress, validateAddressWithScript } from '@/chains/nervos/scripts';
import { hashTransaction, toSdkTxWithoutHash } from '@/chains/nervos/transaction';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Deed, Facts } from './facts';

const sum = (capacities: unknown[]) =>
  capacities.reduce<ReturnType<typeof toBN>>((total, capacity) => total.plus(String(capacity ?? 0)), toBN(0));

/** Tokens write their amount in 16 bytes, the lowest first. */
const AMOUNT = /^0x([\da-f]{32})$/i;

/** A token has no name on this chain but the arguments of its script. */
function readToken({ args, codeHash }: Script, data: string, to: string): Deed {
  const name = ellipsis(args.length > 2 ? args : codeHash);
  const [, digits] = AMOUNT.exec(data) ?? [];
  const token = { kind: 'payment', to } as const;
  if (!digits) return { ...token, asset: { symbol: 'NFT', decimal: null }, amount: '1', tokenId: name };
  const amount = toBN(`0x${digits.match(/../g)?.reverse().join('')}`).toFixed();
  return { ...token, asset: { symbol: name, contract: args }, amount };
}

/** Only a hash is signed: it must be that of the transaction which is read here. */
export function readNervos({ input, request }: SealedTransactionOf<'NERVOS'>): Facts {
  const { inputTx, to, network, changeAddress } = request;
  if (hashTransaction(toSdkTxWithoutHash(inputTx)) !== input.txHash) throw new Error('invalid_tx');
  const asset = getChainCoin('NERVOS');
  const isMainnet = network?.toUpperCase() !== 'TESTNET';
  // The same place has a short address and a long one: the user compares it with the one that was typed.
  const toAddress = (lock: Script) =>
    validateAddressWithScript(to, lock, isMainnet) ? to : scriptToAddress(lock, isMainnet);
  const own = input.cachedCells.map(({ lock }) => lock);
  const isOwn = (lock: Script) =>
    toAddress(lock) === changeAddress || own.some((known) => deepEqual(known, lock));
  const deeds = inputTx.outputs.flatMap(({ capacity, lock, type }, index): Deed[] => {
    if (index > 0 && isOwn(lock)) return [];
    const receiver = toAddress(lock);
    const coins: Deed = { kind: 'payment', asset, amount: toBN(capacity).toFixed(), to: receiver };
    return type ? [readToken(type, inputTx.outputsData[index] ?? '', receiver), coins] : [coins];
  });
  const spent = sum(input.cachedCells.map(({ capacity }) => capacity));
  const fee = spent.minus(sum(inputTx.outputs.map(({ capacity }) => capacity)));
  return { deeds, fee: { amount: fee.toFixed(), asset } };
}
