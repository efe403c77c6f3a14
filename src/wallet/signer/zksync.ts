import { formatUnits, hexlify } from 'ethers';
import { freeze } from 'immer';
import { toBN } from '@/base/math';
import {
  ALWAYS_VALID,
  type ChangePubKey,
  getAccessMessage,
  getChangePubkeyMessage,
  getPaymentMessage,
  serializeTx,
  type Transfer,
  type Withdraw,
  type ZkTransaction,
} from '@/chains/zksync/encoding';
import { callKeyStore } from '@/native/bridges/kpx';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import { signWithKeyStore } from './signingCalls';

/** What the user confirms of a payment from an account on zkSync. */
export interface ZksyncPayment {
  type: 'Transfer' | 'Withdraw';
  /** Of the Ethereum network that it belongs to. */
  chainId: number;
  from: string;
  to: string;
  /** It pays the fees, too. */
  token: Pick<ZksyncToken, 'id' | 'address' | 'symbol' | 'decimal'>;
  /** In base units, as the fees. */
  amount: string;
  fee: string;
  /** Of the signing key that an account gets with its first payment; "0" where it has one. */
  keyFee: string;
}

export type SealedZksyncPayment = Readonly<ZksyncPayment & { kind: 'zksync' }>;

/** What only zkSync's service can tell, at the moment of the signature. */
export interface ZksyncPlace {
  accountId: number;
  nonce: number;
}

export interface ZksyncKeys {
  /** The account's own key on zkSync. */
  privateKey: string;
  /** Signs with the key of its Ethereum address. */
  signMessage: (message: string | Uint8Array) => Promise<string>;
}

const makePayment = (
  { type, from, to, token, amount, fee }: ZksyncPayment,
  { accountId, nonce }: ZksyncPlace,
): Transfer | Withdraw => ({
  ...ALWAYS_VALID,
  type,
  accountId,
  from,
  to,
  token: token.id,
  amount,
  fee,
  nonce,
});

/** Fixes the payment before the user confirms it. Refuses amounts that zkSync can't write. */
export function sealZksync(payment: ZksyncPayment): SealedZksyncPayment {
  const { id, address, symbol, decimal } = payment.token;
  serializeTx(makePayment(payment, { accountId: 0, nonce: 0 }));
  return freeze({ ...payment, token: { id, address, symbol, decimal }, kind: 'zksync' }, true);
}

const PUBLIC_KEY_DIGITS = 64;

async function sign<Tx extends ZkTransaction>(tx: Tx, privKey: string) {
  const bytes = hexlify(serializeTx(tx)).slice(2);
  const { signature } = await signWithKeyStore('zksync_sign_musig', { privKey, bytes });
  return {
    ...tx,
    signature: {
      pubKey: signature.slice(0, PUBLIC_KEY_DIGITS),
      signature: signature.slice(PUBLIC_KEY_DIGITS),
    },
  };
}

/** The account's key on zkSync is made of a signature with that of its Ethereum address. */
export async function openZksyncKey(
  chainId: number,
  signMessage: ZksyncKeys['signMessage'],
): Promise<string> {
  const seed = await signMessage(getAccessMessage(chainId));
  return (await callKeyStore('zksync_private_key_from_seed', { seed: seed.slice(2) })).privKey;
}

const toPlainUnits = (amount: string, decimals: number) => {
  const text = formatUnits(amount, decimals);
  return text.includes('.') ? text : `${text}.0`;
};

/** Signs the sealed payment with both keys. */
export async function signZksyncPayment(
  sealed: SealedZksyncPayment,
  place: ZksyncPlace,
  { privateKey, signMessage }: ZksyncKeys,
) {
  const { amount, fee, token } = sealed;
  const tx = makePayment(sealed, place);
  const ethSignature = await signMessage(
    getPaymentMessage(tx, {
      amount: toPlainUnits(amount, token.decimal),
      fee: toPlainUnits(fee, token.decimal),
      symbol: token.symbol,
    }),
  );
  return { tx: await sign(tx, privateKey), ethSignature };
}

/** The price of a key may have gone up since the user has seen it. */
const HIGHEST_RISE = 2;

/** Makes the key the one that signs for the account, paid for as the sealed payment says. */
export async function signZksyncKey(
  { from, token, keyFee }: SealedZksyncPayment,
  { accountId, nonce, fee }: ZksyncPlace & { fee: string },
  { privateKey, signMessage }: ZksyncKeys,
) {
  if (toBN(fee).gt(toBN(keyFee).times(HIGHEST_RISE))) throw new Error('zksync_tx_fee_too_low');
  const { pubKeyHash } = await callKeyStore('zksync_private_key_to_pubkey_hash', { privKey: privateKey });
  const newPkHash = `sync:${pubKeyHash}`;
  const tx: ChangePubKey = {
    ...ALWAYS_VALID,
    type: 'ChangePubKey',
    accountId,
    account: from,
    newPkHash,
    nonce,
    fee,
    feeToken: token.id,
  };
  // Refuses a fee that zkSync can't write before anything is signed.
  serializeTx(tx);
  const ethSignature = await signMessage(getChangePubkeyMessage({ newPkHash, nonce, accountId }));
  const ethAuthData = { type: 'ECDSA', ethSignature, batchHash: `0x${'0'.repeat(64)}` };
  return { tx: { ...(await sign(tx, privateKey)), ethAuthData } };
}
