import { chainTypes } from '@/base/chainTypes';
import { makeRpcClient } from '@/chains/providers/rpcClient';
import { jsonrpc } from '@/services/http/client';
import { getBlockchainHost } from '@/services/http/hosts';

type Sender = (method: string, params?: unknown) => Promise<unknown>;

/** Takes any further operation as well; these are the ones that the app calls. */
type Client = Record<
  | 'getTxListByAddress'
  | 'getTxByHash'
  | 'getBakerInfo'
  | 'getBakerLists'
  | 'getDelegateTxByHash'
  | 'getDelegateTxsListByAddress',
  <Result = unknown>(params?: unknown) => Promise<Result>
>;

/** Turns operation names into methods of the wallet server. */
export class TezosRPCProvider {
  readonly BCDB_RPC_SCOPE = 'wallet';

  getBCDBEndpoint = (): string => getBlockchainHost(chainTypes.TEZOS);

  genSender(getUrl: () => string): Sender {
    return (method, params) => jsonrpc.get(getUrl(), method, params);
  }

  genRPCMethod(scope: string, name: string): string {
    return `${scope}.${name}`;
  }

  getProvider(sender: Sender, toMethod: (operation: string) => string): Client {
    return makeRpcClient((operation, params) => sender(toMethod(operation), params));
  }

  getBCDBClient(): Client {
    return this.getProvider(this.genSender(this.getBCDBEndpoint), (operation) =>
      this.genRPCMethod(this.BCDB_RPC_SCOPE, operation),
    );
  }
}

/** Reads the host on every call. */
export const walletServer = new TezosRPCProvider().getBCDBClient();
