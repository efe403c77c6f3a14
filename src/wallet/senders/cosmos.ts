import { toBN } from '@/app/base/math';
import { genAssetTokenId } from '@/app/models/ids';
import { broadcastTx, type CosmosSigned, genTxHash } from '@/chains/cosmos/transactions';
import { selectAssetTokenById } from '@/wallet/tokens/tokenSelectors';
import { type Tx, TxStatus } from '@/wallet/transactions/transactions';
import { resend, sendOrWarn } from './broadcast';
import { reportSend } from './report';
import { matchCosmosSendMsg } from './sendErrors';
import type { ResendingSender, SendParams, SignedResult } from './sendParams';
import { getExactTimestamp, keepRow } from './sentRows';

const DECIMALS = 6;

/** A row that names its coin as the wallet does. */
export function makeTokenRow(txHash: string, params: SendParams): Tx {
  const { chainType, chainId, from = '', contractAddress = '' } = params;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: contractAddress }),
  );
  return {
    chainType,
    address: from,
    counterparty: params.to,
    contractAddress,
    direction: 'SEND',
    txHash,
    status: TxStatus.PENDING,
    timestamp: getExactTimestamp(),
    decimal: params.decimal ?? DECIMALS,
    symbol: token?.symbol,
    unit: token?.unit,
    blockNumber: -1,
    chainId,
    rowId: -1,
  };
}

function readFailure(rawLog: string): unknown {
  try {
    return JSON.parse(rawLog);
  } catch {
    return new Error(rawLog);
  }
}

async function broadcast(signed: CosmosSigned): Promise<string> {
  const { txhash, raw_log } = await broadcastTx(signed);
  if (raw_log) throw readFailure(raw_log);
  return txhash;
}

export class CosmosTx implements ResendingSender {
  txParams: SendParams;
  currentResendCount = 0;
  maxResendCount = 2;

  constructor(payParams: SendParams) {
    this.txParams = { ...payParams };
  }

  async send(signedResult: SignedResult, payParams: SendParams): Promise<string> {
    const signed = signedResult as unknown as CosmosSigned;
    return sendOrWarn({
      sender: this,
      signedResult,
      payParams,
      hash: genTxHash(signed),
      run: () => broadcast(signed),
      match: matchCosmosSendMsg,
    });
  }

  reSend(signedResult: SignedResult, payParams: SendParams): Promise<void> {
    return resend(this, signedResult, payParams);
  }

  async insertToModel(hash: string) {
    const { noLocalTx, amount, memo, fee, msgs, rawSignParams } = this.txParams;
    if (noLocalTx) return undefined;
    return keepRow({
      ...makeTokenRow(hash, this.txParams),
      amount: toBN(amount).toFixed(),
      memo,
      // The chain's own record of coins and gas.
      fee: fee as string,
      msgType: msgs?.[0]?.typeUrl,
      rawSignParams,
    });
  }

  log(hash: string, payParams: SendParams) {
    return reportSend(hash, payParams);
  }
}
