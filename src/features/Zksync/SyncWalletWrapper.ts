import { AbiCoder, id as hashText } from 'ethers';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import { encodeApproveData, encodeApproveQueryData } from '@/chains/ethereum/callData';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { type AccountState, createSyncProvider } from './client/provider';
import { createZkWallet, type SubmittedTx, type ZkPayment, type ZkWallet } from './client/zkWallet';
import { createEthersWallet, type EthersWallet, type SentTransaction } from './EthersWallet';
import { getOwnDecimals } from './ownDecimals';
import type { Authorization } from './signing';
import { getCacheKey, getZkConfig } from './zkConfig';

const RECOMMENDED_DEPOSIT_GAS = '300000';
const APPROVED_FROM = toBN(2).pow(255);
const MAX_APPROVAL = toBN(2).pow(256).minus(1);
const ETH_DECIMALS = 18;

interface Deposit {
  depositTo: string;
  token: string;
  /** In base units. */
  amount: string;
  ethTxOptions: { gasLimit: string; gasPrice: string };
}

interface Withdrawal extends Omit<ZkPayment, 'to'> {
  ethAddress: string;
  fastProcessing: boolean;
}

const encodeCall = (name: string, types: string[], values: unknown[]) =>
  hashText(`${name}(${types.join(',')})`).slice(0, 10) +
  AbiCoder.defaultAbiCoder().encode(types, values).slice(2);

const isTokenETH = (token: string) => token === 'ETH' || token === ADDRESS_ETH;

/** The zkSync account of an Ethereum address. There is one for each address and network of zkSync. */
export class SyncWalletWrapper {
  private static instancesCache = new Map<string, SyncWalletWrapper>();

  readonly chainId: number;
  readonly network: string;
  ethWallet: EthersWallet;
  zkWallet: ZkWallet | undefined;
  state: AccountState | undefined;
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

  async bindAccountState(): Promise<AccountState> {
    const wallet = await this.createSyncWallet();
    this.state = await wallet.getAccountState();
    return this.state;
  }

  async getTokensWithCommittedBalances(): Promise<ZksyncToken[]> {
    const { provider } = await this.createSyncWallet();
    const { committed } = await this.bindAccountState();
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
    return isTokenETH(token)
      ? { to: contract, data: encodeCall('depositETH', ['address'], [to]), value: amount }
      : {
          to: contract,
          data: encodeCall('depositERC20', ['address', 'uint104', 'address'], [token, amount, to]),
          value: '0',
        };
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

  async approveERC20TokenDeposits(token: string): Promise<SentTransaction> {
    if (isTokenETH(token)) throw new Error('ETH token does not need approval.');
    const { provider } = await this.createSyncWallet();
    const { symbol, decimals, address } = provider.findToken(token);
    const data = encodeApproveData(await this.getMainZkSyncContractAddress(), MAX_APPROVAL);
    return this.ethWallet.sendTransaction({ to: address, data }, { symbol, decimal: decimals }, true);
  }

  async prepareSignerAndKey(skipsSigner = false): Promise<void> {
    if (!this.state) await this.bindAccountState();
    if (!skipsSigner) await (await this.createSyncWallet()).createSigner();
  }

  async deposit({ depositTo, token, amount, ethTxOptions }: Deposit): Promise<{ ethTx: SentTransaction }> {
    const { provider } = await this.createSyncWallet();
    const { symbol, decimals } = provider.findToken(token);
    const call = await this.makeDepositCall(token, depositTo, amount);
    const moved = { symbol, decimal: isTokenETH(token) ? ETH_DECIMALS : decimals };
    return { ethTx: await this.ethWallet.sendTransaction({ ...call, ...ethTxOptions }, moved) };
  }

  /** A new signing key takes the account's first nonce. */
  private async prepareNonce(token: string, nonce: number | undefined): Promise<number | undefined> {
    await this.prepareSignerAndKey();
    if (await this.isSigningKeySet()) return nonce;
    await this.setSigningKey(token);
    return 1;
  }

  async transfer(payment: ZkPayment): Promise<SubmittedTx> {
    const wallet = await this.createSyncWallet();
    return wallet.transfer({ ...payment, nonce: await this.prepareNonce(payment.token, payment.nonce) });
  }

  async withdraw({ ethAddress, fastProcessing, ...payment }: Withdrawal): Promise<SubmittedTx> {
    const wallet = await this.createSyncWallet();
    const nonce = await this.prepareNonce(payment.token, payment.nonce);
    return wallet.withdraw({ ...payment, to: ethAddress, isFast: fastProcessing, nonce });
  }

  async getChangePublicKeyFee(feeToken: string): Promise<string> {
    const wallet = await this.createSyncWallet();
    if ((await this.bindAccountState()).committed.nonce >= 1) return '0';
    return (await wallet.getFee({ ChangePubKey: 'ECDSA' }, this.address, feeToken)).totalFee;
  }

  async isSigningKeySet(): Promise<boolean> {
    return (await this.createSyncWallet()).isSigningKeySet();
  }

  /** Nothing has been paid yet, so that every failure may be followed by another try. */
  async setSigningKey(feeToken: string): Promise<void> {
    try {
      const change = await (await this.createSyncWallet()).setSigningKey(feeToken);
      await change.awaitReceipt();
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
