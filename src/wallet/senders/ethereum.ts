import { getReceiver } from '@/base/addresses/addresses';
import { isEthereumTransactionNeedUpgrade, parseCaip2FromVelmora, parseChainIdToNum } from '@/base/caip2';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { formatTokenFee } from '@/base/format/fees';
import { type Numeric, toBN } from '@/base/math';
import { addHexPrefix, generateTxHashBySignature } from '@/chains/ethereum/callData';
import type { EthereumOperations } from '@/chains/ethereum/client';
import { matchEthSendMsg, reportTransactionErrorToSentry } from '@/chains/failures/sendErrors';
import { formatFeeRange, isEIP1559Tx } from '@/chains/fees/eip1559';
import { formatPendingTx, submitTx } from '@/services/api/walletApi';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { dispatch } from '@/store/storeAccessor';
import type { NftTxContext } from '@/store/transactions/historyTx';
import { type HistoryTx, TokenType, TxDirection, TxType } from '@/store/transactions/historyTx';
import { isErrorMatchReplaced } from '@/store/transactions/nonce';
import { TxStatus } from '@/store/transactions/statuses';
import { updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { broadcastTracked } from './broadcast';
import { getNodeOf, isHeldBy } from './ethereumNode';
import { keepRefused } from './refusedPayments';
import { reportTx } from './report';
import type { SendFailure, SendParams, SignedResult, TxSender } from './sendParams';
import { getExactTimestamp, keepRow } from './sentRows';

const { ETHEREUM } = chainTypes;

/** What a pending record is made of: the send itself or an older record of it. */
export interface PendingFields extends Partial<Omit<SendParams, 'rawTx'>>, Pick<Tx, 'rawTx'> {
  txHash: string;
  status?: string;
  direction?: Tx['direction'];
  timestamp?: number;
  /** The record is older than the app's present form of records and keeps its time. */
  isMigrate?: boolean;
}

const toAmount = (value: Numeric): string | undefined => {
  const amount = toBN(value);
  return amount.isFinite() ? amount.toFixed() : undefined;
};

const toCaip2 = ({ chainId }: Pick<SendParams, 'chainId'>) =>
  parseCaip2FromVelmora({ chainId, chainType: ETHEREUM }) ?? '';

const isServed = (params: Pick<SendParams, 'chainId'>) => isEthereumTransactionNeedUpgrade(toCaip2(params));

const getBaseFee = ({ chainId }: SendParams) => selectFeeGearsByChain(ETHEREUM, chainId ?? '')?.baseFeePerGas;

const getNft = ({ nftTxContext }: PendingFields) => (nftTxContext?.isNft ? nftTxContext : undefined);

const getTarget = (fields: PendingFields) =>
  getReceiver({
    to: fields.to ?? '',
    data: fields.data,
    chainType: ETHEREUM,
    nonStandNFTInfo: getNft(fields)?.nonStandNFTInfo,
  });

/** An NFT moves as a token with an id. */
function describeNft({ nft, nftContract, amount }: NftTxContext, counterparty: string) {
  const { contractAddress, tokenId, contentType, contentUri, imageUri, name } = nft;
  const { logoUrl, symbol, ercType } = nftContract;
  const item = { contentType, contentUri, id: tokenId, imageUri, name, tokenType: ercType };
  return {
    tokenFlow: [{ amount, counterparty, direction: TxDirection.OUT, token: contractAddress, value: tokenId }],
    tokenInfo: [
      {
        address: contractAddress,
        decimal: 0,
        logoUrl,
        symbol,
        tokenType: TokenType.ERC1155,
        tokenIdList: [item],
      },
    ],
  };
}

/** What the server may add to a record. What was signed, and how it stands, the app knows itself. */
type ServerAnswer = Pick<HistoryTx, 'addressInfo'>;

const submit = (fields: PendingFields): Promise<ServerAnswer> => {
  const { txHash, from = '', rawTx, memo, referrer = 'app', speed } = fields;
  const caip2 = toCaip2(fields);
  return submitTx([{ txHash, from, caip2, rawTx, memo, referral: referrer, feeGear: speed }]).then(
    (answer) => (Array.isArray(answer?.addressInfo) ? { addressInfo: answer.addressInfo } : {}),
    () => ({}),
  );
};

/** The record in the shape of the wallet server's history, with what the server has answered to it. */
function makePendingTx(fields: PendingFields, answer: ServerAnswer = {}): Tx {
  const record = formatPendingTx({
    txHash: fields.txHash,
    from: fields.from ?? '',
    target: getTarget(fields),
    token: fields.contractAddress ?? ADDRESS_ETH,
    nonce: fields.nonce === undefined ? undefined : Number(fields.nonce),
    gas: toAmount(fields.gas),
    gasPrice: toAmount(fields.gasPrice),
    timestamp: (fields.isMigrate && fields.timestamp) || getExactTimestamp(),
    value: toAmount(fields.value),
    symbol: fields.symbol,
    decimal: fields.decimal,
    txType: TxType.SEND,
    memo: fields.memo,
    caip2: toCaip2(fields),
    status: fields.status,
    chainType: ETHEREUM,
    chainId: fields.chainId,
    rawSignParams: fields.rawSignParams,
    addressInfo: answer.addressInfo,
    fee: fields.fee as string | undefined,
    direction: fields.direction,
    rawTx: fields.rawTx,
  });
  const nft = getNft(fields);
  return {
    ...record,
    ...(nft && { ...describeNft(nft, getTarget(fields)), nftTxContext: nft }),
    isPaymentRead: fields.isPaymentRead,
    isLocal: true,
  };
}

/** Tells the wallet server of a send and resolves with the record that stands for it in the history. */
export const createPendingTx = async (fields: PendingFields): Promise<Tx> =>
  makePendingTx(fields, await submit(fields));

/** The sender of every EVM network. */
export class EthereumTx implements TxSender<'ETHEREUM'> {
  txParams: SendParams;

  constructor(payParams: SendParams) {
    const { chainId } = payParams;
    // Pages name their chain in hexadecimal; records have it as the networks do.
    this.txParams = { ...payParams, chainId: parseChainIdToNum(chainId) || chainId };
  }

  async send(signedResult: SignedResult<'ETHEREUM'>, payParams: SendParams): Promise<string> {
    const node = getNodeOf({ chainId: this.txParams.chainId });
    const rawTx = addHexPrefix(signedResult.sign);
    const hash = signedResult.hash || generateTxHashBySignature(rawTx);
    this.txParams.rawTx = rawTx;

    const row = this.makeAnyRow(hash);
    const id = await broadcastTracked(row, () => this.isTaken(node, rawTx, row));
    // The payment is made: its sender doesn't wait for the backend's records.
    if (isServed(this.txParams)) void this.submit(id, hash);
    else void this.log(hash, payParams);
    return hash;
  }

  private makeAnyRow = (hash: string): Tx =>
    isServed(this.txParams) ? makePendingTx(this.getPendingFields(hash)) : this.makeRow(hash);

  /** Tells the wallet server of the transaction and stores what it answers. */
  private async submit(id: string, hash: string): Promise<void> {
    const { addressInfo } = await submit(this.getPendingFields(hash));
    if (addressInfo) dispatch(updateTx({ addressInfo, id }));
  }

  /** False when nobody knows: trackers then send the transaction again. Rejects when the node has refused it. */
  private async isTaken(node: EthereumOperations, rawTx: string, row: Tx): Promise<boolean> {
    const hash = row.txHash;
    try {
      return Boolean(await node.sendRawTransaction(rawTx));
    } catch (error) {
      const matched = matchEthSendMsg(error);
      if (matched.imported) return true;
      // A connection can also break after the node has read the transaction.
      let isUnknown = matched.isUnknown || matched.message === 'invalid_connection';
      if (!isUnknown) {
        // A request that has arrived twice is refused the second time, at worst since its nonce is taken.
        const isHeld = await isHeldBy(node, hash);
        if (isHeld) return true;
        isUnknown = isHeld === undefined && isErrorMatchReplaced(matched);
      }
      reportTransactionErrorToSentry(matched.message, { sign: rawTx, hash }, this.txParams);
      this.txParams.maybeUnsubmit = isUnknown;
      if (isUnknown) return false;
      await keepRefused(row);
      throw { scope: 'server', ...matched, hash } satisfies SendFailure;
    }
  }

  private getStatus = () => (this.txParams.maybeUnsubmit ? TxStatus.UNSUBMIT : TxStatus.PENDING);

  private getPendingFields = (txHash: string): PendingFields => ({
    ...this.txParams,
    fee: this.getFeeText(),
    txHash,
    direction: 'SEND',
    status: this.getStatus(),
  });

  private getFeeText(): string {
    const { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas, feeToken } = this.txParams;
    const { symbol = 'ETH', decimal = 18, price = 0 } = feeToken ?? {};
    if (!isEIP1559Tx(this.txParams)) return formatTokenFee({ gas, feePerGas: gasPrice, decimal, symbol });
    const baseFeePerGas = getBaseFee(this.txParams);
    const rates = { baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas };
    return formatFeeRange({ gas, ...rates, decimal, symbol, price, fiatSymbol: '' }).tokenFee;
  }

  private makeRow(txHash: string): Tx {
    const {
      from,
      to = '',
      data,
      gas,
      gasPrice,
      type,
      maxFeePerGas,
      maxPriorityFeePerGas,
      fee,
      ...params
    } = this.txParams;
    const isEIP1559 = isEIP1559Tx(this.txParams);
    const rates = isEIP1559
      ? { maxFeePerGas, maxPriorityFeePerGas, baseFeePerGas: getBaseFee(this.txParams) }
      : { gasPrice };
    return {
      chainType: ETHEREUM,
      address: from,
      counterparty: getReceiver({ to, data, chainType: ETHEREUM }),
      contractAddress: params.contractAddress,
      direction: 'SEND',
      txHash,
      status: this.getStatus(),
      timestamp: getExactTimestamp(),
      memo: params.memo,
      chainId: params.chainId,
      nonce: params.nonce,
      decimal: params.decimal,
      symbol: params.symbol,
      data,
      amount: toAmount(params.value),
      fee: fee ?? toAmount(toBN(gas).times(toBN(isEIP1559 ? maxFeePerGas : gasPrice))),
      blockNumber: -1,
      rawSignParams: params.rawSignParams,
      rawTx: params.rawTx,
      isPaymentRead: params.isPaymentRead,
      ext: JSON.stringify({ gas, type, ...rates }),
    };
  }

  /** Records a transaction that the caller has sent. */
  async insertToModel(hash: string) {
    const row = await keepRow(this.makeAnyRow(hash));
    if (isServed(this.txParams)) await this.submit(row.id, hash);
    return row;
  }

  log(txHash: string, payParams: SendParams) {
    const { referrer = 'app', from, to, memo, value, contractAddress, nonce, speed, gas, type } = payParams;
    const toNumber = (amount: Numeric) => Number(amount ?? 0);
    const { maxFeePerGas, maxPriorityFeePerGas, gasPrice } = payParams;
    return reportTx(ETHEREUM, {
      referrer,
      txHash,
      from,
      to,
      memo,
      amount: value,
      contractAddress,
      nonce: toNumber(nonce),
      speed: speed ?? null,
      gas: toNumber(gas),
      type,
      chainId: String(payParams.chainId),
      ...(isEIP1559Tx(payParams)
        ? {
            maxFeePerGas: toNumber(maxFeePerGas),
            maxPriorityFeePerGas: toNumber(maxPriorityFeePerGas),
          }
        : { gasPrice: toNumber(gasPrice) }),
    });
  }
}
