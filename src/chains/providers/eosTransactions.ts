import type { ABI, ABIEncoder, ABISerializableConstructor, Action } from '@wharfkit/antelope';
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
  /** Packs a transaction that is valid for `expireSeconds` after the block `blocksBehind` the latest one. */
  buildTransaction(
    actions: EosAction[],
    options?: { blocksBehind?: number; expireSeconds?: number },
  ): Promise<string>;
  serializeTransaction(transaction: EosTransaction): Promise<string>;
  deserializeTransaction(packed: string): Promise<EosTransaction>;
  /** Unpacks a transaction; data that its contract doesn't tell how to read are `{ data }` in hexadecimal. */
  describeTransaction(packed: string): Promise<EosTransaction>;
}

/** Loaded with the first transaction: only EOS wallets need it. */
const loadLibrary = () => import('@wharfkit/antelope');

const TOKEN_CONTRACT = 'eosio.token';

/** Never changes. What a payment says and signs is in nobody's hands then, not even in the node's. */
export const tokenTransfer = {
  structs: [
    {
      name: 'transfer',
      base: '',
      fields: [
        { name: 'from', type: 'name' },
        { name: 'to', type: 'name' },
        { name: 'quantity', type: 'asset' },
        { name: 'memo', type: 'string' },
      ],
    },
  ],
  actions: [{ name: 'transfer', type: 'transfer', ricardian_contract: '' }],
};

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

  async function getAbi(account: string, action: string): Promise<ABI> {
    if (account === TOKEN_CONTRACT && action === 'transfer')
      return (await loadLibrary()).ABI.from(tokenTransfer);
    const known = abis.get(account);
    if (known) return known;
    const abi = fetchAbi(account);
    abis.set(account, abi);
    abi.catch(() => abis.delete(account));
    return abi;
  }

  async function serializeTransaction({ actions, ...fields }: EosTransaction): Promise<string> {
    const { Action, Bytes, Serializer, Transaction } = await loadLibrary();
    const pack = async (action: EosAction) => {
      const abi = await getAbi(action.account, action.name);
      const type = abi.getActionType(action.name);
      if (!type || Bytes.isBytes(action.data)) return Action.from(action, abi);
      const data = Serializer.encode({ object: action.data, type, abi, customTypes: [boolean] });
      return Action.from({ ...action, data }, abi);
    };
    const packedActions = await Promise.all(actions.map(pack));
    const transaction = Transaction.from({ ...fields, actions: packedActions });
    return Serializer.encode({ object: transaction }).hexString;
  }

  async function readData(action: Action): Promise<EosAction['data']> {
    const { Serializer } = await loadLibrary();
    return Serializer.objectify(action.decodeData(await getAbi(String(action.account), String(action.name))));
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

    async buildTransaction(actions, { blocksBehind = 3, expireSeconds = 300 } = {}) {
      const { head_block_num } = await node.get_info();
      const block = await node.get_block(head_block_num - blocksBehind);
      const expiration = new Date(Date.parse(`${block.timestamp}Z`) + expireSeconds * 1000);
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
