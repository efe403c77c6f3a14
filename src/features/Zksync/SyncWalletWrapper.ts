import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import { encodeApproveData, encodeApproveQueryData } from '@/chains/ethereum/callData';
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

const RECOMMENDED_DEPOSIT_GAS = '300000';
const APPROVED_FROM = toBN(2).pow(255);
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
  private static instancesCache = new Map<string, SyncWalletWrapper>();

  readonly chainId: number;
  readonly network: string;
  ethWallet: EthersWallet;
  zkWallet: ZkWallet | undefined;
  private safetyCache: Authorization | null = null;
  private making: Promise<ZkWallet> | undefined;

  private constructor(
    readonly address: string,
    public currentNetwork: NetworkRecord,
  ) {
    const { chainId, network } = getZkConfig(currentNetwork.chainId);
    this.chainId = chainId;
    this.network = network;
    this.ethWallet = this.createEthWallet();
  }

  /** Resolves also when the service can't be reached; the next call tries it again. */
  static async at(address: string, network: NetworkRecord): Promise<SyncWalletWrapper> {
    const key = getCacheKey(address, network.chainId);
    const account = SyncWalletWrapper.instancesCache.get(key) ?? new SyncWalletWrapper(address, network);
    SyncWalletWrapper.instancesCache.set(key, account);
    if (!account.zkWallet && !account.making) {
      account.currentNetwork = network;
      account.ethWallet = account.createEthWallet();
    }
    await account.createSyncWallet().catch(() => undefined);
    return account;
  }

  private createEthWallet(): EthersWallet {
    const isMatching = Number(this.currentNetwork.chainId) === this.chainId;
    const nodeUrl = (isMatching && getSelectedRpcUrl(this.currentNetwork)) || '';
    return createEthersWallet(this.address, nodeUrl, this.currentNetwork, () => {
      if (!this.safetyCache) throw new Error('user_canceled');
      return this.safetyCache;
    });
  }

  createSyncWallet(): Promise<ZkWallet> {
    this.making ??= this.makeSyncWallet().catch((error) => {
      this.making = undefined;
      throw error;
    });
    return this.making;
  }

  private async makeSyncWallet(): Promise<ZkWallet> {
    const [provider, nodeChainId] = await Promise.all([
      createSyncProvider(getZkConfig(this.chainId).jsonrpc, (token) =>
        getOwnDecimals(this.address, this.chainId, token),
      ),
      this.ethWallet.getChainId(),
    ]);
    if (nodeChainId !== this.chainId) throw new Error('network_not_match');
    this.zkWallet = createZkWallet(this.address, this.chainId, provider, this.ethWallet);
    return this.zkWallet;
  }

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

  async estimateDepositGas({ tokenAddress, to, value }: { tokenAddress: string; to: string; value: string }) {
    try {
      const call = await this.makeDepositCall(tokenAddress, to, value);
      return String(await this.ethWallet.estimateGas(call));
    } catch {
      return RECOMMENDED_DEPOSIT_GAS;
    }
  }

  /** The balance on Ethereum, in base units. */
  getEthereumBalance = (token: string): Promise<string> =>
    isTokenETH(token) ? this.ethWallet.getBalance() : this.ethWallet.getTokenBalance(token);

  async isERC20DepositsApproved(token: string): Promise<boolean> {
    if (isTokenETH(token)) throw new Error('ETH token does not need approval.');
    const contract = await this.getMainZkSyncContractAddress();
    const allowance = await this.ethWallet.call(token, encodeApproveQueryData(contract, this.address));
    return toBN(allowance).gte(APPROVED_FROM);
  }

  async approveERC20TokenDeposits({ address, ...token }: ZksyncToken): Promise<SentTransaction> {
    if (isTokenETH(address)) throw new Error('ETH token does not need approval.');
    const data = encodeApproveData(await this.getMainZkSyncContractAddress(), MAX_APPROVAL);
    return this.ethWallet.approve({ to: address, data }, token);
  }

  /** Makes the deposit as it will be signed, for the user to see. */
  async prepareDeposit({ depositTo, token, amount, ethTxOptions }: Deposit): Promise<PreparedTransaction> {
    const call = await this.makeDepositCall(token.address, depositTo, amount);
    return this.ethWallet.prepare({ ...call, ...ethTxOptions }, token);
  }

  deposit = (prepared: PreparedTransaction): Promise<SentTransaction> => this.ethWallet.send(prepared);

  /** Makes a payment as the user has seen it; the account's first one gives it a signing key before. */
  async pay(payment: SealedZksyncPayment, isFast?: boolean): Promise<SubmittedTx> {
    const wallet = await this.createSyncWallet();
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
      throw new Error((error as Error).message, { cause: error });
    }
  }

  setSafetyCache(authorization: Authorization): void {
    this.safetyCache = authorization;
  }

  cleanSafetyCache(): void {
    this.safetyCache = null;
  }
}
