import { equalBytes } from '@noble/curves/utils.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { RawTx, Script } from '@scure/btc-signer';
import { addressToScript, bitcoinNetwork, keyScripts } from '@/native/keyStore/chains/bitcoinAddress';
import { genWalletId } from '@/store/models/ids';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { openExtendedKey } from '@/wallet/accounts/extendedKey';
import type { SealedTransactionOf } from './sealed';

type Chain = 'BITCOIN' | 'LITECOIN' | 'BITCOINCASH';
type Sealed = SealedTransactionOf<Chain>;
type Transaction = ReturnType<typeof RawTx.decode>;
type Output = Transaction['outputs'][number];

const another = () => new Error('signature_of_another_payment');

function readTransaction(text: unknown): Transaction {
  try {
    return RawTx.decode(hexToBytes(String(text).replace(/^0x/, '')));
  } catch {
    throw new Error('invalid_signature');
  }
}

const getCoins = (sealed: Sealed) =>
  sealed.chainType === 'BITCOIN' ? sealed.input.outputs : sealed.input.unspents;

const nameCoin = (hash: string, index: unknown) => `${hash.replace(/^0x/, '').toLowerCase()} ${index}`;

/** The same coins are spent, in whatever order. */
function hasSameCoins(sealed: Sealed, { inputs }: Transaction): boolean {
  const asked = getCoins(sealed).map(({ txHash, vout }) => nameCoin(txHash, vout));
  const spent = inputs.map(({ txid, index }) => nameCoin(bytesToHex(txid), index));
  return asked.sort().join() === spent.sort().join();
}

/** What the transaction carries besides money: the Omni payment, or data that a page has asked for. */
function getData(sealed: Sealed): string | undefined {
  if (sealed.chainType !== 'BITCOIN') return undefined;
  const { protocol, extra, amount } = sealed.input;
  if (protocol !== 'OMNI') return extra?.opReturn?.replace(/^0x/, '').toLowerCase() || undefined;
  const toDigits = (value: bigint, size: number) => value.toString(16).padStart(size * 2, '0');
  return `6f6d6e6900000000${toDigits(BigInt(extra?.propertyId ?? 0), 4)}${toDigits(BigInt(amount), 8)}`;
}

/** The places of the sender that the phone can reckon; none where the extended public key can't be read. */
function findOwnScripts(sealed: Sealed, network: string | undefined): Uint8Array[] {
  const { chainType, request } = sealed;
  const toScript = (address: string) => addressToScript(chainType, network, address);
  if (sealed.chainType !== 'BITCOIN') return [toScript(sealed.input.changeAddress)];
  const wallet = selectWalletById(genWalletId(chainType, request.address));
  const key = wallet && openExtendedKey(wallet);
  const publicKey = key?.account.deriveChild(1).deriveChild(sealed.input.internalUsed + 1).publicKey;
  if (!wallet || !publicKey) return [];
  const spec = { chainType, network, segWit: wallet.segWit };
  return [...keyScripts(publicKey, spec, true).map(({ script }) => script), toScript(request.address)];
}

/**
 * What a hardware wallet hands back is sent only as the payment that was sealed: the same coins, payee, amount, data
 * and fee, and at most one output more, the change.
 */
export function checkReturnedCoins(sealed: Sealed, signed: unknown, network?: string): void {
  const transaction = readTransaction(signed);
  const { to, fee, amount } = sealed.input;
  const isOmni = sealed.chainType === 'BITCOIN' && sealed.input.protocol === 'OMNI';
  const paid = isOmni ? bitcoinNetwork(sealed.chainType, network).dust : BigInt(amount);
  const data = getData(sealed);
  const payee = addressToScript(sealed.chainType, network, to);

  const rest: Output[] = [...transaction.outputs];
  const take = (isWanted: (output: Output) => boolean) => {
    const place = rest.findIndex(isWanted);
    if (place < 0) throw another();
    rest.splice(place, 1);
  };
  take((output) => output.amount === paid && equalBytes(output.script, payee));
  if (data) {
    const carrier = Script.encode(['RETURN', hexToBytes(data)]);
    take((output) => output.amount === 0n && equalBytes(output.script, carrier));
  }
  const [change, ...others] = rest;
  const sum = (amounts: bigint[]) => amounts.reduce((total, one) => total + one, 0n);
  const spent = sum(getCoins(sealed).map((coin) => BigInt(String(coin.amount))));
  const left = spent - sum(transaction.outputs.map((output) => output.amount));
  const own = change ? findOwnScripts(sealed, network) : [];
  const isForeign = own.length > 0 && !own.some((script) => equalBytes(script, change?.script ?? script));
  if (others.length > 0 || left !== BigInt(fee) || isForeign || !hasSameCoins(sealed, transaction))
    throw another();
}
