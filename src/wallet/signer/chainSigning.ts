import type { WalletChainType } from '@/base/chainTypes';
import { checkEos, checkEthereum, checkFields, type InputCheck } from './inputChecks';
import { formatBitcoin, formatEos, formatEthereum, formatFork } from './inputFormats';
import type { TransactionOf } from './requests';
import type { TransactionInputs } from './sealed';

/** How the transactions of a chain type are signed. */
export interface ChainSigning<Chain extends WalletChainType> {
  /** What is checked before the signature. */
  check: InputCheck;
  /** The transaction as key store and device sign it. */
  toInput: (request: TransactionOf<Chain>) => TransactionInputs[Chain];
}

const bitcoinLike = checkFields('from', 'password');

export const chainSigning: { [Chain in WalletChainType]: ChainSigning<Chain> } = {
  ETHEREUM: { check: checkEthereum, toInput: formatEthereum },
  BITCOIN: { check: bitcoinLike, toInput: formatBitcoin },
  LITECOIN: { check: bitcoinLike, toInput: formatFork },
  BITCOINCASH: { check: bitcoinLike, toInput: formatFork },
  EOS: { check: checkEos, toInput: formatEos },
  COSMOS: {
    check: checkFields('from', 'password'),
    toInput: ({ chainId, sequence, accountNumber, fee, msgs, memo }): TransactionInputs['COSMOS'] => ({
      chainId: String(chainId),
      sequence,
      accountNumber,
      fee,
      msgs,
      memo,
    }),
  },
  TRON: {
    check: checkFields('password'),
    toInput: ({ rawTx }): TransactionInputs['TRON'] => ({ rawData: rawTx.raw_data_hex }),
  },
  NERVOS: { check: checkFields('password'), toInput: ({ input }) => input },
  KUSAMA: { check: checkFields('from', 'password'), toInput: ({ input }) => input },
  POLKADOT: { check: checkFields('from', 'password'), toInput: ({ input }) => input },
  FILECOIN: { check: checkFields(), toInput: ({ input }) => input },
  TEZOS: {
    check: checkFields(),
    toInput: ({ operationBytes }): TransactionInputs['TEZOS'] => ({ rawData: operationBytes }),
  },
};
