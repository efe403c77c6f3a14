import type { ChainId } from '@/base/caip2';
import type { BigNumber, Numeric } from '@/base/math';
import type { Amount, AssetTokenRecord, FeeGears } from '@/store/models/types';

/**
 * A chosen fee on its way from a fee-setting screen to the form: the receiver merges the fields it is given
 * into what it holds. Which fields a record has depends on the chain family; amounts are in base units.
 */
export interface FeeChoice {
  /** Gas price and Filecoin families. */
  currentGas?: Numeric;
  currentGasPrice?: Numeric;
  /** Fee rate family: bytes, and the price per byte (Nervos: per 1000 bytes). */
  currentFeeSize?: Numeric;
  currentFeePrice?: Numeric;
  /** Filecoin: in FIL per gas unit. */
  gasFeeRate?: Numeric;
  /** EIP-1559; without `gas` the form's own estimate holds. */
  gas?: Amount;
  maxFeePerGas?: Amount;
  maxPriorityFeePerGas?: Amount;
  /** Substrate. */
  tip?: Amount;
  /** The user has typed the fee. */
  customized?: boolean;
  /** The chosen level; -1 is a typed fee. */
  gearIndex?: number;
  /** Only in a preview's own record. */
  feeGears?: FeeGears;
}

export type OnChangeFee = (choice: FeeChoice) => void;

export interface FeeSnapshot {
  customized: boolean;
  /** Gas or size are the form's estimate: the user has typed none. */
  followsEstimate: boolean;
  gearIndex: number;
  /** "CUSTOM" for a typed fee; null while there is no such level. */
  speed: string | null;
}

/** What `feeOptions()` of a preview answers, by chain family. */
export interface GasPriceOptions extends FeeSnapshot {
  currentGas: BigNumber;
  currentGasPrice: BigNumber;
}

export interface FeeRateOptions extends FeeSnapshot {
  currentFeeSize: Numeric;
  currentFeePrice: Numeric;
}

export interface FilecoinFeeOptions extends GasPriceOptions {
  gasFeeRate: Numeric;
}

export type FeeOptions = GasPriceOptions | FeeRateOptions | FilecoinFeeOptions;

/** What a form reads from its preview, always with the latest choice. */
export interface FeePreviewHandle<Options extends FeeOptions> {
  feeOptions: () => Options;
  /** Takes the network's fee as it is now, unless the user has typed one; without a quick answer the last one stays. */
  refresh: () => Promise<void>;
  /** The same, unless it has come just now. Without any fee yet, it waits for one and rejects without an answer. */
  load: () => Promise<void>;
}

export interface GearSettingParams {
  feeGears: FeeGears;
  customized: boolean;
  gearIndex: number;
  selectedAssetToken: AssetTokenRecord;
  /** The coin that the fee is paid in. */
  mainAssetToken: AssetTokenRecord | null;
  onChangeFee: OnChangeFee;
}

/** Parameters of the fee-setting routes. */
export interface GasPriceSettingParams extends GearSettingParams {
  /** The form's estimate; `gas` is what is set now. */
  originGas: Numeric;
  gas: Numeric;
  gasPrice: Numeric;
}

export interface FilecoinSettingParams extends GasPriceSettingParams {
  gasFeeRate: Numeric;
}

export interface FeeRateSettingParams extends GearSettingParams {
  originFeeSize: Numeric;
  feeSize: Numeric;
  feePrice: Numeric;
}

export interface SubstrateSettingParams {
  fee: Numeric;
  tip: Numeric;
  selectedAssetToken: AssetTokenRecord;
  mainAssetToken: AssetTokenRecord | null;
  onChangeFee: OnChangeFee;
}

export interface EIP1559SettingParams {
  estimateGas: Amount;
  /** The typed gas, else the estimate. */
  gas: Amount;
  maxFeePerGas?: Amount;
  maxPriorityFeePerGas?: Amount;
  gearIndex: number;
  selectedAssetToken: AssetTokenRecord;
  onChangeFee: OnChangeFee;
}

/** What every preview with fee levels takes from its form. */
export interface GearPreviewProps {
  selectedAssetToken: AssetTokenRecord;
  chainId: ChainId;
  /** As stored for that chain; absent before the first fetch. */
  feeGears?: FeeGears;
  onChangeFee?: OnChangeFee;
}

/** The kind of a message under a fee field. */
export const MsgType = { NORMAL: 'normal', WARNING: 'warning' } as const;
export type MsgType = (typeof MsgType)[keyof typeof MsgType];

/** The tabs of a fee-setting screen. */
export const TabKey = { gears: 'gears', custom: 'custom' } as const;
export type TabKey = (typeof TabKey)[keyof typeof TabKey];
