/*
 * Bundles what can be done with one Ethereum address on one network: reading from its node,
 * signing messages, and making, signing and sending transactions. A transaction goes through
 * `prepare`, which fills in what the request leaves open, and then `send`, which signs and
 * broadcasts it. `approve` takes a shorter way through the signing sheet and meets `send` again in
 * `broadcast`. The authorization is fetched anew for each message or prepared transaction, so the
 * object itself keeps none.
 */
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { toHex } from '@/chains/ethereum/callData';
import { createEthereumClient, readQuantity } from '@/chains/ethereum/client';
import { addReserve } from '@/chains/fees/nodeFees';
import { createEthClient } from '@/services/http/ethRpcClient';
import { delay } from '@/services/tasks/tasks';
import type { NetworkRecord } from '@/store/models/types';
import { getFreeNonce } from '@/store/transactions/nonce';
import { EthereumTx } from '@/wallet/senders/ethereum';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import type { SignResult } from '@/wallet/signRequest/signRequest';
import {
  type Authorization,
  prepareTransaction,
  signApproval,
  signMessage,
  signTransaction,
} from './signing';

export interface TransactionRequest {
  to: string;
  data: string;
  /** In wei. */
  value?: string;
  /**
   * Limit and price may be left out: `fill` then estimates the one and takes the other from the
   * node, with a reserve added.
   */
  gasLimit?: string;
  gasPrice?: string;
}

export interface SentTransaction {
  hash: string;
  /** Resolves once the transaction is in a block; rejects when it has failed there. */
  wait: () => Promise<void>;
}

interface MovedToken {
  symbol: string;
  decimal: number;
}

/**
 * Carries the token along, so `send` can record it without being told again.
 */
export type PreparedTransaction = ReturnType<typeof prepareTransaction> & { token: MovedToken };

/**
 * The pause between two looks for a receipt.
 */
const RECEIPT_POLL_MS = 2000;

/** The Ethereum side of a zkSync account: reads from its node and signs with the app's own signer. */
export function createEthersWallet(
  address: string,
  nodeUrl: string,
  network: NetworkRecord,
  getAuthorization: () => Authorization,
) {
  const client = createEthClient(nodeUrl);
  const node = createEthereumClient(nodeUrl);

  const estimateGas = ({ to, data, value = '0' }: TransactionRequest) =>
    node.getEstimateGas({ from: address, to, data, value: toHex(value) });

  // Asks until there is a receipt, with no limit of its own, so a transaction that never gets into
  // a block keeps the caller waiting. An error from the node ends the wait as well.
  async function waitForBlock(hash: string): Promise<void> {
    for (;;) {
      const receipt = await node.getTransactionReceipt(hash);
      if (receipt) {
        // In a receipt '0x0' means that the transaction is in a block but was reverted.
        if (receipt.status === '0x0') throw new Error('transaction reverted');
        return;
      }
      await delay(RECEIPT_POLL_MS);
    }
  }

  // Values that the request gives are kept as they are. The nonce starts from the node's count and
  // goes through getFreeNonce with wallet and chain.
  async function fill({ to, data, value = '0', gasLimit, gasPrice }: TransactionRequest) {
    const place = { walletAddress: address, chainType: chainTypes.ETHEREUM, chainId: network.chainId };
    return {
      from: address,
      to,
      data,
      value,
      gas: gasLimit ?? String(await estimateGas({ to, data, value })),
      gasPrice: gasPrice ?? addReserve(await node.getGasPrice()).toFixed(),
      nonce: getFreeNonce({ ...place, nonce: await node.getNonce(address) }),
    };
  }

  /** Records and broadcasts; a transaction whose arrival is unknown is followed and sent again. */
  async function broadcast(
    { signResult, signParams }: SignResult,
    token: MovedToken,
  ): Promise<SentTransaction> {
    // The fileId is left out of the record and of the raw parameters within it.
    const { fileId, ...signed } = signParams;
    // Sender and chain come last, so they win over fields of the same name in the signed
    // parameters. The raw parameters are a copy of their own, without the token's fields.
    const record: SendParams = {
      ...signed,
      ...token,
      from: address,
      chainId: network.chainId,
      contractAddress: ADDRESS_ETH,
      rawSignParams: { ...signed },
    };
    const hash = await new EthereumTx(record).send(signResult as SignedResult<'ETHEREUM'>, record);
    return { hash, wait: () => waitForBlock(hash) };
  }

  return {
    address,
    estimateGas,
    getBalance: () => node.getEtherBalance(address),
    getTokenBalance: (token: string) => node.getTokenBalance(address, token),
    // The node answers in hex, so '0x1' becomes 1.
    getChainId: async () => readQuantity(await client.request('eth_chainId')).toNumber(),
    // Runs against the latest block and changes nothing on the chain.
    call: (to: string, data: string) => client.request<string>('eth_call', [{ to, data }, 'latest']),
    signMessage: (message: string | Uint8Array) => signMessage(address, message, getAuthorization()),

    /** Makes the transaction as it will be signed. */
    async prepare(
      request: TransactionRequest,
      { symbol, decimal }: MovedToken,
    ): Promise<PreparedTransaction> {
      const filled = { chainType: chainTypes.ETHEREUM, ...(await fill(request)) };
      return { ...prepareTransaction(filled, { symbol, network }), token: { symbol, decimal } };
    },

    // Takes only what `prepare` made, so the fee and nonce are the ones settled there.
    send: async (prepared: PreparedTransaction) =>
      broadcast(await signTransaction(prepared, getAuthorization()), prepared.token),

    /** The signing sheet shows an allowance, and finds its fee and nonce. */
    async approve({ to, data }: TransactionRequest, { symbol, decimal }: MovedToken) {
      // Only target and data are taken from the request; a value, gas limit or gas price in it has
      // no effect.
      const request = { chainType: chainTypes.ETHEREUM, from: address, to, data, value: '0' };
      return broadcast(await signApproval(request, { symbol, network }), { symbol, decimal });
    },
  };
}

export type EthersWallet = ReturnType<typeof createEthersWallet>;
