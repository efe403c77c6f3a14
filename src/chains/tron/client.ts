import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { doNothing } from '@/base/errorReporter';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { readText } from '@/chains/ethereum/client';
import { tronWebHolder } from '@/chains/providers/providers';
import type { TronResource, TronTransaction } from '@/chains/providers/tronTransactions';
import {
  createTronWebByProvider,
  type TronAccount,
  type TronContractCall,
  type TronWeb,
} from '@/chains/providers/tronWeb';
import { getTRC10TokenByAddress, getTRC20TokenByAddress } from './assets';
import { tronErrorMessageFormat } from './errors';
import { getTransactions } from './history';

/** In sun: the most that a call of a token's contract may cost. */
export const FEE_LIMIT = 100_000_000;
/** In sun, for a byte and for a unit of energy; the network votes on both. */
export const usualPrices = { bandwidth: 1000, energy: 100 };
export type ResourcePrices = typeof usualPrices;

const TRX_DECIMALS = 6;

function getTronWeb(): TronWeb {
  if (!tronWebHolder.tronWeb) throw new Error('network_request_failed');
  return tronWebHolder.tronWeb;
}

/** Nothing when the node cannot tell. */
export async function getBlockNumber(client?: TronWeb): Promise<number | undefined> {
  try {
    return (await (client ?? getTronWeb()).getCurrentBlock()).block_header.raw_data.number;
  } catch {
    return undefined;
  }
}

export async function getAccount(address: string): Promise<TronAccount> {
  return getTronWeb().getAccount(address);
}

/** Whether a key holds the account, and not a contract. */
export async function isEOA(address: string): Promise<boolean> {
  return (await getAccount(address)).type !== 'Contract';
}

/** The account with what it may spend of the chain's resources; the balance is in sun. */
export async function getAccountResources(address: string) {
  const account = await getAccount(address);
  const limits = await getTronWeb().getAccountResources(address);
  const {
    freeNetLimit = 0,
    freeNetUsed = 0,
    NetLimit = 0,
    NetUsed = 0,
    EnergyLimit = 0,
    EnergyUsed = 0,
  } = limits;
  return {
    account,
    resource: {
      balance: account.balance ?? 0,
      freeBandwidthPoints: freeNetLimit,
      freeBandwidthPointsUsed: freeNetUsed,
      frozeBandwidthPoints: NetLimit,
      frozenBandwidthPointsUsed: NetUsed,
      totalBandwidthPoints: freeNetLimit + NetLimit,
      totalBandwidthPointsUsed: freeNetUsed + NetUsed,
      totalEnergy: EnergyLimit,
      totalEnergyUsed: EnergyUsed,
    },
  };
}

const isPrice = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;

/** The usual prices where the node doesn't tell. */
export async function getResourcePrices(): Promise<ResourcePrices> {
  try {
    const { chainParameter } = await getTronWeb().getChainParameters();
    const read = (name: string, usual: number) => {
      const value = chainParameter?.find(({ key }) => key === name)?.value;
      return isPrice(value) ? value : usual;
    };
    return {
      bandwidth: read('getTransactionFee', usualPrices.bandwidth),
      energy: read('getEnergyFee', usualPrices.energy),
    };
  } catch {
    return usualPrices;
  }
}

export async function sendRawTransaction(signed: TronTransaction) {
  return getTronWeb().sendRawTransaction(signed);
}

export async function getTransaction(id: string) {
  return getTronWeb().getTransaction(id);
}

export async function getConfirmedTransaction(id: string) {
  return getTronWeb().getConfirmedTransaction(id);
}

const WORD_LENGTH = 64;

export async function getTRC20Balance(owner: string, contract: string): Promise<string> {
  const { constant_result } = await getTronWeb().triggerConstantContract({
    contract,
    method: 'balanceOf(address)',
    parameters: [{ type: 'address', value: owner }],
    from: owner,
  });
  const balance = toBN(`0x${constant_result?.[0]?.slice(0, WORD_LENGTH)}`);
  // An address without a contract answers with nothing.
  if (balance.isNaN()) throw new Error('invalid_response');
  return balance.toFixed();
}

const MAX_DECIMALS = 255;

/** What the given node says that the token's contract says. */
export async function describeTRC20(nodeUrl: string, contract: string, from: string) {
  const node = createTronWebByProvider(nodeUrl);
  const call = async (method: string) =>
    `0x${(await node.triggerConstantContract({ contract, method, parameters: [], from })).constant_result?.[0]}`;
  const naming = call('symbol()').then(readText);
  naming.catch(doNothing);
  const decimals = toBN(await call('decimals()'));
  if (!decimals.lte(MAX_DECIMALS)) throw new Error('invalid_response');
  return { decimal: decimals.toNumber(), symbol: await naming.catch(() => undefined) };
}

/** The same for a token without a contract. */
export async function describeTRC10(nodeUrl: string, tokenId: string) {
  const node = createTronWebByProvider(nodeUrl);
  const { id, abbr = '', precision = 0 } = await node.getAsset(tokenId);
  if (String(id) !== tokenId) throw new Error('invalid_response');
  return { decimal: precision, symbol: node.toAscii(abbr) };
}

/** In base units and the tokens' order: null where the node failed, nothing for what is no token. */
export async function getBalance(
  address: string,
  tokenAddresses: string[],
): Promise<(string | number | null | undefined)[]> {
  const { balance = 0, assetV2 = [] } = await getAccount(address);
  return Promise.all(
    tokenAddresses.map((token) => {
      switch (getAssetType(token)) {
        case AssetType.TRX:
          return balance;
        case AssetType.TRC10:
          return assetV2.find(({ key }) => key === token)?.value ?? 0;
        case AssetType.TRC20:
          return getTRC20Balance(address, token).catch(() => null);
        default:
          return undefined;
      }
    }),
  );
}

interface Trc20Transfer {
  contract: string;
  from: string;
  to: string;
  amount: Numeric;
  decimal: number;
}

const toTransferCall = ({ contract, from, to, amount, decimal }: Trc20Transfer): TronContractCall => ({
  contract,
  method: 'transfer(address,uint256)',
  parameters: [
    { type: 'address', value: to },
    { type: 'uint256', value: fromUnitToDecimal(amount, decimal).toFixed() },
  ],
  from,
});

/** The energy that sending a TRC-20 token will take; the amount is in whole units. */
export async function estimateTransferEnergy({
  contractAddress,
  walletAddress,
  amount,
  decimal,
  receiveAddress,
}: {
  contractAddress: string;
  walletAddress: string;
  amount: Numeric;
  decimal: number;
  receiveAddress: string;
}): Promise<number> {
  const call = toTransferCall({
    contract: contractAddress,
    from: walletAddress,
    to: receiveAddress,
    amount,
    decimal,
  });
  const { energy_required } = await getTronWeb().estimateEnergy(call);
  if (energy_required !== undefined) return energy_required;
  // Few nodes estimate; all of them tell what a trial run has taken.
  const trial: object = await getTronWeb().triggerConstantContract(call);
  const { energy_used, transaction } = trial as {
    energy_used?: number;
    transaction?: { ret?: { ret?: string }[] };
  };
  // What the contract refuses costs its energy all the same.
  const isRefused = transaction?.ret?.[0]?.ret === 'FAILED';
  if (energy_used === undefined || isRefused) throw new Error('contract_validate_error');
  return energy_used;
}

async function explainFailure<Result>(build: () => Promise<Result>): Promise<Result> {
  try {
    return await build();
  } catch (error) {
    throw tronErrorMessageFormat(error);
  }
}

export interface TronTransfer {
  from: string;
  to: string;
  /** In whole units. */
  amount: Numeric;
  tokenAddress: string;
  decimal: number;
}

/** The unsigned transaction; nothing for an address that is no token. */
export const buildTransferTxAsync = ({ from, to, amount, tokenAddress, decimal }: TronTransfer) =>
  explainFailure(async (): Promise<TronTransaction | undefined> => {
    const tronWeb = getTronWeb();
    const toBaseUnits = (decimals: number) => fromUnitToDecimal(amount, decimals).toFixed();
    switch (getAssetType(tokenAddress)) {
      case AssetType.TRX:
        return tronWeb.sendTrx({ from, to, amount: toBaseUnits(TRX_DECIMALS) });
      case AssetType.TRC10:
        return tronWeb.sendToken({ from, to, amount: toBaseUnits(decimal), tokenId: tokenAddress });
      case AssetType.TRC20: {
        const call = toTransferCall({ contract: tokenAddress, from, to, amount, decimal });
        return tronWeb.triggerSmartContract({ ...call, feeLimit: FEE_LIMIT });
      }
      default:
        return undefined;
    }
  });

export interface TronApproval {
  /** The token. */
  contract: string;
  from: string;
  spender: string;
  /** In base units. */
  amount: Numeric;
}

/** Lets the spender take so much of a token, in place of what it was allowed before. */
export const buildApproveTxAsync = ({ contract, from, spender, amount }: TronApproval) =>
  explainFailure(async () =>
    getTronWeb().triggerSmartContract({
      contract,
      method: 'approve(address,uint256)',
      parameters: [
        { type: 'address', value: spender },
        { type: 'uint256', value: toBN(amount).toFixed() },
      ],
      from,
      feeLimit: FEE_LIMIT,
    }),
  );

export interface TronUnfreeze {
  resource?: TronResource;
  ownerAddress: string;
  receiverAddress?: string;
  permissionId?: number;
}

export interface TronFreeze extends TronUnfreeze {
  /** In sun. */
  amount: number | string;
  /** In days. */
  duration?: number;
}

const toOwnership = ({ resource, ownerAddress, receiverAddress, permissionId }: TronUnfreeze) => ({
  owner: ownerAddress,
  receiver: receiverAddress,
  resource,
  permissionId,
});

/** Locks TRX up for bandwidth or energy. */
export const buildFreezeBalanceTxAsync = ({ amount, duration = 3, ...ownership }: TronFreeze) =>
  explainFailure(async () => getTronWeb().freezeBalance({ ...toOwnership(ownership), amount, duration }));

export const buildUnfreezeBalanceTxAsync = (ownership: TronUnfreeze) =>
  explainFailure(async () => getTronWeb().unfreezeBalance(toOwnership(ownership)));

export const tronClient = {
  getBlockNumber,
  getAccount,
  isEOA,
  getAccountResources,
  sendRawTransaction,
  getTransaction,
  getConfirmedTransaction,
  getTRC20Balance,
  getBalance,
  estimateTransferEnergy,
  buildTransferTxAsync,
  buildApproveTxAsync,
  buildFreezeBalanceTxAsync,
  buildUnfreezeBalanceTxAsync,
  getTRC10TokenByAddress,
  getTRC20TokenByAddress,
  getTransactions,
};
