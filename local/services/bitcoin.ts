/*
 * Answers as the wallet servers for chains of the Bitcoin family and for Omni tokens, from coins
 * and transactions kept in the shared state. An account comes with each call, either as an
 * extended public key, from which addresses are derived, or as plain addresses; these become
 * scripts, and coins are matched by script. Balances, coins to spend and history are worked out
 * anew from the state at each call, so a payment that has been recorded there shows at once.
 * payBitcoin and payOmni put funds into the state from outside.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { HDKey } from '@scure/bip32';
import { Address, OutScript } from '@scure/btc-signer';
import { getEstimateTxSize } from '@/chains/bitcoin/helpers';
import {
  addressToScript,
  type BitcoinLike,
  bitcoinAddress,
  bitcoinNetwork,
} from '@/native/keyStore/chains/bitcoinAddress';
import { xpubVersions } from '@/native/keyStore/chains/subKeys';
import { decryptXpub, readXpubSettings } from '@/native/keyStore/xpub';
import { emptyChain } from './chain';
import { giveCoin } from './givenCoins';
import { listDays } from './market';
import { changeOmni, type OmniToken, readOmni } from './omni';
import { type Context, type MakeService, ServiceError } from './service';
import type { Coin, State } from './state';

/**
 * With encXPub the derived addresses count and the plain ones are left aside; without it only
 * addresses does.
 */
interface Account {
  addresses: string[];
  encXPub?: string;
  segWit?: string;
}

interface WatchedAddress {
  address: string;
  type: 'EXTERNAL' | 'INTERNAL';
  derivedPath: string;
}

/** How many addresses of each kind the wallet server watches. */
const WATCHED = 5;
/** Less change than this is no output that a node relays. */
const DUST = 5460;

function toScript(chainType: BitcoinLike, address: string): string {
  // The call doesn't say which network an address belongs to, so both are tried. A failure of the
  // first is expected for a testnet address; only when both fail is the address invalid.
  for (const network of ['MAINNET', 'TESTNET']) {
    try {
      return bytesToHex(addressToScript(chainType, network, address));
    } catch {}
  }
  throw new ServiceError('invalid_address');
}

/** Gives an address coins out of nothing. */
export function payBitcoin(state: State, chainType: BitcoinLike, address: string, amount: number): void {
  giveCoin(state, { chainType, amount, script: toScript(chainType, address) });
}

/** Gives a Bitcoin address tokens out of nothing; the amount is in their smallest unit. */
export function payOmni(state: State, address: string, token: OmniToken, amount: bigint): void {
  const { tokens } = state.omni;
  // A token is entered in the list at its first payment and not again, since listOmniTokens would
  // show it twice.
  if (!tokens.some(({ propertyId }) => propertyId === token.propertyId)) tokens.push(token);
  changeOmni(state, token.propertyId, toScript('BITCOIN', address), amount);
}

export const readOmniBalance = (state: State, address: string, { propertyId }: OmniToken): bigint =>
  readOmni(state, propertyId, toScript('BITCOIN', address));

function listAddresses(chainType: BitcoinLike, { encXPub, segWit }: Omit<Account, 'addresses'>) {
  // An empty list tells the callers to fall back on the account's plain addresses.
  if (!encXPub) return [];
  const xpub = decryptXpub(encXPub, readXpubSettings());
  // The prefix of the key itself gives the network, which then sets the version bytes for reading
  // it and the form of the addresses.
  const network = xpub.startsWith('tpub') ? 'TESTNET' : 'MAINNET';
  const root = HDKey.fromExtendedKey(xpub, xpubVersions(network));
  // The position in this list is the branch of the path: EXTERNAL is 0 and INTERNAL is 1, so the
  // fourth internal address has the path 1/3. With five of each, an account has ten watched
  // addresses, and coins beyond them aren't seen.
  return (['EXTERNAL', 'INTERNAL'] as const).flatMap((type, branch) =>
    Array.from({ length: WATCHED }, (_, index): WatchedAddress => {
      const derivedPath = `${branch}/${index}`;
      const publicKey = root.derive(`m/${derivedPath}`).publicKey ?? new Uint8Array();
      return { address: bitcoinAddress(publicKey, { chainType, network, segWit }), type, derivedPath };
    }),
  );
}

function listCoins({ coins }: State['bitcoin'], chainType: BitcoinLike, account: Account) {
  const watched = listAddresses(chainType, account);
  const own = watched.length > 0 ? watched : account.addresses.map((address) => ({ address }));
  // place holds type and derivedPath for derived addresses and is empty for plain ones, so a coin
  // carries its path only when there is one.
  return own.flatMap(({ address, ...place }) =>
    coins
      .filter((coin) => coin.chainType === chainType && coin.script === toScript(chainType, address))
      .map(({ script, chainType: _, ...coin }) => ({
        ...coin,
        ...place,
        address,
        scriptPubKey: script,
        sequence: 0,
      })),
  );
}

const sum = (coins: { amount: number }[]) => coins.reduce((total, { amount }) => total + amount, 0);

/** The first coins that cover amount and fee without a change that is too small. */
function choose(
  coins: ReturnType<typeof listCoins>,
  amount: number,
  feePrice: number,
  { outputs, outputSize = 0 }: { outputs?: number; outputSize?: number } = {},
) {
  // The size grows with the number of coins, so each further coin adds its amount but also raises
  // the fee.
  const sizeOf = (count: number) => getEstimateTxSize(count, outputs) + outputSize;
  const restOf = (count: number) => sum(coins.slice(0, count)) - amount - sizeOf(count) * feePrice;
  const counts = coins.map((_, index) => index + 1);
  // Takes coins in list order and prefers a count that leaves nothing or at least DUST; failing
  // that, any that leaves something. Say the coins are 10000 and 8000, the amount is 9000 and the
  // fee 500 for one coin or 800 for two: one leaves 500, which is too little, two leave 8200, so
  // both are taken. With the first coin alone in the list, the second search would accept its 500.
  const count =
    counts.find((count) => restOf(count) === 0 || restOf(count) >= DUST) ??
    counts.find((count) => restOf(count) > 0);
  // Also the end for an account without coins, as there is no count to try then.
  if (count === undefined) throw new ServiceError('insufficient_fund');
  return { unspents: coins.slice(0, count), feeSize: sizeOf(count), internalUsed: 0 };
}

/**
 * Follows the same rule as listCoins, derived addresses before plain ones, so that history and
 * balance speak of the same scripts.
 */
const listOwnScripts = (chainType: BitcoinLike, account: Account) => {
  const watched = listAddresses(chainType, account).map(({ address }) => address);
  const own = watched.length > 0 ? watched : account.addresses;
  return new Set(own.map((address) => toScript(chainType, address)));
};

function toAddress(chainType: BitcoinLike, script: string, network: string): string {
  const { prefix: bech32, pubKeyHash, scriptHash, wif } = bitcoinNetwork(chainType, network);
  const format = { bech32, pubKeyHash, scriptHash: scriptHash[0] ?? 0, wif };
  return Address(format).encode(OutScript.decode(hexToBytes(script)));
}

/** The account's payments, newest first. */
function listPayments({ txs }: State['bitcoin'], chainType: BitcoinLike, account: Account) {
  const scripts = listOwnScripts(chainType, account);
  const isOwn = (coin: Coin) => coin.chainType === chainType && scripts.has(coin.script);
  // rowId is the position in the recorded order, counted from 1 before the list is turned round.
  // New transactions are appended, so a row keeps its number and the newest has the highest.
  return txs
    .flatMap(({ inputs, outputs, ...tx }, rowId) => {
      // One own input is enough to make it a sent payment.
      const isSent = inputs.some(isOwn);
      // For a sent payment these are the outputs to others, for a received one those to the
      // account. With an own input of 100000 and outputs of 60000 to another and 39000 back, the
      // amount is 60000 and the fee 1000. If everything goes back to the account, the list is
      // empty, the amount 0 and there is no counterparty.
      const moved = outputs.filter((output) => isOwn(output) !== isSent);
      if (!isSent && moved.length === 0) return [];
      const [other] = isSent ? moved : inputs;
      return {
        ...tx,
        rowId: rowId + 1,
        status: 'SUCCESS',
        direction: isSent ? 'SEND' : 'RECEIVE',
        counterparty: other && toAddress(chainType, other.script, 'TESTNET'),
        amount: String(sum(moved)),
        fee: String(sum(inputs) - sum(outputs)),
        decimal: 8,
      };
    })
    .reverse();
}

/** What the account held at a time, in the smallest unit: its present coins without what has happened since. */
function getPastBalance(state: State['bitcoin'], chainType: BitcoinLike, account: Account, time: number) {
  // Goes back from the present balance: a later sent payment is added again with its fee, a later
  // received one taken off. With 39000 now and a later payment of 60000 with a fee of 1000, the
  // account held 100000 before. A payment at exactly the given time counts as already done.
  return listPayments(state, chainType, account)
    .filter(({ timestamp }) => timestamp > time)
    .reduce(
      (balance, { direction, amount, fee }) =>
        direction === 'SEND' ? balance + Number(amount) + Number(fee) : balance - Number(amount),
      sum(listCoins(state, chainType, account)),
    );
}

/**
 * rowId is where the last page ended: only older rows, with smaller numbers, are returned. Without
 * it, or with 0, the list starts at the newest.
 */
interface HistoryQuery extends Account {
  rowId?: number | null;
  direction?: string;
}

/**
 * Both times are in the same unit as the transactions' timestamps, which are seconds.
 */
interface StatsQuery extends Account {
  beginTime: number;
  endTime: number;
}

interface Payment extends Account {
  amount: string;
  feePrice: string;
  /** What the outputs need beyond the usual ones, in bytes. */
  outputSize?: number;
}

/**
 * TOTAL asks for the size of a transaction that spends all the account's coins; any other mode
 * counts a single one.
 */
interface Estimate extends Account {
  estimateMode: string;
  outputSize?: number;
}

const listOmniTokens = ({ state, url }: Context, address: string) =>
  state.omni.tokens
    .map((token) => ({
      ...token,
      address: `omni_${token.propertyId}`,
      balance: String(readOmniBalance(state, address, token)),
      logoUrl: `${url}/images/${token.symbol}.svg`,
      associated: true,
    }))
    .filter(({ balance }) => balance !== '0');

/** The wallet server of one chain of the Bitcoin family. */
export const bitcoinWallets =
  (chainType: BitcoinLike): MakeService =>
  (context) => {
    const coinsOf = (account: Account) => listCoins(context.state.bitcoin, chainType, account);
    // The methods of emptyChain come first, so those below replace any of the same name and the
    // others stay as they are.
    return {
      methods: {
        ...emptyChain(context).methods,
        'wallet.getBalance': (account: Account) => String(sum(coinsOf(account))),
        'wallet.getTxListByAddress': ({ rowId, direction, ...account }: HistoryQuery) =>
          listPayments(context.state.bitcoin, chainType, account).filter(
            (tx) => (!rowId || tx.rowId < rowId) && (!direction || tx.direction === direction),
          ),
        'wallet.getTxByHash': ({ txHash, ...account }: Account & { txHash: string }) =>
          listPayments(context.state.bitcoin, chainType, account).find((tx) => tx.txHash === txHash) ?? null,
        'wallet.getDailyStatsByToken': ({ beginTime, endTime, ...account }: StatsQuery) =>
          listDays(beginTime, endTime).map((timestamp) => ({
            timestamp,
            balance: getPastBalance(context.state.bitcoin, chainType, account, timestamp) / 1e8,
          })),
        'wallet.getFeeSize': ({ estimateMode, outputSize = 0, ...account }: Estimate) =>
          getEstimateTxSize(estimateMode === 'TOTAL' ? coinsOf(account).length : 1) + outputSize,
        'wallet.getUnspent': ({ amount, feePrice, outputSize, ...account }: Payment) =>
          choose(coinsOf(account), Number(amount), Number(feePrice), { outputSize }),
        'wallet.getWalletAddresses': (encXPub: string, segWit: string) =>
          listAddresses(chainType, { encXPub, segWit }),
        'wallet.scanWalletAddresses': (encXPub: string, segWit: string) =>
          listAddresses(chainType, { encXPub, segWit }),
      },
    };
  };

/** Change, data and the coins that go with the tokens. */
const OMNI_OUTPUTS = 3;
const OMNI_COINS = 546;

/** The wallet server of Omni tokens. Only the coins at the account's main address can move them. */
export const omniWallets: MakeService = (context) => {
  // Even with an extended key, only coins at the first plain address remain, so that address has
  // to be among the watched ones to give any.
  const coinsOf = (account: Account) =>
    listCoins(context.state.bitcoin, 'BITCOIN', account).filter(
      ({ address }) => address === account.addresses[0],
    );
  return {
    methods: {
      ...emptyChain(context).methods,
      'wallet.getTokenListByAddress': ({ addresses: [address = ''] }: Account) =>
        listOmniTokens(context, address),
      'wallet.getBalance': ({ addresses: [address = ''], propertyId }: Account & { propertyId: number }) =>
        String(readOmni(context.state, propertyId, toScript('BITCOIN', address))),
      'wallet.prepare'({ feePrice, ...account }: Account & { feePrice: number }) {
        // Without coins the size is still worked out for one input, so the app has a fee to show.
        const coins = coinsOf(account);
        const feeSize = getEstimateTxSize(Math.max(1, coins.length), OMNI_OUTPUTS);
        // The same sum that choose makes with all coins, so when BTC is listed, wallet.getUnspent
        // finds coins at the same fee price. With a size of 300 and a price of 10, the coins must
        // reach 546 + 3000 = 3546.
        const isPayable = sum(coins) >= OMNI_COINS + feeSize * feePrice;
        return { feeSize, transferable: coins.length > 0, supportFee: isPayable ? ['BTC'] : [] };
      },
      'wallet.getUnspent': ({ feePrice, ...account }: Payment) =>
        choose(coinsOf(account), OMNI_COINS, Number(feePrice), { outputs: OMNI_OUTPUTS }),
    },
  };
};
