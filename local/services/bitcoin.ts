import { bytesToHex, hexToBytes, randomBytes } from '@noble/hashes/utils';
import { HDKey } from '@scure/bip32';
import { RawTx } from '@scure/btc-signer';
import { generateTxHashBySignature, getEstimateTxSize } from '@/chains/bitcoin/helpers';
import { addressToScript, type BitcoinLike, bitcoinAddress } from '@/native/keyStore/chains/bitcoinAddress';
import { xpubVersions } from '@/native/keyStore/chains/subKeys';
import { decryptXpub, readXpubSettings } from '@/native/keyStore/xpub';
import { countBlocks } from './blocks';
import { emptyChain } from './chain';
import { type MakeService, ServiceError } from './service';
import type { Coin, State } from './state';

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
const FIRST_HEIGHT = 800_000;
const getHeight = () => FIRST_HEIGHT + countBlocks(10_000);

function toScript(chainType: BitcoinLike, address: string): string {
  for (const network of ['MAINNET', 'TESTNET']) {
    try {
      return bytesToHex(addressToScript(chainType, network, address));
    } catch {}
  }
  throw new ServiceError('invalid_address');
}

/** Gives an address coins out of nothing. */
export function payBitcoin(state: State, chainType: BitcoinLike, address: string, amount: number): void {
  const txHash = bytesToHex(randomBytes(32));
  state.bitcoin.coins.push({ txHash, vout: 0, amount, script: toScript(chainType, address) });
}

function listAddresses(chainType: BitcoinLike, { encXPub, segWit }: Omit<Account, 'addresses'>) {
  if (!encXPub) return [];
  const xpub = decryptXpub(encXPub, readXpubSettings());
  const network = xpub.startsWith('tpub') ? 'TESTNET' : 'MAINNET';
  const root = HDKey.fromExtendedKey(xpub, xpubVersions(network));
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
  return own.flatMap(({ address, ...place }) =>
    coins
      .filter(({ script }) => script === toScript(chainType, address))
      .map(({ script, ...coin }) => ({ ...coin, ...place, address, scriptPubKey: script, sequence: 0 })),
  );
}

const sum = (coins: { amount: number }[]) => coins.reduce((total, { amount }) => total + amount, 0);

/** The wallet server of one chain of the Bitcoin family. */
export const bitcoinWallets =
  (chainType: BitcoinLike): MakeService =>
  (context) => {
    const coinsOf = (account: Account) => listCoins(context.state.bitcoin, chainType, account);
    return {
      methods: {
        ...emptyChain(context).methods,
        'wallet.getBalance': (account: Account) => String(sum(coinsOf(account))),
        'wallet.getFeeSize': ({ estimateMode, ...account }: Account & { estimateMode: string }) =>
          getEstimateTxSize(estimateMode === 'TOTAL' ? coinsOf(account).length : 1),
        'wallet.getUnspent'({
          amount,
          feePrice,
          ...account
        }: Account & { amount: string; feePrice: string }) {
          const coins = coinsOf(account);
          const isEnough = (count: number) =>
            sum(coins.slice(0, count)) >= Number(amount) + getEstimateTxSize(count) * Number(feePrice);
          const count = coins.findIndex((_, index) => isEnough(index + 1)) + 1;
          if (count === 0) throw new ServiceError('insufficient_fund');
          return { unspents: coins.slice(0, count), feeSize: getEstimateTxSize(count), internalUsed: 0 };
        },
        'wallet.getWalletAddresses': (encXPub: string, segWit: string) =>
          listAddresses(chainType, { encXPub, segWit }),
        'wallet.scanWalletAddresses': (encXPub: string, segWit: string) =>
          listAddresses(chainType, { encXPub, segWit }),
      },
    };
  };

/** The wallet server of Omni tokens, of which nobody here has any. */
export const omniWallets: MakeService = (context) => ({
  methods: {
    ...emptyChain(context).methods,
    'wallet.getBalance': () => '0',
    'wallet.prepare': () => ({ feeSize: 256, transferable: '0', supportFee: [] }),
    'wallet.getUnspent'() {
      throw new ServiceError('insufficient_fund');
    },
  },
});

function spend({ coins, sent }: State['bitcoin'], signed: string): string {
  let transaction: ReturnType<typeof RawTx.decode>;
  try {
    transaction = RawTx.decode(hexToBytes(signed));
  } catch {
    throw new ServiceError('TX decode failed. Make sure the tx has at least one input.', -22);
  }
  const { inputs, outputs } = transaction;
  const spent = inputs.map(({ txid, index }) =>
    coins.findIndex(({ txHash, vout }) => txHash === bytesToHex(txid) && vout === index),
  );
  if (spent.includes(-1)) throw new ServiceError('bad-txns-inputs-missingorspent', -25);

  const txHash = generateTxHashBySignature(signed);
  const added = outputs.map(
    ({ script, amount }, vout): Coin => ({
      txHash,
      vout,
      amount: Number(amount),
      script: bytesToHex(script),
    }),
  );
  coins.splice(0, coins.length, ...coins.filter((_, index) => !spent.includes(index)), ...added);
  sent.set(txHash, getHeight());
  return txHash;
}

/** A node of the Bitcoin family. */
export const bitcoinNode: MakeService = ({ state }) => ({
  methods: {
    getblockcount: getHeight,
    sendrawtransaction: (signed: string) => spend(state.bitcoin, signed),
    getrawtransaction(txid: string) {
      const height = state.bitcoin.sent.get(txid);
      if (height === undefined) throw new ServiceError('No such mempool or blockchain transaction.', -5);
      return { txid, confirmations: getHeight() - height };
    },
    omni_gettransaction() {
      throw new ServiceError('Not a Master Protocol transaction', -5);
    },
  },
});
