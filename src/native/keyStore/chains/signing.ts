import { signBitcoinTransaction } from './bitcoin';
import { signCosmosTransaction } from './cosmos';
import { withPrivateKey } from './derivation';
import { signEosMessage, signEosTransaction } from './eos';
import { signEthereumMessage, signEthereumTransaction } from './ethereum';
import { signFilecoinMessage } from './filecoin';
import { signNervosTransaction } from './nervos';
import { signSubstrateTransaction } from './substrate';
import { signTezosTransaction } from './tezos';
import { signTronMessage, signTronTransaction } from './tron';
import type {
  Account,
  ChainKey,
  KeySource,
  MessageInputs,
  SigningChainType,
  TxInputs,
  TxOutputs,
} from './types';

type Signer<Input, Output> = (source: KeySource, account: Account, input: Input) => Output;

/** For the chains whose accounts have a single key. */
const withKey =
  <Input, Output>(sign: (key: ChainKey, input: Input, account: Account) => Output): Signer<Input, Output> =>
  (source, account, input) =>
    withPrivateKey(source, account, (privateKey) =>
      sign({ curve: account.curve, privateKey }, input, account),
    );

const transactionSigners: { [Chain in SigningChainType]: Signer<TxInputs[Chain], TxOutputs[Chain]> } = {
  BITCOIN: signBitcoinTransaction,
  LITECOIN: signBitcoinTransaction,
  BITCOINCASH: signBitcoinTransaction,
  ETHEREUM: withKey(({ privateKey }, input) => signEthereumTransaction(privateKey, input)),
  EOS: (source, account, input) => signEosTransaction([source], account, input),
  COSMOS: withKey(({ privateKey }, input) => signCosmosTransaction(privateKey, input)),
  TRON: withKey(({ privateKey }, input) => signTronTransaction(privateKey, input)),
  NERVOS: signNervosTransaction,
  KUSAMA: withKey(signSubstrateTransaction),
  POLKADOT: withKey(signSubstrateTransaction),
  FILECOIN: withKey((key, input, account) => signFilecoinMessage(key, account, input)),
  TEZOS: withKey(({ privateKey }, input) => signTezosTransaction(privateKey, input)),
};

const messageSigners: { [Chain in keyof MessageInputs]: Signer<MessageInputs[Chain], string> } = {
  ETHEREUM: withKey(({ privateKey }, input) => signEthereumMessage(privateKey, input)),
  EOS: (source, account, input) => signEosMessage([source], account, input),
  TRON: withKey(({ privateKey }, input) => signTronMessage(privateKey, input)),
};

/** The input is the one of the account's chain. */
export function signTransaction<Chain extends SigningChainType>(
  source: KeySource,
  account: Account,
  input: TxInputs[Chain],
): TxOutputs[Chain] {
  const sign: Signer<TxInputs[Chain], TxOutputs[Chain]> | undefined =
    transactionSigners[account.chainType as Chain];
  if (!sign) throw new Error('chain_not_supported');
  return sign(source, account, input);
}

export function signMessage<Chain extends keyof MessageInputs>(
  source: KeySource,
  account: Account,
  input: MessageInputs[Chain],
): string {
  const sign: Signer<MessageInputs[Chain], string> | undefined = messageSigners[account.chainType as Chain];
  if (!sign) throw new Error('chain_not_supported');
  return sign(source, account, input);
}
