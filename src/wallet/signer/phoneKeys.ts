import type { WalletChainType } from '@/base/chainTypes';
import type { SignedTransaction, SigningChain, TransactionInput } from '@/native/bridges/kpx';
import type { SigningRequest, TransactionInputs } from '@/native/keyStore/legacy/types';
import { signTx } from './cosmos';
import type { MessageChainType } from './requests';
import type { SealedMessageOf, SealedTransactionOf, Signature } from './sealed';
import type { Authentication } from './signInput';
import { olderKeyStore, signWithKeyStore } from './signingCalls';

type Signer<Sealed> = (sealed: Sealed, authentication: Authentication) => Promise<Signature>;

interface Asked<Input> {
  input: Input;
  request: { fileId?: string; address: string };
}

const getOlderKey = (
  { request }: Asked<unknown>,
  { password, derivedKey }: Authentication,
): SigningRequest => ({
  id: request.fileId ?? '',
  password,
  derivedKey,
});

/** Biometric signing has a derived key in place of the password. */
const getKey = ({ request }: Asked<unknown>, { password, derivedKey }: Authentication) => ({
  id: request.fileId,
  address: request.address,
  ...(derivedKey ? { derivedKey } : { password }),
});

const inOlderStore =
  <Chain extends keyof TransactionInputs>(chainType: Chain): Signer<Asked<TransactionInputs[Chain]>> =>
  (sealed, authentication) => {
    const request = { ...sealed.input, ...getOlderKey(sealed, authentication), chainType };
    return olderKeyStore.signTransaction<Chain>(request);
  };

const inStore =
  <Chain extends SigningChain>(
    chainType: Chain,
    toSignature: (signed: SignedTransaction<Chain>) => Signature,
  ): Signer<Asked<TransactionInput<Chain>>> =>
  async (sealed, authentication) => {
    const { input } = sealed;
    return toSignature(
      await signWithKeyStore('sign_tx', { ...getKey(sealed, authentication), chainType, input }),
    );
  };

const withHash = ({ txHash, signature }: { txHash: string; signature: string }) => ({
  hash: txHash,
  sign: signature,
});
const withoutHash = ({ signature }: { signature: string }) => ({ sign: signature });

const transactionSigners: { [Chain in WalletChainType]: Signer<SealedTransactionOf<Chain>> } = {
  ETHEREUM: inOlderStore('ETHEREUM'),
  BITCOIN: inOlderStore('BITCOIN'),
  EOS: inOlderStore('EOS'),
  COSMOS: signTx,
  LITECOIN: inStore('LITECOIN', withHash),
  BITCOINCASH: inStore('BITCOINCASH', withHash),
  KUSAMA: inStore('KUSAMA', withoutHash),
  POLKADOT: inStore('POLKADOT', withoutHash),
  TRON: inStore('TRON', ({ signatures }) => ({ sign: signatures[0] })),
  NERVOS: inStore('NERVOS', ({ txHash, witnesses }) => ({ hash: txHash, sign: witnesses })),
  FILECOIN: inStore('FILECOIN', ({ cid, signature }) => ({ hash: cid, sign: signature })),
  TEZOS: inStore('TEZOS', (signed) => signed),
};

const messageSigners: { [Chain in MessageChainType]: Signer<SealedMessageOf<Chain>> } = {
  async ETHEREUM(sealed, authentication) {
    const request = { ...sealed.input, ...getOlderKey(sealed, authentication) };
    switch (sealed.kind) {
      case 'typedData':
        return { sign: await olderKeyStore.sign({ ...request, isHex: true }) };
      case 'proof':
        return { sign: await olderKeyStore.sign(request) };
      default:
        return { sign: await olderKeyStore.personalSign(request) };
    }
  },
  async EOS(sealed, authentication) {
    const request = { ...sealed.input, ...getOlderKey(sealed, authentication) };
    return { sign: await olderKeyStore.eosEcSign(request) };
  },
  async TRON(sealed, authentication) {
    const { chainType, input } = sealed;
    const request = { ...getKey(sealed, authentication), chainType, input };
    return withoutHash(await signWithKeyStore('tron_sign_msg', request));
  },
};

export const signChainTransaction = <Chain extends WalletChainType>(
  sealed: SealedTransactionOf<Chain>,
  authentication: Authentication,
): Promise<Signature> => transactionSigners[sealed.chainType](sealed, authentication);

export const signChainMessage = <Chain extends MessageChainType>(
  sealed: SealedMessageOf<Chain>,
  authentication: Authentication,
): Promise<Signature> => messageSigners[sealed.chainType](sealed, authentication);
