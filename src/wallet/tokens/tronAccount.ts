import { chainTypes } from '@/base/chainTypes';
import { formatAmount } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { tronClient } from '@/chains/tron/client';
import { genWalletId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';

/** Stores what a Tron account may spend of the chain's resources; a failed read stores nothing. */
export async function updateTronAccount(address: string): Promise<void> {
  const { account, resource } = await tronClient.getAccountResources(address);
  // The lists of all tokens that ever reached the account can be long.
  const { asset, assetV2, free_asset_net_usageV2, ...rest } = account as typeof account &
    Record<string, unknown>;
  dispatch(
    updateWallet({ id: genWalletId(chainTypes.TRON, address), accountInfo: { ...rest, ...resource } }),
  );
}

type Unit = readonly [divisor: number, unit: string];

const energyUnits: Unit[] = [
  [3.6e9, 'h'],
  [6e7, 'min'],
  [1e6, 's'],
  [1e3, 'ms'],
];
const bandwidthUnits: Unit[] = [
  [2 ** 40, 'TB'],
  [2 ** 30, 'GB'],
  [2 ** 20, 'MB'],
];

const findUnit = (units: Unit[], value: number) => units.find(([divisor]) => value > divisor);

/** The unit for an amount of energy, which is counted in microseconds. */
export const getEnergyFormatBy = (value: number): Unit => findUnit(energyUnits, value) ?? [1, 'μs'];

/** The unit for an amount of bandwidth in bytes. */
export const getBpFormatBy = (value: number): Unit => findUnit(bandwidthUnits, value) ?? [1024, 'KB'];

export function formatResource(value: Numeric, [divisor, unit]: Unit, withUnit = false): string | 0 {
  if (value === 0) return 0;
  const amount = formatAmount(toBN(value).div(divisor), 2);
  return withUnit ? `${amount} ${unit}` : amount;
}
