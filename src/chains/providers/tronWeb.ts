import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { isTronAddress } from '@/base/addresses/addresses';
import { base58check } from '@/base/addresses/bitcoinFormat';
import { encodeAddress, encodeUint } from '@/chains/ethereum/callData';
import { postToNode, withoutEndSlash } from './nodeRequest';
import {
  makeTronTransaction,
  type TronBlockReference,
  type TronContractType,
  type TronResource,
  type TronTransaction,
} from './tronTransactions';

type Amount = number | string;

export interface TronAccount {
  address?: string;
  type?: string;
  balance?: number;
  assetV2?: { key: string; value: number }[];
}

export interface TronContractCall {
  contract: string;
  /** Name and parameter types, such as "transfer(address,uint256)". */
  method: string;
  parameters: { type: 'address' | 'uint256'; value: string }[];
  from: string;
}

interface Ownership {
  owner: string;
  receiver?: string;
  resource?: TronResource;
  permissionId?: number;
}

/** Takes addresses in both forms. Amounts are in base units. */
export interface TronWeb {
  address: { toHex(address: string): string; fromHex(address: string): string };
  /** The text that a hexadecimal one stands for. */
  toAscii(hex: string): string;
  getCurrentBlock(): Promise<{
    blockID: string;
    block_header: { raw_data: { number: number; timestamp: number } };
  }>;
  getAccount(address: string): Promise<TronAccount>;
  getAccountResources(address: string): Promise<Record<string, number | undefined>>;
  /** What the network votes on. */
  getChainParameters(): Promise<{ chainParameter?: { key: string; value?: number }[] }>;
  /** Also one that isn't final; an empty answer for one that the node doesn't know. */
  getTransaction(id: string): Promise<Partial<TronTransaction>>;
  getConfirmedTransaction(id: string): Promise<{ ret?: { contractRet?: string }[] }>;
  /** Answers with the transaction once the node has taken it, else with the node's code and message. */
  sendRawTransaction(
    signed: TronTransaction,
  ): Promise<{ result?: boolean; code?: string; message?: string; transaction?: TronTransaction }>;
  /** Of a TRC-10 token; texts are in hexadecimal, and a number that is 0 is left out. */
  getAsset(id: string): Promise<{ id?: string; abbr?: string; precision?: number }>;
  triggerConstantContract(call: TronContractCall): Promise<{ constant_result?: string[] }>;
  estimateEnergy(call: TronContractCall): Promise<{ energy_required?: number }>;
  sendTrx(transfer: { from: string; to: string; amount: Amount }): Promise<TronTransaction>;
  sendToken(transfer: {
    from: string;
    to: string;
    amount: Amount;
    tokenId: string;
  }): Promise<TronTransaction>;
  triggerSmartContract(call: TronContractCall & { feeLimit: number }): Promise<TronTransaction>;
  freezeBalance(freeze: Ownership & { amount: Amount; duration?: number }): Promise<TronTransaction>;
  unfreezeBalance(unfreeze: Ownership): Promise<TronTransaction>;
}

/** How long a node may take a transaction after its block. */
const EXPIRATION_MS = 10 * 60_000;

function toHex(address: string): string {
  if (!isTronAddress(address)) throw new Error('invalid_address');
  return address.length === 42 ? address.toLowerCase() : bytesToHex(base58check.decode(address));
}

const fromHex = (address: string) => base58check.encode(hexToBytes(toHex(address)));

function toWhole(amount: Amount): number {
  const number = Number(amount);
  if (!Number.isSafeInteger(number) || number <= 0) throw new Error('Invalid amount provided');
  return number;
}

const encodeParameters = ({ parameters }: TronContractCall) =>
  parameters
    .map(({ type, value }) => (type === 'address' ? encodeAddress(toHex(value).slice(2)) : encodeUint(value)))
    .join('');

const toCallData = (call: TronContractCall) =>
  bytesToHex(keccak_256(utf8ToBytes(call.method)).slice(0, 4)) + encodeParameters(call);

function toParties({ from, to }: { from: string; to: string }, asset: string) {
  const parties = { owner_address: toHex(from), to_address: toHex(to) };
  if (parties.owner_address === parties.to_address) {
    throw new Error(`Cannot transfer ${asset} to the same account`);
  }
  return parties;
}

function toOwnership({ owner, receiver, resource }: Ownership) {
  const owner_address = toHex(owner);
  const receiver_address = receiver && toHex(receiver);
  return {
    owner_address,
    ...(resource === 'ENERGY' && { resource }),
    ...(receiver_address && receiver_address !== owner_address && { receiver_address }),
  };
}

/** A client of its own for one node; the shared one is in `tronWebHolder`. */
export function createTronWebByProvider(url: string): TronWeb {
  const post = <Answer>(path: string, body: object = {}) =>
    postToNode<Answer>(`${withoutEndSlash(url)}/${path}`, body);

  const getCurrentBlock: TronWeb['getCurrentBlock'] = () => post('wallet/getnowblock');

  const toRequest = (call: TronContractCall) => ({
    owner_address: toHex(call.from),
    contract_address: toHex(call.contract),
    function_selector: call.method,
    parameter: encodeParameters(call),
  });

  async function getReference(): Promise<TronBlockReference> {
    const { blockID, block_header } = await getCurrentBlock();
    const { number, timestamp } = block_header.raw_data;
    return {
      ref_block_bytes: number.toString(16).padStart(4, '0').slice(-4),
      ref_block_hash: blockID.slice(16, 32),
      expiration: timestamp + EXPIRATION_MS,
      timestamp,
    };
  }

  const build = async (
    type: TronContractType,
    value: Parameters<typeof makeTronTransaction>[1],
    options?: Parameters<typeof makeTronTransaction>[3],
  ) => makeTronTransaction(type, value, await getReference(), options);

  return {
    address: { toHex, fromHex },
    toAscii: (hex) => new TextDecoder().decode(hexToBytes(hex.replace(/^0x/, ''))),
    getCurrentBlock,
    getAccount: (address) => post('wallet/getaccount', { address: toHex(address) }),
    getAccountResources: (address) => post('wallet/getaccountresource', { address: toHex(address) }),
    getChainParameters: () => post('wallet/getchainparameters'),
    getTransaction: (id) => post('wallet/gettransactionbyid', { value: id }),
    getConfirmedTransaction: (id) => post('walletsolidity/gettransactionbyid', { value: id }),
    async sendRawTransaction(signed) {
      const answer = await post<{ result?: boolean }>('wallet/broadcasttransaction', signed);
      return answer.result ? { ...answer, transaction: signed } : answer;
    },
    getAsset: (id) => post('wallet/getassetissuebyid', { value: id }),
    triggerConstantContract: async (call) => post('wallet/triggerconstantcontract', toRequest(call)),
    estimateEnergy: async (call) => post('wallet/estimateenergy', toRequest(call)),

    sendTrx: async ({ amount, ...parties }) =>
      build('TransferContract', { ...toParties(parties, 'TRX'), amount: toWhole(amount) }),
    sendToken: async ({ amount, tokenId, ...parties }) =>
      build('TransferAssetContract', {
        ...toParties(parties, 'tokens'),
        asset_name: bytesToHex(utf8ToBytes(tokenId)),
        amount: toWhole(amount),
      }),
    triggerSmartContract: async ({ feeLimit, ...call }) =>
      build(
        'TriggerSmartContract',
        { owner_address: toHex(call.from), contract_address: toHex(call.contract), data: toCallData(call) },
        { feeLimit },
      ),
    freezeBalance: async ({ amount, duration = 3, permissionId, ...ownership }) =>
      build(
        'FreezeBalanceContract',
        { ...toOwnership(ownership), frozen_balance: toWhole(amount), frozen_duration: toWhole(duration) },
        { permissionId },
      ),
    unfreezeBalance: async ({ permissionId, ...ownership }) =>
      build('UnfreezeBalanceContract', toOwnership(ownership), { permissionId }),
  };
}
