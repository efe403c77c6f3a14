import type { WalletChainType } from '@/base/chainTypes';
import type { SealedOf, SealedTransactionOf } from '@/wallet/signer/sealed';
import { readBitcoinFamily, readFilecoin } from './coins';
import { readCosmos } from './cosmos';
import { readEos } from './eos';
import { readEthereum } from './ethereum';
import type { Facts } from './facts';
import { readMessage } from './messages';
import { readNervos } from './nervos';
import { type Answers, askNobody, type FactSource, readWith, type Told } from './source';
import { readSubstrate } from './substrate';
import { readTezos } from './tezos';
import { readTron } from './tron';

type Reader<Chain extends WalletChainType> = (
  sealed: SealedTransactionOf<Chain>,
  source: FactSource,
) => Facts;

const readers: { [Chain in WalletChainType]: Reader<Chain> } = {
  ETHEREUM: readEthereum,
  BITCOIN: readBitcoinFamily,
  LITECOIN: readBitcoinFamily,
  BITCOINCASH: readBitcoinFamily,
  EOS: readEos,
  COSMOS: readCosmos,
  TRON: readTron,
  NERVOS: readNervos,
  KUSAMA: readSubstrate,
  POLKADOT: readSubstrate,
  FILECOIN: readFilecoin,
  TEZOS: readTezos,
};

const readTransaction = <Chain extends WalletChainType>(
  sealed: SealedTransactionOf<Chain>,
  source: FactSource,
): Facts => readers[sealed.chainType](sealed, source);

const read = (sealed: SealedOf, source: FactSource): Facts =>
  sealed.kind === 'transaction' ? readTransaction(sealed, source) : readMessage(sealed, source);

/**
 * What the sealed request does. Answers at once unless the chain has to be asked for names first; `answers` keeps
 * what it has said, so that a new fee or nonce asks nobody again. Throws where the request contradicts itself.
 */
export const readFacts = (sealed: SealedOf, answers: Answers = new Map()): Facts | Promise<Facts> =>
  readWith((source) => read(sealed, source), answers);

/** The same on a phone that signs offline: a token that it doesn't know has the name that the code gives. */
export const readFactsOffline = (sealed: SealedOf, told?: Told): Facts =>
  read(sealed, { ask: askNobody, told });
