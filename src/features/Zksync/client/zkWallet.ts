import { getTxHash, type ZkTransaction } from '@/chains/zksync/encoding';
import { REJECTED, UnknownOutcome } from '@/features/Zksync/failures';
import { delay } from '@/services/tasks/tasks';
import {
  openZksyncKey,
  type SealedZksyncPayment,
  signZksyncKey,
  signZksyncPayment,
  type ZksyncKeys,
} from '@/wallet/signer/zksync';
import { type FeeKind, ServiceRefusal, type SyncProvider } from './provider';

export interface SubmittedTx {
  txHash: string;
  /** Resolves once zkSync has committed the transaction, and rejects when it hasn't within a minute. */
  awaitReceipt: () => Promise<void>;
}

const NO_KEY = `sync:${'0'.repeat(40)}`;
const POLL_MS = 1000;
const MAX_LOST_POLLS = 10;
/** The user can do nothing else meanwhile. */
const RECEIPT_LIMIT_MS = 60_000;

/** A single lost answer says nothing about the transaction. */
async function awaitReceipt(provider: SyncProvider, hash: string): Promise<void> {
  let isOver = false;
  const poll = async () => {
    for (let lost = 0; !isOver; ) {
      const receipt = await provider.getTxReceipt(hash).catch((error) => {
        lost += 1;
        if (lost >= MAX_LOST_POLLS) throw error;
      });
      if (receipt?.executed) {
        if (receipt.success === false) throw new Error(REJECTED + (receipt.failReason ?? ''));
        return;
      }
      await delay(POLL_MS);
    }
  };
  const giveUp = async () => {
    await delay(RECEIPT_LIMIT_MS);
    throw new Error('zksync_unavailable');
  };
  return Promise.race([poll(), giveUp()]).finally(() => {
    isOver = true;
  });
}

/** An account on zkSync. Its layer 2 key is made with the first payment and stays in here. */
export function createZkWallet(
  address: string,
  chainId: number,
  provider: SyncProvider,
  { signMessage }: Pick<ZksyncKeys, 'signMessage'>,
) {
  let privateKey: string | undefined;

  const getAccountState = () => provider.getState(address);
  const getFee = (kind: FeeKind, to: string, token: string) => provider.getTransactionFee(kind, to, token);

  async function openKeys(): Promise<ZksyncKeys> {
    privateKey ??= await openZksyncKey(chainId, signMessage);
    return { privateKey, signMessage };
  }

  async function getPlace() {
    const { id, committed } = await getAccountState();
    if (id === undefined) throw new Error('Account does not exist in the zkSync network');
    return { accountId: id, nonce: committed.nonce };
  }

  /** Once the transaction has left, only the service's own answer tells what became of it. */
  async function submit(tx: ZkTransaction, ethSignature: string | null, isFast = false) {
    const txHash = getTxHash(tx);
    const proof = ethSignature === null ? null : { type: 'EthereumSignature', signature: ethSignature };
    await provider.submitTx(tx, proof, isFast).catch((error) => {
      throw error instanceof ServiceRefusal ? error : new UnknownOutcome(error);
    });
    return { txHash, awaitReceipt: () => awaitReceipt(provider, txHash) } satisfies SubmittedTx;
  }

  return {
    provider,
    getAccountState,
    getFee,
    isSigningKeySet: async () => (await getAccountState()).committed.pubKeyHash !== NO_KEY,
    /** In base units, "0" without any. */
    async getBalance(token: string): Promise<string> {
      const { symbol } = provider.findToken(token);
      return (await getAccountState()).committed.balances[symbol] ?? '0';
    },

    /** Gives the account the signing key that the payment needs; answers with the payment's nonce, too. */
    async setSigningKey(payment: SealedZksyncPayment): Promise<SubmittedTx & { nextNonce: number }> {
      const keys = await openKeys();
      const place = await getPlace();
      const { totalFee } = await getFee({ ChangePubKey: 'ECDSA' }, address, payment.token.address);
      const { tx } = await signZksyncKey(payment, { ...place, fee: totalFee }, keys);
      return { ...(await submit(tx, null)), nextNonce: place.nonce + 1 };
    },

    /** A new signing key has told the nonce already. */
    async pay(payment: SealedZksyncPayment, isFast = false, nonce?: number): Promise<SubmittedTx> {
      const keys = await openKeys();
      const place = await getPlace();
      const signed = await signZksyncPayment(payment, { ...place, nonce: nonce ?? place.nonce }, keys);
      return submit(signed.tx, signed.ethSignature, isFast);
    },
  };
}

export type ZkWallet = ReturnType<typeof createZkWallet>;
