import { AbiCoder } from 'ethers/abi';
import { isToken } from '@/base/addresses/addresses';
import { HEX_OF_BALANCE_OF, TRANSFER_METHOD_ID } from '@/base/constants';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { addHexPrefix, encodeAddress, encodeUint, isHexString, toHex } from '@/chains/ethereum/callData';
import { createEthClient, type EthClient, type EthRequest, ethRpcClient } from '@/services/http/ethRpcClient';

type Decimals = number | string;

/** What gas is estimated for. */
export interface TxInput {
  from?: string;
  to?: string;
  /** In hexadecimal. */
  value?: string;
  data?: string;
}

export interface EthTransaction {
  hash: string;
  nonce: number;
  blockNumber: number | null;
  from?: string;
}

export interface EthReceipt {
  /** "0x1" or "0x0". */
  status?: string;
  blockNumber: number;
  gasUsed: number;
  /** In hexadecimal, where the node names them. */
  effectiveGasPrice?: string;
  l1Fee?: string;
}

/** As the node gives it: numbers are hexadecimal. */
export interface EthBlock {
  number: string;
  timestamp?: string;
}

interface MakeBalanceRequest {
  (
    address: string,
    tokenAddress: string,
    onResult: (balance: string) => void,
    onError: (error: Error) => void,
    /** Answers with a request for a batch; without it the request is sent at once. */
    asRequest: true,
  ): EthRequest<string>;
  (
    address: string,
    tokenAddress: string,
    onResult: (balance: string) => void,
    onError: (error: Error) => void,
    asRequest?: false,
  ): void;
}

const COIN_DECIMALS = 18;
const WORD_LENGTH = 64;
/** Contracts keep them in one byte. */
const MAX_DECIMALS = 255;
const DECIMALS_METHOD_ID = '0x313ce567';
const SYMBOL_METHOD_ID = '0x95d89b41';

/** Added to what the node asks, in wei. */
const GAS_PRICE_MARGIN = 1235;

/** Nodes write every number in hexadecimal; nothing else may become an amount or a fee. */
export function readQuantity(answer: unknown): BigNumber {
  const number = toBN(isHexString(answer) ? answer : undefined);
  if (number.isNaN()) throw new Error('invalid_number');
  return number;
}

const readNumber = (answer: string) => readQuantity(answer).toNumber();
const readBalance = (answer: string) => readQuantity(answer).toFixed();

/** Amounts would be shifted by whatever a contract answers. */
function readDecimals(answer: string): BigNumber {
  const decimals = readQuantity(answer);
  if (decimals.isGreaterThan(MAX_DECIMALS)) throw new Error('invalid_number');
  return decimals;
}

/** An address without a contract answers "0x". */
const readTokenBalance = (answer: string) =>
  answer === '0x' ? '0' : readBalance(answer.slice(0, 2 + WORD_LENGTH));

/** What a contract calls itself; some of the oldest tokens do so in one fixed word. */
export function readText(answer: string): string {
  const isWord = answer.length === 2 + WORD_LENGTH;
  if (!isWord) return AbiCoder.defaultAbiCoder().decode(['string'], answer)[0];
  const digits = answer.slice(2).replace(/(00)+$/, '');
  return decodeURIComponent(digits.replace(/../g, '%$&'));
}

interface Call<Result> {
  method: string;
  params: unknown[];
  read: (answer: string) => Result;
}

const callContract = <Result>(to: string, data: string, read: Call<Result>['read']): Call<Result> => ({
  method: 'eth_call',
  params: [{ to, data }, 'latest'],
  read,
});

const etherBalance = (address: string): Call<string> => ({
  method: 'eth_getBalance',
  params: [address, 'latest'],
  read: readBalance,
});

const tokenBalance = (owner: string, token: string) =>
  callContract(token, `0x${HEX_OF_BALANCE_OF}${encodeAddress(owner)}`, readTokenBalance);

const isEmptyCode = (code: string | null) => ['', '0x', '0x0'].includes(code ?? '');

/** Points to a contract whose code the address takes for its own. */
const DELEGATION = /^0xef0100[\da-f]{40}$/i;

/** The operations on the node of one client, which is looked up with each call. */
function makeOperations(getClient: () => EthClient) {
  const run = async <Result>({ method, params, read }: Call<Result>): Promise<Result> =>
    read(await getClient().request<string>(method, params));

  const makeBalanceRequest = (getCall: (address: string, tokenAddress: string) => Call<string>) =>
    ((address, tokenAddress, onResult, onError, asRequest) => {
      const { method, params, read } = getCall(address, tokenAddress);
      const answer = async (result: string) => read(result);
      if (!asRequest) return void run({ method, params, read }).then(onResult, onError);
      return {
        method,
        params,
        onError,
        onResult: (result: string) => answer(result).then(onResult, onError),
      };
    }) as MakeBalanceRequest;

  async function getGasPrice(): Promise<BigNumber> {
    return readQuantity(await getClient().request('eth_gasPrice')).plus(GAS_PRICE_MARGIN);
  }

  const getCode = (address: string) => getClient().request<string | null>('eth_getCode', [address, 'latest']);

  return {
    getEtherBalance: async (address: string) => run(etherBalance(address)),
    getTokenBalance: async (owner: string, token: string) => run(tokenBalance(owner, token)),
    getEtherBalanceRequest: makeBalanceRequest(etherBalance),
    getTokenBalanceRequest: makeBalanceRequest(tokenBalance),

    getBlockNumber: async (other: EthClient = getClient()) =>
      readNumber(await other.request('eth_blockNumber')),
    /** Takes the parameters as the node does, for instance ["safe", false]. */
    getBlockByNumber: (params: [block: string, withTransactions: boolean]) =>
      getClient().request<EthBlock | null>('eth_getBlockByNumber', params),

    getGasPrice,
    /** In hexadecimal. */
    getMaxPriorityFeePerGas: () => getClient().request<string>('eth_maxPriorityFeePerGas'),
    getEstimateGas: async (input: TxInput) =>
      readNumber(await getClient().request('eth_estimateGas', [input])),

    /** Counts mined transactions alone. */
    getNonce: async (address: string) =>
      readNumber(await getClient().request('eth_getTransactionCount', [address, 'latest'])),
    async getTransaction(hash: string): Promise<EthTransaction | null> {
      const tx = await getClient().request<Record<string, string> | null>('eth_getTransactionByHash', [hash]);
      if (!tx) return null;
      const { nonce = '', blockNumber } = tx;
      return {
        ...tx,
        hash: tx.hash ?? hash,
        nonce: readNumber(nonce),
        blockNumber: blockNumber ? readNumber(blockNumber) : null,
      };
    },
    async getTransactionReceipt(hash: string): Promise<EthReceipt | null> {
      const receipt = await getClient().request<Record<string, string> | null>('eth_getTransactionReceipt', [
        hash,
      ]);
      // Some nodes know a transaction's receipt before its block.
      if (!receipt?.blockNumber) return null;
      const { blockNumber, gasUsed = '' } = receipt;
      return { ...receipt, blockNumber: readNumber(blockNumber), gasUsed: readNumber(gasUsed) };
    },
    /** Resolves with the transaction's hash. */
    sendRawTransaction: (signed: string) => getClient().request<string>('eth_sendRawTransaction', [signed]),

    getCode,
    /** No contract lives at the address. */
    isEOA: async (address: string) => isEmptyCode(await getCode(address)),
    /** A key holds the address, also where it lends itself the code of a contract. */
    async isPersonalAddress(address: string) {
      const code = await getCode(address);
      return isEmptyCode(code) || DELEGATION.test(code ?? '');
    },
    getTokenDecimals: async (token: string) => run(callContract(token, DECIMALS_METHOD_ID, readDecimals)),
    getTokenSymbol: async (token: string) => run(callContract(token, SYMBOL_METHOD_ID, readText)),
  };
}

export type EthereumOperations = ReturnType<typeof makeOperations>;

/** The operations bound to one node, for flows of several calls: the user may switch network meanwhile. */
export const createEthereumClient = (url: string): EthereumOperations => {
  const client = createEthClient(url);
  return makeOperations(() => client);
};

/** The call data of a token transfer; the amount is in whole units. */
export function buildTransferData(receiver = '', amount: Numeric, decimals: Decimals): string {
  const to = receiver ? encodeAddress(receiver.toLowerCase()) : '0'.repeat(WORD_LENGTH);
  return TRANSFER_METHOD_ID + to + encodeUint(fromUnitToDecimal(amount, decimals));
}

/** Receiver and amount of a token transfer, in hexadecimal. */
export function getTransferDataFromBuildData(data: string): { to: string; value: string } {
  const pattern = new RegExp(`^${TRANSFER_METHOD_ID}0{24}([0-9a-fA-F]{40})([0-9a-fA-F]{64})`);
  const [, to, value] = pattern.exec(addHexPrefix(data)) ?? [];
  if (!to || !value) throw new Error('invalid_data');
  return { to: `0x${to}`, value: `0x${value}` };
}

export const formatETHTxInput = (from: string, to: string, amount: Numeric, data?: string | null) => ({
  from,
  to,
  value: toHex(fromUnitToDecimal(amount, COIN_DECIMALS)),
  data: data || '0x',
});

export const formatERC20TxInput = (
  from: string,
  receiver: string,
  token: string,
  amount: Numeric,
  decimals: Decimals,
) => ({ from, to: token, value: '0x0', data: buildTransferData(receiver, amount, decimals) });

/** The data counts for the coin of the network only. */
export const formatTxInput = (
  assetAddress: string,
  from: string,
  to: string,
  amount: Numeric,
  decimals: Decimals,
  data?: string | null,
) =>
  isToken(assetAddress)
    ? formatERC20TxInput(from, to, assetAddress, amount, decimals)
    : formatETHTxInput(from, to, amount, data);

/** Talks to the node of the current network; a flow of several calls takes `createEthereumClient`. */
export const ethereumClient = {
  ...makeOperations(() => ethRpcClient),
  setProvider: (url: string): void => ethRpcClient.setProvider(url),
  buildTransferData,
  getTransferDataFromBuildData,
  formatETHTxInput,
  formatERC20TxInput,
  formatTxInput,
};
