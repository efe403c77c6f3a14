/*
 * Speaks JSON-RPC with a zkSync service and turns its answers into checked values. Creating a
 * provider requests the contract address and the token list together and fails if either is
 * malformed; afterwards tokens are looked up in that list, while the other methods send one
 * request each. Malformed values throw `invalid_response`, whereas an error reported by the
 * service becomes a `ServiceRefusal`, which lets `zkWallet.ts` tell a refused transaction from one
 * with an unknown outcome.
 */
import { isETHAddress } from '@/base/addresses/addresses';
import { TIMEOUT } from '@/base/constants';
import { gatewayHttpClient } from '@/platform/gateway';

export interface ServiceToken {
  address: string;
  id: number;
  symbol: string;
  decimals: number;
}

export interface AccountState {
  /** Nothing for an address that zkSync doesn't know yet. */
  id?: number;
  committed: {
    /** In base units, by the tokens' symbols. */
    balances: Record<string, string>;
    /**
     * The next transaction is signed with this number; a payment right after a new signing key
     * takes one more.
     */
    nonce: number;
    /** "sync:" and 40 hexadecimal digits, all 0 while the account has no signing key. */
    pubKeyHash: string;
  };
}

export type FeeKind = 'Transfer' | 'Withdraw' | 'FastWithdraw' | { ChangePubKey: 'ECDSA' };

interface RpcError {
  code: number;
  message: string;
}

/** The service's own refusal of a call. */
export class ServiceRefusal extends Error {
  /**
   * The wording matters: `failures.ts` searches the text for "zkSync API response error" and for
   * codes such as "code 101".
   */
  constructor(readonly jrpcError: RpcError) {
    super(`zkSync API response error: code ${jrpcError.code}; message: ${jrpcError.message}`);
  }
}

export interface Receipt {
  executed: boolean;
  success?: boolean | null;
  failReason?: string | null;
}

const MAX_DECIMALS = 255;

/**
 * Amounts stay strings, since base units can exceed what a number holds exactly. "300" and 300
 * both give "300"; "", "1.5", "-1" and null throw.
 */
function readAmount(value: unknown): string {
  const text = String(value);
  if (!/^\d+$/.test(text)) throw new Error('invalid_response');
  return text;
}

/**
 * Numeric strings throw too, as `Number.isInteger('7')` is false. The limit itself is allowed: 255
 * decimals pass, 256 don't.
 */
function readInteger(value: unknown, limit = Number.MAX_SAFE_INTEGER): number {
  if (!Number.isInteger(value) || Number(value) < 0 || Number(value) > limit) {
    throw new Error('invalid_response');
  }
  return Number(value);
}

function readAddress(value: unknown): string {
  if (!isETHAddress(value)) throw new Error('invalid_response');
  return String(value);
}

/** What the wallet itself knows of a token's decimals outweighs what the service says. */
type OwnDecimals = (address: string) => number | undefined;

/**
 * The symbol comes from the entry's key. A null answer gives an empty table, but a single bad
 * entry throws and so prevents the provider from being created.
 */
function readTokens(
  answer: Record<string, Partial<ServiceToken>>,
  getOwnDecimals: OwnDecimals,
): Record<string, ServiceToken> {
  const tokens = Object.entries(answer ?? {}).map(([symbol, token]) => {
    const address = readAddress(token.address);
    const told = readInteger(token.decimals, MAX_DECIMALS);
    return {
      address,
      id: readInteger(token.id),
      symbol,
      // Asked again at each read, so the wallet's current knowledge counts. If the service said 8
      // and the wallet knows 6, this gives 6.
      get decimals() {
        return getOwnDecimals(address) ?? told;
      },
    };
  });
  return Object.fromEntries(tokens.map((token) => [token.symbol, token]));
}

/**
 * A null id becomes undefined, so callers have one value to test for. The key hash is required
 * even then, while missing balances count as none.
 */
function readState({ id, committed }: Partial<AccountState>): AccountState {
  const { balances = {}, nonce, pubKeyHash } = committed ?? {};
  if (!/^sync:[0-9a-f]{40}$/i.test(pubKeyHash ?? '')) throw new Error('invalid_response');
  return {
    id: id === undefined || id === null ? undefined : readInteger(id),
    committed: {
      balances: Object.fromEntries(
        Object.entries(balances).map(([symbol, balance]) => [symbol, readAmount(balance)]),
      ),
      nonce: readInteger(nonce),
      pubKeyHash: String(pubKeyHash),
    },
  };
}

/** Talks to the service of one zkSync network, whose contract and tokens it learns first. */
export async function createSyncProvider(url: string, getOwnDecimals: OwnDecimals) {
  async function request<Result>(method: string, params: unknown[] | null = null): Promise<Result> {
    const body = { id: 1, jsonrpc: '2.0', method, params };
    const { data } = await gatewayHttpClient.post<{ result?: Result; error?: RpcError }>(url, body, {
      timeout: TIMEOUT,
    });
    // Must come before the check for a result, since a JSON-RPC error carries none. A null result
    // passes; only undefined counts as missing.
    if (data?.error) throw new ServiceRefusal(data.error);
    if (data?.result === undefined) throw new Error('invalid_response');
    return data.result;
  }

  const [{ mainContract }, tokenAnswer] = await Promise.all([
    request<{ mainContract: string }>('contract_address'),
    request<Record<string, Partial<ServiceToken>>>('tokens'),
  ]);
  const tokens = readTokens(tokenAnswer, getOwnDecimals);

  return {
    mainContract: readAddress(mainContract),
    tokens,
    /** Finds a token by its symbol or address. */
    findToken(token: string): ServiceToken {
      // Symbols must match exactly, addresses in any letter case.
      const found = Object.values(tokens).find(
        ({ symbol, address }) => symbol === token || address.toLowerCase() === token.toLowerCase(),
      );
      if (!found) throw new Error(`Token ${token} is not supported`);
      return found;
    },
    getState: async (address: string) =>
      readState(await request<Partial<AccountState>>('account_info', [address])),
    async getTransactionFee(kind: FeeKind, address: string, token: string) {
      const { totalFee } = await request<{ totalFee: unknown }>('get_tx_fee', [kind, address, token]);
      return { totalFee: readAmount(totalFee) };
    },
    submitTx: (tx: object, signature: object | null, fastProcessing = false) =>
      request<string>('tx_submit', [tx, signature, fastProcessing]),
    getTxReceipt: (hash: string) => request<Receipt>('tx_info', [hash]),
  };
}

export type SyncProvider = Awaited<ReturnType<typeof createSyncProvider>>;
