import { formatUnits, getBytes } from 'ethers';
import { REJECTED, UnknownOutcome } from '@/features/Zksync/failures';
import { delay } from '@/services/tasks/tasks';
import {
  ALWAYS_VALID,
  type ChangePubKey,
  getAccessMessage,
  getChangePubkeyMessage,
  getPaymentMessage,
  getTxHash,
  serializeTx,
  type Transfer,
  type Withdraw,
  type ZkTransaction,
} from './encoding';
import { type FeeKind, ServiceRefusal, type SyncProvider } from './provider';
import { zksyncCrypto } from './zksyncCrypto';

/** Signs with the account's Ethereum key. */
export interface MessageSigner {
  signMessage: (message: string | Uint8Array) => Promise<string>;
}

export interface SubmittedTx {
  txHash: string;
  /** Resolves once zkSync has committed the transaction. */
  awaitReceipt: () => Promise<void>;
}

export interface ZkPayment {
  to: string;
  /** The token's symbol or address. */
  token: string;
  /** In base units, as the fee. */
  amount: string;
  fee: string;
  nonce?: number;
}

const NO_KEY = `sync:${'0'.repeat(40)}`;
const POLL_MS = 1000;
const MAX_LOST_POLLS = 10;

/** A single lost answer says nothing about the transaction. */
async function awaitReceipt(provider: SyncProvider, hash: string): Promise<void> {
  for (let lost = 0; ; ) {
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
}

const toPlainUnits = (amount: string, decimals: number) => {
  const text = formatUnits(amount, decimals);
  return text.includes('.') ? text : `${text}.0`;
};

/** An account on zkSync. Its layer 2 key is made with the first payment and stays in here. */
export function createZkWallet(
  address: string,
  chainId: number,
  provider: SyncProvider,
  ethSigner: MessageSigner,
) {
  let privateKey: string | undefined;

  const getAccountState = () => provider.getState(address);
  const getFee = (kind: FeeKind, to: string, token: string) => provider.getTransactionFee(kind, to, token);

  async function createSigner(): Promise<void> {
    if (privateKey) return;
    const signature = await ethSigner.signMessage(getAccessMessage(chainId));
    privateKey = await zksyncCrypto.privateKeyFromSeed(getBytes(signature));
  }

  async function getKnownAccount() {
    const { id, committed } = await getAccountState();
    if (id === undefined) throw new Error('Account does not exist in the zkSync network');
    return { accountId: id, nonce: committed.nonce };
  }

  /** Once the transaction has left, only the service's own answer tells what became of it. */
  async function submit(tx: ZkTransaction, ethSignature: string | null, isFast = false) {
    if (!privateKey) throw new Error('unknown_error');
    const signature = await zksyncCrypto.signTransactionBytes(privateKey, serializeTx(tx));
    const txHash = getTxHash(tx);
    const proof = ethSignature && { type: 'EthereumSignature', signature: ethSignature };
    await provider.submitTx({ ...tx, signature }, proof || null, isFast).catch((error) => {
      throw error instanceof ServiceRefusal ? error : new UnknownOutcome(error);
    });
    return { txHash, awaitReceipt: () => awaitReceipt(provider, txHash) } satisfies SubmittedTx;
  }

  async function pay(type: 'Transfer' | 'Withdraw', payment: ZkPayment, isFast?: boolean) {
    const { to, amount, fee } = payment;
    const token = provider.findToken(payment.token);
    const { accountId, nonce } = await getKnownAccount();
    const tx: Transfer | Withdraw = {
      ...ALWAYS_VALID,
      type,
      accountId,
      from: address,
      to,
      token: token.id,
      amount,
      fee,
      nonce: payment.nonce ?? nonce,
    };
    // Refuses amounts that zkSync can't write before anything is signed.
    serializeTx(tx);
    const message = getPaymentMessage(tx, {
      amount: toPlainUnits(amount, token.decimals),
      fee: toPlainUnits(fee, token.decimals),
      symbol: token.symbol,
    });
    return submit(tx, await ethSigner.signMessage(message), isFast);
  }

  return {
    provider,
    getAccountState,
    getFee,
    createSigner,
    isSigningKeySet: async () => (await getAccountState()).committed.pubKeyHash !== NO_KEY,
    /** In base units, "0" without any. */
    async getBalance(token: string): Promise<string> {
      const { symbol } = provider.findToken(token);
      return (await getAccountState()).committed.balances[symbol] ?? '0';
    },

    async setSigningKey(feeToken: string): Promise<SubmittedTx> {
      await createSigner();
      const { accountId, nonce } = await getKnownAccount();
      const { totalFee } = await getFee({ ChangePubKey: 'ECDSA' }, address, feeToken);
      const newPkHash = await zksyncCrypto.privateKeyToPubKeyHash(privateKey ?? '');
      const ethSignature = await ethSigner.signMessage(
        getChangePubkeyMessage({ newPkHash, nonce, accountId }),
      );
      const tx: ChangePubKey = {
        ...ALWAYS_VALID,
        type: 'ChangePubKey',
        accountId,
        account: address,
        newPkHash,
        nonce,
        fee: totalFee,
        feeToken: provider.findToken(feeToken).id,
      };
      const ethAuthData = { type: 'ECDSA', ethSignature, batchHash: `0x${'0'.repeat(64)}` };
      return submit({ ...tx, ethAuthData } as ChangePubKey, null);
    },

    transfer: (payment: ZkPayment) => pay('Transfer', payment),
    withdraw: ({ isFast, ...payment }: ZkPayment & { isFast: boolean }) => pay('Withdraw', payment, isFast),
  };
}

export type ZkWallet = ReturnType<typeof createZkWallet>;
