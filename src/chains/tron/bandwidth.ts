import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { makeTronTransaction, type TronTransaction } from '@/chains/providers/tronTransactions';
import type { TronAccountInfo } from '@/store/models/types';

/** What a transaction takes up beside its raw data, in bytes: its signature and its result. */
const OTHER_BYTES = 134;

/** In sun: what making an account costs, and what it costs more where staked points don't cover the bytes. */
const ACTIVATION = 1_000_000;
const ACTIVATION_BANDWIDTH = 100_000;

export const countBytes = ({ raw_data_hex }: Pick<TronTransaction, 'raw_data_hex'>): number =>
  raw_data_hex.length / 2 + OTHER_BYTES;

const ANYBODY = '41'.padEnd(42, '0');
const ANY_BLOCK = { ref_block_bytes: '0000', ref_block_hash: '0'.repeat(16) };

/** The bytes that a payment of TRX, or of a token without a contract, will take; the amount is in base units. */
export function countTransferBytes(tokenAddress: string, amount: number): number {
  const isCoin = getAssetType(tokenAddress) === AssetType.TRX;
  const value = { owner_address: ANYBODY, to_address: ANYBODY, amount };
  const reference = { ...ANY_BLOCK, expiration: Date.now(), timestamp: Date.now() };
  return countBytes(
    isCoin
      ? makeTronTransaction('TransferContract', value, reference)
      : makeTronTransaction(
          'TransferAssetContract',
          { ...value, asset_name: '00'.repeat(tokenAddress.length) },
          reference,
        ),
  );
}

interface Use {
  bytes: number;
  /** In sun, for a byte. */
  price: number;
  /** The receiver gets an account by this payment. */
  isActivating?: boolean;
}

/**
 * In sun. The chain takes the bytes whole from the staked points, else whole from the day's free ones, else all in
 * TRX. While nobody knows the account's points, the free ones are thought to do.
 */
export function calcBandwidthFee(
  resources: TronAccountInfo | undefined,
  { bytes, price, isActivating = false }: Use,
): number {
  const { frozeBandwidthPoints = 0, frozenBandwidthPointsUsed = 0 } = resources ?? {};
  const staked = frozeBandwidthPoints - frozenBandwidthPointsUsed;
  const isStakeEnough = staked >= bytes;
  if (isActivating) return ACTIVATION + (isStakeEnough ? 0 : ACTIVATION_BANDWIDTH);
  if (isStakeEnough || !resources) return 0;
  const free = resources.totalBandwidthPoints - resources.totalBandwidthPointsUsed - staked;
  return free >= bytes ? 0 : bytes * price;
}
