import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { fetchFeeGears as loadFeeGears } from '@/chains/fees/fetchFeeGears';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { EIP1559SettingParams, GasPriceSettingParams } from './fee/types';

export const toFeeSettingEIP1559 = (passProps: EIP1559SettingParams): void =>
  NavigationService.navigate({ screen: 'FeeSettingEIP1559', passProps });

export const toFeeSettingLegacy = (passProps: GasPriceSettingParams): void =>
  NavigationService.navigate({ screen: 'FeeSettingEthereum', passProps });

/** Stores fresh fee levels of the chain; without an answer the stored ones stay. */
export const fetchFeeGears = (chainType: ChainType, chainId: ChainId): Promise<void> =>
  loadFeeGears(chainType, chainId).then(
    () => {},
    () => {},
  );
