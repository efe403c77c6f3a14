import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { parseChainIdToNum } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, findByChain, isEos, isEthereum, type WalletChainType } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import { handleMsg } from '@/chains/failures/sendErrors';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { isServedChain } from '@/store/wallets/walletNetwork';
import { formatAmount, type Payment } from '@/wallet/signer/facts/facts';
import { BitcoinCashTx, BitcoinTx, LitecoinTx } from './bitcoin';
import { CosmosTx } from './cosmos';
import { EosTx } from './eos';
import { EthereumTx } from './ethereum';
import { FilecoinTx } from './filecoin';
import { NervosTx } from './nervos';
import type { SendFailure, SendParams, SignedResult, TxSender } from './sendParams';
import { KusamaTx, PolkadotTx } from './substrate';
import { TezosTx } from './tezos';
import { TronTx } from './tron';

/** The only failure that a caller of a send gets. */
export interface SendError {
  /** In the user's language. */
  message: string;
  /** The transaction may have reached the network. */
  isUnknown?: boolean;
  /** The message before its translation. */
  key: string;
}

const senders: Record<WalletChainType, new (payParams: SendParams) => TxSender> = {
  ETHEREUM: EthereumTx,
  BITCOIN: BitcoinTx,
  LITECOIN: LitecoinTx,
  BITCOINCASH: BitcoinCashTx,
  NERVOS: NervosTx,
  EOS: EosTx,
  COSMOS: CosmosTx,
  TRON: TronTx,
  KUSAMA: KusamaTx,
  POLKADOT: PolkadotTx,
  FILECOIN: FilecoinTx,
  TEZOS: TezosTx,
};

/** The user may have changed the network since the signature. */
function checkNetwork({ chainType, chainId, from }: SendParams): void {
  if (isEthereum(chainType) || isServedChain(chainType, chainId, from)) return;
  throw { message: 'network_not_match' } satisfies SendFailure;
}

/** Whose forms give amounts in whole units. */
const wholeUnits: ChainType[] = ['EOS', 'TRON', 'FILECOIN'];

/** As the wallet's own record writes it, which is how the history's pages name the token. */
function toKnownSpelling({ chainType, chainId, from = '' }: SendParams, tokenAddress: string): string {
  const place = { chainType, chainId: parseChainIdToNum(chainId) || chainId, walletAddress: from };
  return selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress }))?.address ?? tokenAddress;
}

/** Whether the record will name the piece of a collection, and how many of it, that was signed. */
function isOfPiece({ nftTxContext }: SendParams, { asset, tokenId, amount }: Payment): boolean {
  if (!nftTxContext?.isNft) return false;
  const { nft, amount: count = '1' } = nftTxContext;
  return (
    isUpperCaseEqual(nft.contractAddress, asset.contract) &&
    toBN(nft.tokenId).eq(toBN(tokenId)) &&
    toBN(count).eq(toBN(amount))
  );
}

/** Payee, token and amount of the record are those that were signed, whatever a form or a page has said. */
function describePayment(payParams: SendParams): SendParams {
  const { chainType, payment } = payParams;
  const coin = findByChain(DEFAULT_TOKEN_LIST, chainType);
  if (!payment || !coin) return payParams;
  const { to, asset, amount, isAll: isPaymentRead } = payment;
  const contractAddress = asset.contract ? toKnownSpelling(payParams, asset.contract) : coin.address;
  if (isEthereum(chainType)) {
    // Pieces of collections have a record of their own form.
    if (payment.tokenId !== undefined) {
      return { ...payParams, isPaymentRead: isPaymentRead && isOfPiece(payParams, payment) };
    }
    // Who is paid by a call of a token stands in its data.
    const { symbol, decimal } = asset;
    return { ...payParams, contractAddress, symbol, decimal: decimal ?? 0, value: amount, isPaymentRead };
  }
  return {
    ...payParams,
    to,
    contractAddress,
    isPaymentRead,
    amount: wholeUnits.includes(chainType) ? formatAmount(asset, amount) : amount,
    // The text of an EOS amount has its places in it.
    decimal: isEos(chainType) ? coin.decimal : (asset.decimal ?? 0),
  };
}

/** Hands a signed transaction to the sender of its chain. */
export class SendDispatcher {
  signedResult: SignedResult;
  payParams: SendParams;

  constructor(signedResult: SignedResult, payParams: SendParams) {
    // EOS has a list of signatures.
    this.signedResult = Object.assign(Array.isArray(signedResult) ? [] : {}, signedResult);
    this.payParams = describePayment(payParams);
  }

  generateTx(payParams: SendParams): TxSender {
    const Sender = findByChain(senders, payParams.chainType);
    if (!Sender) throw new Error('invalid_chainType');
    return new Sender(payParams);
  }

  async send(): Promise<string> {
    const { payParams, signedResult } = this;
    try {
      checkNetwork(payParams);
      return await this.generateTx(payParams).send(signedResult, payParams);
    } catch (error) {
      const { message, isUnknown } = error as SendFailure;
      throw { message: handleMsg(error, payParams.chainType), isUnknown, key: message } satisfies SendError;
    }
  }
}

export const sendSignedTx = (signedResult: SignedResult, payParams: SendParams): Promise<string> =>
  new SendDispatcher(signedResult, payParams).send();
