import { toChecksumAddress } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { formatTokenFee } from '@/base/format/fees';
import { walletAPI } from '@/native/bridges/legacy';
import { signMessage, signTransaction } from '@/wallet/hardware/torvi';
import type { HWDisplayTexts } from '@/wallet/signer/deviceTexts';
import type { Signature } from '@/wallet/signer/signer';
import { formatHWSignMsgInput, formatHWSignTxInput, formatSignParams } from '@/wallet/signer/signInput';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import { type PreviewParams, type SignParams, signModes } from '@/wallet/signRequest/signRequest';

type Items = SignParams & ApproveAndSwap;

/** The approval's signature is the signer's own; there is none without an approval. */
export interface ApproveAndSwapResult {
  approveTx: Signature;
  orderTx: { sign: unknown };
}

const NO_TEXTS: HWDisplayTexts = { payment: '', receiver: '', sender: '', fee: '' };

/** Signs both with a key of this phone. */
export async function signApproveAndSwap(
  _signMode: string,
  signParams: SignParams,
): Promise<ApproveAndSwapResult> {
  const { approveTx, orderTx, password, derivedKey } = signParams as Items;
  const authentication = { password, derivedKey };
  const approval =
    approveTx && formatSignParams(signModes.onlineTransaction, { ...approveTx, ...authentication });
  const order = formatSignParams(signModes.onlinePersonalSign, {
    ...orderTx,
    ...authentication,
    id: orderTx.fileId,
  });
  const [approveResult, sign] = await Promise.all([
    approval ? walletAPI.signTransaction(approval) : null,
    walletAPI.personalSign(order as Parameters<typeof walletAPI.personalSign>[0]),
  ]);
  return { approveTx: approveResult, orderTx: { sign } };
}

/** What the hardware wallet shows for each of the two. */
export function formatHWSignPreviewParams(
  { approveTx }: ApproveAndSwap,
  previewParams: PreviewParams,
): Record<keyof ApproveAndSwap, HWDisplayTexts> {
  const { inputTokenAmount, inputTokenSymbol, outputTokenAmount, outputTokenSymbol } = previewParams;
  const { symbol, decimal } = DEFAULT_TOKEN_LIST.ETHEREUM;
  const sender = toChecksumAddress(previewParams.from, 'ETHEREUM') ?? '';
  return {
    approveTx: approveTx
      ? {
          payment: `approve ${previewParams.approveTokenSymbol} allowance`,
          receiver: approveTx.to ?? '',
          sender,
          fee: formatTokenFee({ gas: approveTx.gas, feePerGas: approveTx.gasPrice, decimal, symbol }),
        }
      : NO_TEXTS,
    orderTx: {
      ...NO_TEXTS,
      payment: `${inputTokenAmount} ${inputTokenSymbol} to ${outputTokenAmount} ${outputTokenSymbol}`,
      sender,
    },
  };
}

/** Signs both on the hardware wallet, where the user confirms one after the other. */
export async function signHW(
  _signMode: string,
  signParams: SignParams,
  previewParams: PreviewParams,
): Promise<ApproveAndSwapResult> {
  const { approveTx, orderTx } = signParams as Items;
  const place = {
    chainType: signParams.chainType,
    path: String(signParams.path),
    network: signParams.network as string,
  };
  const texts = formatHWSignPreviewParams({ approveTx, orderTx }, previewParams);
  const approval =
    approveTx &&
    (await signTransaction({
      ...place,
      ...texts.approveTx,
      input: formatHWSignTxInput(approveTx, texts.approveTx),
    }));
  const { sign } = (await signMessage({
    ...place,
    ...texts.orderTx,
    input: formatHWSignMsgInput(orderTx),
  })) as { sign: unknown };
  return { approveTx: approval ?? null, orderTx: { sign } };
}
