/*
 * Builds the senders of Bitcoin, Litecoin and Bitcoin Cash from one class factory, which differ
 * only in chain type, unit and the fields kept in the row. A send broadcasts through the chain's
 * client and then stores how far the change addresses are used. A resend first has a check that
 * looks the transaction up by the same hash.
 */
import type { ChainType } from '@/base/chainTypes';
import type { RawTransaction } from '@/chains/bitcoin/family';
import { generateTxHashBySignature } from '@/chains/bitcoin/helpers';
import { chainClients } from '@/chains/chainClients';
import { matchBtcSendMsg } from '@/chains/failures/sendErrors';
import { genWalletId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { resend, sendWithRetries } from './broadcast';
import { makeCoinRow } from './makeRows';
import { ResendingSender } from './ResendingSender';
import { reportSend } from './report';
import type { SendParams, SignedResult } from './sendParams';
import { keepRow } from './sentRows';

interface Chain {
  chainType: Extract<ChainType, 'BITCOIN' | 'LITECOIN' | 'BITCOINCASH'>;
  unit: string;
  /** Fields of the send that the row keeps. */
  kept: (keyof SendParams)[];
}

/** From here on the wallet knows by itself where its change lies. */
function keepInternalUsed({ chainType, from = '', rawSignParams }: SendParams): void {
  const wallet = selectWalletById(genWalletId(chainType, from));
  const signed = Number(rawSignParams?.internalUsed);
  // The count only goes up: with 3 stored, a signed 5 is saved and a signed 2 is not. A missing
  // value becomes NaN, which compares as false, so nothing is written.
  if (wallet && signed > (wallet.internalUsed ?? 0)) {
    dispatch(updateWallet({ id: wallet.id, internalUsed: signed }));
  }
}

const makeSender = ({ chainType, unit, kept }: Chain) =>
  class extends ResendingSender<Chain['chainType']> {
    async send(signedResult: SignedResult<Chain['chainType']>, payParams: SendParams): Promise<string> {
      const signed = signedResult.sign;
      const txHash = await sendWithRetries({
        sender: this,
        signedResult,
        payParams,
        hash: signedResult.hash || generateTxHashBySignature(signed),
        run: () => chainClients[chainType].sendRawTransaction(signed),
        match: matchBtcSendMsg,
      });
      // Reached only once the broadcast has succeeded; a failed send throws above and leaves the
      // wallet's count alone.
      keepInternalUsed(payParams);
      return txHash;
    }

    reSend(signedResult: SignedResult<Chain['chainType']>, payParams: SendParams): Promise<void> {
      // Derived just as in `send`, so both look for the same transaction when the signer gave no
      // hash.
      const hash = signedResult.hash || generateTxHashBySignature(signedResult.sign);
      return resend(this, signedResult, payParams, async () => {
        const found: RawTransaction = await chainClients[chainType].getRawTransaction(
          hash,
          payParams.contractAddress,
        );
        // With witnesses, a node's `hash` is another one than the id.
        return [found.txid, found.hash].includes(hash);
      });
    }

    insertToModel(hash: string) {
      // Read from the copy made in the constructor. These fields are spread last, so they win over
      // those of the same name in the coin row.
      const fields = kept.map((name) => [name, this.txParams[name]]);
      return keepRow({ ...makeCoinRow(hash, this.txParams, unit), ...Object.fromEntries(fields) });
    }

    log(hash: string, payParams: SendParams) {
      return reportSend(hash, payParams);
    }
  };

/**
 * Unlike the other two, Bitcoin's row doesn't take over `changeAddress` from the send.
 */
export const BitcoinTx = makeSender({ chainType: 'BITCOIN', unit: 'btc', kept: ['feeSize', 'feePrice'] });
export const LitecoinTx = makeSender({
  chainType: 'LITECOIN',
  unit: 'ltc',
  kept: ['changeAddress', 'feeSize', 'feePrice'],
});
export const BitcoinCashTx = makeSender({
  chainType: 'BITCOINCASH',
  unit: 'bch',
  kept: ['changeAddress', 'feeSize', 'feePrice'],
});
