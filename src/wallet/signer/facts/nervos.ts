import deepEqual from 'fast-deep-equal';
import { toBN } from '@/base/math';
import { ellipsis } from '@/base/text';
import {
  addressToScript,
  isNervosDAO,
  type Script,
  scriptToAddress,
  validateAddressWithScript,
} from '@/chains/nervos/scripts';
import { hashTransaction, type Transaction, toSdkTxWithoutHash } from '@/chains/nervos/transaction';
import { t } from '@/i18n/translate';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import { type Deed, type Facts, formatPayment, type Payment } from './facts';

type Output = Transaction['outputs'][number];

const sum = (cells: { capacity?: unknown }[]) =>
  cells.reduce((total, { capacity }) => total.plus(String(capacity ?? 0)), toBN(0));

/** Tokens write their amount in 16 bytes, the lowest first. */
const AMOUNT = /^0x([\da-f]{32})$/i;

/** A token has no name on this chain but the arguments of its script. */
const getName = ({ args, codeHash }: Script) => ellipsis(args.length > 2 ? args : codeHash);

/** What a cell holds besides its coins. */
function readType(type: Script, data: string, coins: Payment): Deed {
  if (isNervosDAO(type)) {
    return { kind: 'action', name: 'NervosDAO', rows: [['payment_amount', formatPayment(coins)]] };
  }
  const name = getName(type);
  const [, digits] = AMOUNT.exec(data) ?? [];
  const token = { kind: 'payment', to: coins.to } as const;
  if (!digits) return { ...token, asset: { symbol: 'NFT', decimal: null }, amount: '1', tokenId: name };
  const amount = toBN(`0x${digits.match(/../g)?.reverse().join('')}`).toFixed();
  return { ...token, asset: { symbol: name, contract: type.args }, amount };
}

/** What no output carries on ends with the cell that held it. */
function findBurned(spent: Script[], outputs: Output[]): Deed[] {
  const burned = spent.filter(
    (type) => !isNervosDAO(type) && !outputs.some((output) => deepEqual(output.type, type)),
  );
  const names = [...new Set(burned.map(getName))];
  const name = t('nft_detail_owned_event_burn');
  return names.map((token) => ({ kind: 'action', name, rows: [['token', token]] }));
}

/** Only a hash is signed: it must be that of the transaction which is read here. */
export function readNervos({ input, request }: SealedTransactionOf<'NERVOS'>): Facts {
  const { inputTx, to, network, changeAddress } = request;
  if (hashTransaction(toSdkTxWithoutHash(inputTx)) !== input.txHash) throw new Error('invalid_tx');
  const asset = getChainCoin('NERVOS');
  const isMainnet = network?.toUpperCase() !== 'TESTNET';
  // The same place has a short address and a long one: the user compares it with the one that was typed.
  const toAddress = (lock: Script) =>
    [to, changeAddress].find((address) => validateAddressWithScript(address, lock, isMainnet)) ??
    scriptToAddress(lock, isMainnet);
  // The others may be somebody else's, who gets back more than they hold.
  const own = [input.cachedCells[0]?.lock, addressToScript(changeAddress)];
  const isOwn = (lock: Script) => own.some((known) => deepEqual(known, lock));
  const { outputs, outputsData } = inputTx;
  const deeds = outputs.flatMap(({ capacity, lock, type }, index): Deed[] => {
    if (index > 0 && isOwn(lock) && !(type && isNervosDAO(type))) return [];
    const coins: Payment = { kind: 'payment', asset, amount: toBN(capacity).toFixed(), to: toAddress(lock) };
    return type ? [readType(type, outputsData[index] ?? '', coins), coins] : [coins];
  });
  const types = input.cachedCells.flatMap(({ type }) => type ?? []);
  const fee = sum(input.cachedCells).minus(sum(outputs));
  // Only the chain knows what coins are worth that come back from it.
  const countLent = (scripts: Script[]) => scripts.filter(isNervosDAO).length;
  const isFeeKnown = countLent(types) <= countLent(outputs.flatMap(({ type }) => type ?? []));
  return {
    deeds: [...deeds, ...findBurned(types, outputs)],
    ...(isFeeKnown && { fee: { amount: fee.toFixed(), asset } }),
  };
}
