import type { KeySource, TxInputs } from '@/native/keyStore/chains/types';
import {
  signMessage,
  signTransaction,
  zksyncPrivateKeyFromSeed,
  zksyncPrivateKeyToPubkeyHash,
  zksyncSignMusig,
} from '../chains';
import type { StoredAccount } from '../vault/vault';
import { encodeMessage, type Message, type MessageInput, type MessageName } from './messages';
import { decodeInput, type Method, method, UNSUPPORTED } from './method';
import type { Stores } from './stores';

type ChainSigner = (
  source: KeySource,
  account: StoredAccount,
  input: Message<'google.protobuf.Any'> | null,
) => Uint8Array;

const transaction =
  (inputName: MessageName, outputName: MessageName): ChainSigner =>
  (source, account, input) => {
    const message: unknown = decodeInput(inputName, input);
    const output: unknown = signTransaction(source, account, message as TxInputs[keyof TxInputs]);
    return encodeMessage(outputName, output as MessageInput<typeof outputName>);
  };

const transactions: Record<string, ChainSigner> = {
  BITCOIN: transaction('transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'),
  LITECOIN: transaction('transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'),
  BITCOINCASH: transaction('transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'),
  TRON: transaction('transaction.TronTxInput', 'transaction.TronTxOutput'),
  NERVOS: transaction('transaction.CkbTxInput', 'transaction.CkbTxOutput'),
  KUSAMA: transaction('transaction.SubstrateRawTxIn', 'transaction.SubstrateTxOut'),
  POLKADOT: transaction('transaction.SubstrateRawTxIn', 'transaction.SubstrateTxOut'),
  FILECOIN: transaction('transaction.UnsignedMessage', 'transaction.SignedMessage'),
  TEZOS: transaction('transaction.TezosRawTxIn', 'transaction.TezosTxOut'),
};

export const makeSigningMethods = ({ withAccountOf }: Stores): Record<string, Method> => ({
  sign_tx: async (param) => {
    const { input, ...request } = decodeInput('api.SignParam', param);
    const sign = transactions[request.chainType];
    if (!sign) throw new Error(UNSUPPORTED);
    return withAccountOf(request, request, (source, account) => sign(source, account, input));
  },
  tron_sign_msg: method('api.SignParam', 'transaction.TronMessageOutput', ({ input, ...request }) =>
    withAccountOf(request, request, (source, account) => ({
      signature: signMessage(source, account, decodeInput('transaction.TronMessageInput', input)),
    })),
  ),
  zksync_private_key_from_seed: method(
    'api.ZksyncPrivateKeyFromSeedParam',
    'api.ZksyncPrivateKeyFromSeedResult',
    ({ seed }) => ({ privKey: zksyncPrivateKeyFromSeed(seed) }),
  ),
  zksync_private_key_to_pubkey_hash: method(
    'api.ZksyncPrivateKeyToPubkeyHashParam',
    'api.ZksyncPrivateKeyToPubkeyHashResult',
    ({ privKey }) => ({ pubKeyHash: zksyncPrivateKeyToPubkeyHash(privKey) }),
  ),
  zksync_sign_musig: method(
    'api.ZksyncSignMusigParam',
    'api.ZksyncSignMusigResult',
    ({ privKey, bytes }) => ({
      signature: zksyncSignMusig(privKey, bytes),
    }),
  ),
});
