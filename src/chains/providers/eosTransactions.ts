import type { ABI, ABIEncoder, ABISerializableConstructor, Action } from '@wharfkit/antelope';
import { findOwnDescription, isDescribedBy, isMainTransfer } from './eosContracts';
import type { EosNode } from './eosNode';

export interface EosAction {
  account: string;
  name: string;
  authorization: { actor: string; permission: string }[];
  /** Fields by the contract's own description. */
  data: Record<string, unknown>;
}

export interface EosTransaction {
  expiration: string;
  ref_block_num: number;
  ref_block_prefix: number;
  actions: EosAction[];
  [field: string]: unknown;
}

/** Packed transactions are hexadecimal texts. */
export interface EosTransactionApi {
  /** Packs a transaction that can wait ten minutes for its signature. */
  buildTransaction(actions: EosAction[]): Promise<string>;
  serializeTransaction(transaction: EosTransaction): Promise<string>;
  deserializeTransaction(packed: string): Promise<EosTransaction>;
  /** Unpacks a transaction; data that its contract doesn't tell how to read are `{ data }` in hexadecimal. */
  describeTransaction(packed: string): Promise<EosTransaction>;
}

/** The latest block may yet be replaced by another one. */
const BLOCKS_BEHIND = 3;
const EXPIRATION_MS = 10 * 60_000;

/** Loaded with the first transaction: only EOS wallets need it. */
const loadLibrary = () => import('@wharfkit/antelope');

/** Many requests write 1 for a yes, which the library would take for a no. */
const boolean = {
  abiName: 'bool',
  from: (value: unknown) => value,
  toABI: (value: unknown, encoder: ABIEncoder) => encoder.writeByte(value === true || value === 1 ? 1 : 0),
} as unknown as ABISerializableConstructor;

export function createEosTransactionApi(node: EosNode): EosTransactionApi {
  const abis = new Map<string, Promise<ABI>>();

  async function fetchAbi(account: string): Promise<ABI> {
    const [{ ABI }, { abi }] = await Promise.all([loadLibrary(), node.get_abi(account)]);
    if (!abi) throw new Error(`The account "${account}" has no contract`);
    return ABI.from(abi);
  }

  function getAbi(account: string): Promise<ABI> {
    const known = abis.get(account);
    if (known) return known;
    const abi = fetchAbi(account);
    abis.set(account, abi);
    abi.catch(() => abis.delete(account));
    return abi;
  }

  async function getPackingAbi({ account, name, data }: EosAction): Promise<ABI> {
    const own = findOwnDescription(account, name);
    const isOwn = own && (isMainTransfer(account, name) || isDescribedBy(own, name, data));
    return isOwn ? (await loadLibrary()).ABI.from(own) : getAbi(account);
  }

  async function encode(data: EosAction['data'], type: string, abi: ABI) {
    const { Serializer } = await loadLibrary();
    return Serializer.encode({ object: data, type, abi, customTypes: [boolean] });
  }

  async function serializeTransaction({ actions, ...fields }: EosTransaction): Promise<string> {
    const { Action, Bytes, Serializer, Transaction } = await loadLibrary();
    const pack = async (action: EosAction) => {
      // Older pages hand over what they have packed themselves.
      if (Bytes.isBytes(action.data)) return Action.from(action);
      const abi = await getPackingAbi(action);
      const type = abi.getActionType(action.name);
      if (!type) return Action.from(action, abi);
      return Action.from({ ...action, data: await encode(action.data, type, abi) }, abi);
    };
    const packedActions = await Promise.all(actions.map(pack));
    const transaction = Transaction.from({ ...fields, actions: packedActions });
    return Serializer.encode({ object: transaction }).hexString;
  }

  /** Reads by the app's own description what comes out whole: to the last byte, and with a coin that has a name. */
  async function readOwnData(action: Action): Promise<EosAction['data'] | undefined> {
    const { ABI, Serializer } = await loadLibrary();
    const name = String(action.name);
    const own = findOwnDescription(String(action.account), name);
    if (!own) return undefined;
    const abi = ABI.from(own);
    try {
      const data: EosAction['data'] = Serializer.objectify(action.decodeData(abi));
      const isWhole = (await encode(data, name, abi)).equals(action.data);
      return isWhole && (name !== 'transfer' || / [A-Z]+$/.test(String(data.quantity))) ? data : undefined;
    } catch {
      return undefined;
    }
  }

  async function readData(action: Action): Promise<EosAction['data']> {
    const own = await readOwnData(action);
    if (own) return own;
    const account = String(action.account);
    if (isMainTransfer(account, String(action.name))) throw new Error('invalid_tx');
    const { Serializer } = await loadLibrary();
    return Serializer.objectify(action.decodeData(await getAbi(account)));
  }

  async function unpack(packed: string, read: typeof readData): Promise<EosTransaction> {
    const { Serializer, Transaction } = await loadLibrary();
    const transaction = Serializer.decode({ data: packed, type: Transaction });
    const actions = await Promise.all(
      transaction.actions.map(async (action) => ({
        ...Serializer.objectify(action),
        data: await read(action),
      })),
    );
    return { ...Serializer.objectify(transaction), actions };
  }

  return {
    serializeTransaction,

    async buildTransaction(actions) {
      const { head_block_num } = await node.get_info();
      const block = await node.get_block(head_block_num - BLOCKS_BEHIND);
      const expiration = new Date(Date.parse(`${block.timestamp}Z`) + EXPIRATION_MS);
      return serializeTransaction({
        expiration: expiration.toISOString().slice(0, 19),
        ref_block_num: block.block_num & 0xffff,
        ref_block_prefix: block.ref_block_prefix,
        actions,
      });
    },

    deserializeTransaction: (packed) => unpack(packed, readData),

    describeTransaction: (packed) =>
      unpack(packed, (action) => readData(action).catch(() => ({ data: String(action.data) }))),
  };
}
