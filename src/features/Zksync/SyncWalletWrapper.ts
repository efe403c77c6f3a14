/*
 * Ties an Ethereum address to its zkSync account and carries out balance reads, allowances,
 * deposits and payments. `at` hands out one shared instance for each cache key and renews its
 * wallets when another node is selected. Work on zkSync waits for `createSyncWallet`, which makes
 * the wallet once and shares the promise; work on Ethereum goes through `ethWallet`. Signing takes
 * the authorization from `safetyCache`, so `setSafetyCache` has to come before anything that
 * signs, and `cleanSafetyCache` after it.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { type BigNumber, toBN } from '@/base/math';
import { encodeApproveData, encodeApproveQueryData } from '@/chains/ethereum/callData';
import { isRefusedByChain } from '@/chains/failures/refusedCall';
import { encodeDeposit } from '@/chains/zksync/deposits';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import type { SealedZksyncPayment } from '@/wallet/signer/zksync';
import { createSyncProvider } from './client/provider';
import { createZkWallet, type SubmittedTx, type ZkWallet } from './client/zkWallet';
import {
  createEthersWallet,
  type EthersWallet,
  type PreparedTransaction,
  type SentTransaction,
} from './EthersWallet';
import { getOwnDecimals } from './ownDecimals';
import type { Authorization } from './signing';
import { getCacheKey, getZkConfig } from './zkConfig';

/**
 * Stands in as the gas limit where no estimate can be had, as before the token has been allowed.
 */
const RECOMMENDED_DEPOSIT_GAS = '300000';
/**
 * Half of the uint256 range. An allowance from here on counts as unlimited, so one granted as
 * `MAX_APPROVAL` still passes after a token has counted deposits off it: 2^256 - 1 less 10^18 is
 * far above 2^255.
 */
const APPROVED_FROM = toBN(2).pow(255);
/**
 * The largest uint256. 2^256 itself would no longer fit into the call's argument.
 */
const MAX_APPROVAL = toBN(2).pow(256).minus(1);

interface Deposit {
  depositTo: string;
  token: ZksyncToken;
  /** In base units. */
  amount: string;
  ethTxOptions: { gasLimit: string; gasPrice: string };
}

const isTokenETH = (token: string) => token === 'ETH' || token === ADDRESS_ETH;

/** The zkSync account of an Ethereum address. There is one for each address and network of zkSync. */
export class SyncWalletWrapper {
  /**
   * Entries are never removed, so an instance and its state are shared by all callers that ask for
   * the same key.
   */
  private static instancesCache = new Map<string, SyncWalletWrapper>();

  readonly chainId: number;
  readonly network: string;
  ethWallet: EthersWallet;
  private nodeUrl = '';
  zkWallet: ZkWallet | undefined;
  /**
   * Null means that nobody has authorized a signature; signing then fails with 'user_canceled'.
   */
  private safetyCache: Authorization | null = null;
  /**
   * The running or finished creation of `zkWallet`. It is cleared after a failure, which is what
   * lets the next call start again.
   */
  private making: Promise<ZkWallet> | undefined;

  private constructor(
    readonly address: string,
    public currentNetwork: NetworkRecord,
  ) {
    // `chainId` must be set before `createEthWallet` runs, as `findNodeUrl` compares the network
    // with it.
    const { chainId, network } = getZkConfig(currentNetwork.chainId);
    this.chainId = chainId;
    this.network = network;
    this.ethWallet = this.createEthWallet();
  }

  /** Resolves also when the service can't be reached; the next call tries it again. */
  static async at(address: string, network: NetworkRecord): Promise<SyncWalletWrapper> {
    const key = getCacheKey(address, network.chainId);
    const account = SyncWalletWrapper.instancesCache.get(key) ?? new SyncWalletWrapper(address, network);
    // Nothing is awaited before this, so two calls at the same time for a new key still end up
    // with one instance.
    SyncWalletWrapper.instancesCache.set(key, account);
    // Renews the wallets when none is made or being made, or when the selected node is no longer
    // the one `ethWallet` uses. A creation still running for the same node is left alone and
    // joined below. Dropping `making` matters: otherwise `createSyncWallet` would return the
    // wallet of the former node.
    if ((!account.zkWallet && !account.making) || account.findNodeUrl(network) !== account.nodeUrl) {
      account.currentNetwork = network;
      account.ethWallet = account.createEthWallet();
      account.zkWallet = undefined;
      account.making = undefined;
    }
    // The failure is dropped here only. Methods that need the wallet call `createSyncWallet`
    // themselves and pass its rejection on.
    await account.createSyncWallet().catch(() => undefined);
    return account;
  }

  /**
   * Gives the selected node only if the record's chain is the account's own, so that a node of
   * another chain isn't used.
   */
  private findNodeUrl(network: NetworkRecord): string {
    const isMatching = Number(network.chainId) === this.chainId;
    return (isMatching && getSelectedRpcUrl(network)) || '';
  }

  private createEthWallet(): EthersWallet {
    this.nodeUrl = this.findNodeUrl(this.currentNetwork);
    // The callback reads the cache when a signature is wanted, not now, so an authorization set
    // later works without a new wallet.
    return createEthersWallet(this.address, this.nodeUrl, this.currentNetwork, () => {
      if (!this.safetyCache) throw new Error('user_canceled');
      return this.safetyCache;
    });
  }

  /**
   * Callers at the same time share one promise, and after success it stays, so later calls get the
   * same wallet. The handler below runs only after `making` has been assigned, which makes the
   * comparison in it valid.
   */
  createSyncWallet(): Promise<ZkWallet> {
    if (this.making) return this.making;
    const making = this.makeSyncWallet().catch((error) => {
      // Another node may have been selected meanwhile.
      if (this.making === making) this.making = undefined;
      throw error;
    });
    this.making = making;
    return making;
  }

  private async makeSyncWallet(): Promise<ZkWallet> {
    const [provider, nodeChainId] = await Promise.all([
      createSyncProvider(getZkConfig(this.chainId).jsonrpc, (token) =>
        getOwnDecimals(this.address, this.chainId, token),
      ),
      this.ethWallet.getChainId(),
    ]);
    // The node's own answer counts, not its settings: a node that reports another chain would take
    // deposits there.
    if (nodeChainId !== this.chainId) throw new Error('network_not_match');
    this.zkWallet = createZkWallet(this.address, this.chainId, provider, this.ethWallet);
    return this.zkWallet;
  }

  /**
   * Returns each token the service lists, held or not. If only DAI is committed with '5', DAI gets
   * the balance '5', ETH gets '0', and the others have no `balance` field at all.
   */
  async getTokensWithCommittedBalances(): Promise<ZksyncToken[]> {
    const { provider, getAccountState } = await this.createSyncWallet();
    const { committed } = await getAccountState();
    return Object.values(provider.tokens).map(({ decimals, ...token }) => {
      const balance = committed.balances[token.symbol] ?? (isTokenETH(token.address) ? '0' : undefined);
      return { ...token, decimal: decimals, ...(balance !== undefined && { balance }) };
    });
  }

  /** Takes deposits and allowances. Where the service names another one than the build does, nobody gets them. */
  async getMainZkSyncContractAddress(): Promise<string> {
    const { provider } = await this.createSyncWallet();
    const { contract } = getZkConfig(this.chainId);
    if (!isUpperCaseEqual(provider.mainContract, contract)) throw new Error('invalid_contract_address');
    return contract;
  }

  isTokenETH = isTokenETH;

  private async makeDepositCall(token: string, to: string, amount: string) {
    const contract = await this.getMainZkSyncContractAddress();
    return { to: contract, ...encodeDeposit({ token, amount, to }) };
  }

  /** Rejects when the contract refuses the deposit, unless the token has to be allowed first. */
  async estimateDepositGas({ tokenAddress, to, value }: { tokenAddress: string; to: string; value: string }) {
    try {
      const call = await this.makeDepositCall(tokenAddress, to, value);
      return String(await this.ethWallet.estimateGas(call));
    } catch (error) {
      // A refusal is final only if the allowance covers the amount, for then the missing approval
      // can't be its cause. With an allowance of 0 and a deposit of 100, the refusal is expected
      // and the fixed limit is returned. Failures other than a refusal, such as a node that
      // doesn't answer, end there too.
      if (isRefusedByChain(error) && (await this.isAllowed(tokenAddress, value))) throw error;
      return RECOMMENDED_DEPOSIT_GAS;
    }
  }

  /**
   * Compares with the amount at hand, unlike `isERC20DepositsApproved`, which asks for a
   * practically unlimited allowance. An allowance that can't be read counts as not given.
   */
  private isAllowed = async (token: string, amount: string): Promise<boolean> =>
    isTokenETH(token) ||
    this.readAllowance(token).then(
      (allowance) => allowance.gte(amount),
      () => false,
    );

  /** The balance on Ethereum, in base units. */
  getEthereumBalance = (token: string): Promise<string> =>
    isTokenETH(token) ? this.ethWallet.getBalance() : this.ethWallet.getTokenBalance(token);

  /** What zkSync's contract may take of a token, in base units. */
  private async readAllowance(token: string): Promise<BigNumber> {
    const contract = await this.getMainZkSyncContractAddress();
    return toBN(await this.ethWallet.call(token, encodeApproveQueryData(contract, this.address)));
  }

  async isERC20DepositsApproved(token: string): Promise<boolean> {
    if (isTokenETH(token)) throw new Error('ETH token does not need approval.');
    return (await this.readAllowance(token)).gte(APPROVED_FROM);
  }

  private async makeApproval(token: string, amount: BigNumber) {
    if (isTokenETH(token)) throw new Error('ETH token does not need approval.');
    // The call goes to the token's contract; zkSync's contract is only the spender named in its
    // data.
    return { to: token, data: encodeApproveData(await this.getMainZkSyncContractAddress(), amount) };
  }

  async approveERC20TokenDeposits(
    { address, ...token }: ZksyncToken,
    amount = MAX_APPROVAL,
  ): Promise<SentTransaction> {
    return this.ethWallet.approve(await this.makeApproval(address, amount), token);
  }

  /** Some tokens change no allowance that isn't 0. */
  async isApprovalRefused(token: string): Promise<boolean> {
    // Only estimates the approval and sends nothing. True means that the chain refused it; an
    // estimate that fails for another reason gives false.
    const approval = await this.makeApproval(token, MAX_APPROVAL);
    return this.ethWallet.estimateGas(approval).then(() => false, isRefusedByChain);
  }

  /** Makes the deposit as it will be signed, for the user to see. */
  async prepareDeposit({ depositTo, token, amount, ethTxOptions }: Deposit): Promise<PreparedTransaction> {
    const call = await this.makeDepositCall(token.address, depositTo, amount);
    // The gas options are spread last, so that the chosen limit and price win over any in the
    // call.
    return this.ethWallet.prepare({ ...call, ...ethTxOptions }, token);
  }

  /**
   * Sends the object made by `prepareDeposit` as it is, so that what was shown is what gets
   * signed.
   */
  deposit = (prepared: PreparedTransaction): Promise<SentTransaction> => this.ethWallet.send(prepared);

  /** Makes a payment as the user has seen it; the account's first one gives it a signing key before. */
  async pay(payment: SealedZksyncPayment, isFast?: boolean): Promise<SubmittedTx> {
    const wallet = await this.createSyncWallet();
    // The key change has to be complete before the payment, and it uses up a nonce itself. The
    // payment therefore takes the one that follows it; with a key already set, no nonce is handed
    // over.
    const nonce = (await this.isSigningKeySet()) ? undefined : await this.setSigningKey(payment);
    return wallet.pay(payment, isFast, nonce);
  }

  async getChangePublicKeyFee(feeToken: string): Promise<string> {
    const wallet = await this.createSyncWallet();
    if (await wallet.isSigningKeySet()) return '0';
    return (await wallet.getFee({ ChangePubKey: 'ECDSA' }, this.address, feeToken)).totalFee;
  }

  async isSigningKeySet(): Promise<boolean> {
    return (await this.createSyncWallet()).isSigningKeySet();
  }

  /** Nothing has been paid yet, so that every failure may be followed by another try. */
  async setSigningKey(payment: SealedZksyncPayment): Promise<number> {
    try {
      const change = await (await this.createSyncWallet()).setSigningKey(payment);
      await change.awaitReceipt();
      return change.nextNonce;
    } catch (error) {
      // Callers get a plain `Error` with the same message; the class and further fields of the
      // first one are found only under `cause`.
      throw new Error((error as Error).message, { cause: error });
    }
  }

  /**
   * Stays in force for each later signature of this shared instance until `cleanSafetyCache` is
   * called.
   */
  setSafetyCache(authorization: Authorization): void {
    this.safetyCache = authorization;
  }

  cleanSafetyCache(): void {
    this.safetyCache = null;
  }
}
