import type { SigningTask } from '@/features/SignFlow/flowTypes';
import type { SealedMessageOf, SealedTransactionOf } from '@/wallet/signer/sealed';
import { signByMode, signHW } from '@/wallet/signer/signer';

/** The approval's signature is the signer's own; there is none without an approval. */
export interface ApproveAndSwapResult {
  approveTx: unknown;
  orderTx: { sign: unknown };
}

interface Sealed {
  approveTx: SealedTransactionOf<'ETHEREUM'> | null;
  orderTx: SealedMessageOf<'ETHEREUM'>;
}

const toOrder = (signature: unknown) => ({ sign: (signature as { sign: unknown }).sign });

/** Signs an order together with the allowance that it needs. */
export const signApproveAndSwap = ({
  approveTx,
  orderTx,
}: Sealed): Pick<SigningTask, 'sign' | 'signOnDevice'> => ({
  async sign(authentication): Promise<ApproveAndSwapResult> {
    const [approval, order] = await Promise.all([
      approveTx && signByMode(approveTx, authentication),
      signByMode(orderTx, authentication),
    ]);
    return { approveTx: approval, orderTx: toOrder(order) };
  },
  /** The user confirms one after the other. */
  async signOnDevice(place): Promise<ApproveAndSwapResult> {
    const approval = approveTx && (await signHW(approveTx, place));
    return { approveTx: approval, orderTx: toOrder(await signHW(orderTx, place)) };
  },
});
