import type { ChainType } from '@/base/chainTypes';
import type { BitcoinTxInput, KeySource } from '@/native/keyStore/chains/types';
import {
  deriveAccount,
  generateMnemonic,
  recoverEthereumSigner,
  signEosTransaction,
  signMessage,
  signTransaction,
  wipe,
} from '../chains';
import { changePassword, deriveAgain, type Engine, newStoreInfo, withAccount } from '../engine';
import { toFailure } from '../errors';
import type { OpenStore, Store, StoredAccount, StoreInfo } from '../vault/vault';
import { eosPublicKeys, identitySpec, isLegacyChain, openPhrase } from './accounts';
import {
  type AuthenticationMessage,
  contentKeyOf,
  decryptContent,
  encryptContent,
  identityOf,
  signAuthentication,
} from './identity';
import type {
  BitcoinRequest,
  IdentityAnswer,
  IdentityPassword,
  IdentityRequest,
  MessageRequest,
  SigningChain,
  SigningRequest,
  TransactionAnswers,
  TransactionInputs,
  TransactionRequest,
} from './types';
import { createWallets, describeWallet, type FoundWallet, findWallet } from './wallets';

/** The wallets that every identity starts with. */
const FIRST_CHAINS: ChainType[] = ['ETHEREUM', 'BITCOIN'];

const contentKeyName = (identifier: string) => `keyStore.contentKey.${identifier}`;

const toBitcoinInput = ({ outputs, internalUsed, ...request }: BitcoinRequest): BitcoinTxInput => ({
  to: request.to,
  amount: request.amount,
  fee: request.fee,
  unspents: outputs,
  changeAddressIndex: Number(internalUsed) + 1,
  changeAddress: request.changeAddress,
  segWit: request.segWit,
  protocol: request.protocol,
  extra: request.extra,
});

function createIdentities(engine: Engine) {
  const { options, vault, derivedKeys } = engine;

  const identityId = (identifier: string) => `identity-${identifier}`;

  async function findIdentity(identifier: string): Promise<Store> {
    const store =
      identifier && (await vault.list()).find(({ info }) => info.identity?.identifier === identifier);
    if (!store) throw new Error('invalid_identity');
    return store;
  }

  const withIdentity = async <Result>(
    { identifier, password }: IdentityPassword,
    work: (source: KeySource, open: OpenStore) => Result | Promise<Result>,
  ): Promise<Result> =>
    vault.withOpen(await findIdentity(identifier), { password }, (open) => work(open.sources[0], open));

  /**
   * Files on the storage service are read and written without the password, so the device keeps their key. A
   * device that can't does everything else; the key is offered again at each login.
   */
  const keepContentKey = (identifier: string, source: KeySource) =>
    options.secureStorage.setItem(contentKeyName(identifier), contentKeyOf(source)).catch(() => undefined);

  async function contentKey(identifier: string): Promise<string> {
    const key = await options.secureStorage.getItem(contentKeyName(identifier));
    if (!key) throw new Error('keychain_item_not_found');
    return key;
  }

  /** Adds the wallets that are missing and answers one for each chain type. */
  function derive({ id, identity, accounts: held }: StoreInfo, source: KeySource, chainTypes: ChainType[]) {
    const { network = '', segWit = '' } = identity ?? {};
    return chainTypes.reduce((accounts, chainType) => {
      const accountId = `${id}.${chainType}`;
      if (accounts.some((account) => account.id === accountId)) return accounts;
      return withAccount(
        accounts,
        deriveAccount(source, identitySpec(chainType, network, segWit)),
        accountId,
      );
    }, held);
  }

  const describeWallets = (store: Store, chainTypes: ChainType[]) =>
    chainTypes.flatMap((chainType) =>
      store.info.accounts
        .filter((account) => account.chainType === chainType)
        .map((account) => describeWallet(engine, store, account)),
    );

  async function addIdentity(mnemonic: string, request: IdentityRequest): Promise<IdentityAnswer> {
    const source = await openPhrase(mnemonic);
    try {
      const { identifier, ipfsId } = identityOf(source);
      const identity = { identifier, ipfsId, network: request.network, segWit: request.segWit };
      const info = { ...newStoreInfo(identityId(identifier), 'LEGACY', [source], request), identity };
      const store = await vault.exclusive(async () => {
        // Recovered over itself, an identity keeps the wallets that were added to it.
        const old = (await vault.list()).find((other) => other.info.id === info.id);
        const kept = old?.info.identity?.network === request.network ? old.info.accounts : [];
        const others = kept.filter(({ chainType }) => !FIRST_CHAINS.includes(chainType));
        const accounts = deriveAgain(source, others);
        const derived = derive({ ...info, accounts }, source, FIRST_CHAINS);
        const sealed = await vault.seal(
          { ...info, accounts: derived },
          [source],
          request.password,
          old?.accountNames,
        );
        await vault.save(sealed);
        return sealed;
      });
      await keepContentKey(identifier, source);
      await derivedKeys.forgetStores([store]);
      return { identifier, ipfsId, wallets: describeWallets(store, FIRST_CHAINS) };
    } finally {
      wipe(source);
    }
  }

  return {
    createIdentity: (request: IdentityRequest) =>
      addIdentity(generateMnemonic(options.randomBytes(16)), request),

    recoverIdentity: ({ mnemonic, ...request }: IdentityRequest & { mnemonic: string }) =>
      addIdentity(mnemonic, request),

    exportIdentity: (request: IdentityPassword) =>
      withIdentity(request, (source) => {
        if (source.kind !== 'MNEMONIC') throw new Error('invalid_identity');
        return { mnemonic: source.mnemonic };
      }),

    /** The app forgets every wallet along with the identity, so no key may stay behind. */
    removeIdentity: async (request: IdentityPassword) => {
      const removed = await vault.exclusive(async () => {
        const stores = await vault.list();
        await withIdentity(request, () => vault.removeAll());
        return stores;
      });
      await derivedKeys.forgetStores(removed);
      // The identity is gone by now; a key left behind reads nothing but its old address book.
      await options.secureStorage.removeItem(contentKeyName(request.identifier)).catch(() => undefined);
    },

    deriveWalletsFromIdentity: ({ chainTypes, ...request }: IdentityPassword & { chainTypes: string[] }) =>
      vault.exclusive(() =>
        withIdentity(request, async (source, open) => {
          const chains = chainTypes.filter(isLegacyChain);
          if (chains.length < chainTypes.length) throw new Error('unsupported_chain');
          const store = vault.reseal(open, {
            ...open.store.info,
            accounts: derive(open.store.info, source, chains),
          });
          await vault.save(store);
          return describeWallets(store, chains);
        }),
      ),

    /** The authentication service checks the signature with `isAuthenticationValid`. */
    signAuthenticationMessage: ({ password, ...message }: AuthenticationMessage & { password: string }) =>
      withIdentity({ identifier: message.identifier, password }, async (source) => {
        await keepContentKey(message.identifier, source);
        return signAuthentication(source, message);
      }),

    encryptDataToIpfs: async ({ identifier, content }: { identifier: string; content: string }) => ({
      encrypted: encryptContent(content, await contentKey(identifier), options.randomBytes(24)),
    }),

    decryptDataFromIpfs: async ({ identifier, encrypted }: { identifier: string; encrypted: string }) => ({
      content: decryptContent(encrypted, await contentKey(identifier)),
    }),
  };
}

type Sources = OpenStore['sources'];
type Signer<Input, Answer> = (sources: Sources, account: StoredAccount, input: Input) => Answer;

const transactionSigners: {
  [Chain in SigningChain]: Signer<TransactionInputs[Chain], TransactionAnswers[Chain]>;
} = {
  ETHEREUM: ([source], account, input) => signTransaction<'ETHEREUM'>(source, account, input),
  BITCOIN: ([source], account, input) => {
    const { signature, txHash } = signTransaction<'BITCOIN'>(source, account, toBitcoinInput(input));
    return { sign: signature, hash: txHash };
  },
  EOS: signEosTransaction,
  COSMOS: ([source], account, input) => signTransaction<'COSMOS'>(source, account, input),
};

/** The fields of a request are the input of the account's chain. */
function findSigner<Chain extends SigningChain>(chainType: string) {
  if (!Object.hasOwn(transactionSigners, chainType)) throw new Error('unsupported_chain');
  return transactionSigners[chainType as Chain] as Signer<object, TransactionAnswers[Chain]>;
}

function createSigning(engine: Engine) {
  const { vault } = engine;

  async function withWallet<Result>(
    request: SigningRequest,
    work: (source: KeySource, found: FoundWallet, sources: Sources) => Result,
  ): Promise<Result> {
    const found = await findWallet(engine, request.id);
    return vault.withOpen(found.store, request, ({ sources }) => work(sources[0], found, sources));
  }

  const signEthereumMessage = (kind: 'personal' | 'typed', { data, isHex, ...request }: MessageRequest) =>
    withWallet(request, (source, { account }) => {
      if (account.chainType !== 'ETHEREUM') throw new Error('unsupported_chain');
      return signMessage(source, account, { kind, data, isHex });
    });

  return {
    signTransaction: <Chain extends SigningChain>({
      id,
      password,
      derivedKey,
      chainType,
      ...input
    }: TransactionRequest<Chain>): Promise<TransactionAnswers[Chain]> =>
      withWallet({ id, password, derivedKey }, (_source, { account }, sources) => {
        if (chainType && chainType !== account.chainType) throw new Error('wallet_not_found');
        return findSigner<Chain>(account.chainType)(sources, account, input);
      }),

    personalSign: (request: MessageRequest) => signEthereumMessage('personal', request),

    /** Typed data with `isHex`; without it a text, whose signer `ecRecover` finds. */
    sign: (request: MessageRequest) => signEthereumMessage(request.isHex ? 'typed' : 'personal', request),

    eosEcSign: ({ data, isHex, publicKey, ...request }: MessageRequest & { publicKey: string }) =>
      withWallet(request, (_source, { account }, sources) => {
        const signer = sources.find((source) =>
          eosPublicKeys([source], account).some((candidate) => candidate.publicKey === publicKey),
        );
        if (!signer || account.chainType !== 'EOS') throw new Error('wallet_not_found');
        return signMessage(signer, account, { data, isHex, publicKey });
      }),

    ecRecover: async (request: { data: string; signature: string; isHex?: boolean }) =>
      recoverEthereumSigner(request),

    getPublicKey: async ({ id }: { id: string; address?: string }) =>
      (await findWallet(engine, id)).account.publicKey,
  };
}

type Operations = Record<string, (request: never) => unknown>;

/** Every operation answers a promise, and a failure's message is a text key. */
function asBridge<Bridge extends Operations>(operations: Bridge): Bridge {
  const guarded = Object.entries(operations).map(([name, run]) => [
    name,
    async (request: never) => {
      try {
        return await run(request);
      } catch (error) {
        throw toFailure(error);
      }
    },
  ]);
  return Object.fromEntries(guarded);
}

export function createLegacyBridge(engine: Engine) {
  const { options, derivedKeys } = engine;
  return asBridge({
    ...createIdentities(engine),
    ...createWallets(engine),
    ...createSigning(engine),
    changePassword: (request: { id: string; oldPassword: string; newPassword: string }) =>
      changePassword(engine, request),
    generateMnemonic: async () => generateMnemonic(options.randomBytes(16)),
    mnemonicToPublicKey: async ({ mnemonic, path }: { mnemonic: string; path: string; encodeTo?: 'eos' }) => {
      const source = await openPhrase(mnemonic);
      try {
        return deriveAccount(source, { chainType: 'EOS', path }).publicKey;
      } finally {
        wipe(source);
      }
    },
    cacheDerivedKey: derivedKeys.cache,
    getDerivedKey: ({ id }: { id: string }) => derivedKeys.get(id),
    /** Takes the bare id. */
    deleteDerivedKey: (id: string) => derivedKeys.forget(id),
    checkBiometricMode: derivedKeys.getMode,
    getChannel: async () => options.channel,
  });
}
