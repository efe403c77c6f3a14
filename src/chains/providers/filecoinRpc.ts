import { jsonrpc } from '@/services/http/client';
import { makeRpcClient } from './rpcClient';

type Sender = (method: string, params?: unknown) => Promise<unknown>;
type Operation = <Result = unknown>(params?: unknown) => Promise<Result>;

/** Takes any further operation as well; these are the ones that the app calls. */
export type LotusClient = Record<
  | 'chainHead'
  | 'walletBalance'
  | 'stateGetActor'
  | 'ChainGetMessage'
  | 'StateSearchMsg'
  | 'gasEstimateFeeCap'
  | 'gasEstimateGasLimit'
  | 'mpoolPush',
  Operation
>;
export type BCDBClient = Record<'getTxListByAddress' | 'getTxByHash' | 'getConfiguration', Operation>;

/** Turns operation names into methods of a Lotus node and of the wallet server. */
export class FilecoinRPCProvider {
  readonly LOTUS_RPC_SCOPE = 'Filecoin';
  readonly BCDB_RPC_SCOPE = 'wallet';

  readonly senders = {
    LOTUS: this.genSender(() => this.lotusRPCurl),
    BCDB: this.genSender(() => this.bcdbRPCurl),
  };

  constructor(
    public lotusRPCurl: string,
    public bcdbRPCurl: string,
  ) {}

  genSender(getUrl: () => string): Sender {
    return (method, params) => jsonrpc.get(getUrl(), method, params);
  }

  getProvider<Client extends object>(sender: Sender, toMethod: (operation: string) => string): Client {
    return makeRpcClient((operation, params) => sender(toMethod(operation), params));
  }

  getLotusClient(): LotusClient {
    return this.getProvider(this.senders.LOTUS, (operation) =>
      this.genRPCMethod(this.LOTUS_RPC_SCOPE, this.convertMethodNameToUpperCamel(operation)),
    );
  }

  getBCDBClient(): BCDBClient {
    return this.getProvider(this.senders.BCDB, (operation) =>
      this.genRPCMethod(this.BCDB_RPC_SCOPE, operation),
    );
  }

  convertMethodNameToUpperCamel(name: string): string {
    return name.replace(/^[a-z]/, (letter) => letter.toUpperCase());
  }

  genRPCMethod(scope: string, name: string): string {
    return `${scope}.${name}`;
  }
}
