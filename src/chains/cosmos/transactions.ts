import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { type Coin, cosmosClient } from './client';
import { type CosmosFee, type CosmosMessage, encode, toAny } from './encoding';
import { CosmosMsgType } from './messageTypes';

export type CosmosTransaction = {
  msgs: CosmosMessage[];
  fee: CosmosFee;
  memo?: string;
  sequence: number | string;
  accountNumber: number | string;
  chainId: string;
};

export type CosmosSigned = CosmosTransaction & {
  /** In base64. */
  sign: string;
  /** In hexadecimal. */
  pubKey: string;
};

type WithKey = CosmosTransaction & Pick<CosmosSigned, 'pubKey'>;

const SIGN_MODE_DIRECT = 1;

export const genMsgSend = ({
  from,
  to,
  amount,
}: {
  from: string;
  to: string;
  amount: Coin[];
}): CosmosMessage[] => [
  { typeUrl: CosmosMsgType.MsgSend, value: { fromAddress: from, toAddress: to, amount } },
];

export const genTxBodyBytes = (messages: CosmosMessage[], memo?: string): Uint8Array =>
  encode('TxBody', { messages: messages.map(toAny), memo });

export const genAuthInfoBytes = (pubKey: string, sequence: number | string, fee: CosmosFee): Uint8Array =>
  encode('AuthInfo', {
    signerInfos: [
      {
        publicKey: {
          typeUrl: '/cosmos.crypto.secp256k1.PubKey',
          value: encode('PubKey', { key: hexToBytes(pubKey) }),
        },
        modeInfo: { single: { mode: SIGN_MODE_DIRECT } },
        sequence: Number(sequence),
      },
    ],
    fee: { amount: fee.amount, gasLimit: Number(fee.gas) },
  });

/** The parts of a transaction that are signed, and broadcast with the signature. */
const encodeParts = ({ msgs, fee, memo, sequence, pubKey }: WithKey) => ({
  bodyBytes: genTxBodyBytes(msgs, memo),
  authInfoBytes: genAuthInfoBytes(pubKey, sequence, fee),
});

/** What has to be signed, in hexadecimal. */
export const makeSignMessage = (params: WithKey): string =>
  bytesToHex(
    encode('SignDoc', {
      ...encodeParts(params),
      chainId: params.chainId,
      accountNumber: Number(params.accountNumber),
    }),
  );

const encodeSigned = (signed: CosmosSigned): Uint8Array =>
  encode('TxRaw', { ...encodeParts(signed), signatures: [base64.decode(signed.sign)] });

export const encodeSignedTx = (signed: CosmosSigned): string => base64.encode(encodeSigned(signed));

export const broadcastTx = (signed: CosmosSigned) => cosmosClient.sendRawTransaction(encodeSignedTx(signed));

/** As the chain will name the transaction, known before it is sent. */
export const genTxHash = (signed: CosmosSigned): string =>
  bytesToHex(sha256(encodeSigned(signed))).toUpperCase();
