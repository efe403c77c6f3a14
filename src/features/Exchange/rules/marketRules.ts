import type { EnvName } from '@/base/buildConfig';
import { type ChainId, GOERLI_CHAIN_ID, isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { setting } from '@/platform/settings';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { getEthereumKind } from '@/store/networks/networkSelectors';

/** Milliseconds between closing a sheet and opening the next page. */
export const MODAL_ANIMATION_DURATION = 500;

/** Of the exchange's own token. */
export const QDX_CONTRACT_ADDRESS = setting('QDX_CONTRACT_ADDRESS', '');

const TOKEN_ALLOWANCE_ARTICLE = '360002069334';

const exchangeChainIds = { mainnet: MAINNET_CHAIN_ID, testnet: GOERLI_CHAIN_ID };

/** Whether the exchange serves that network: it is the one that new wallets begin on. */
export const isNetworkSupported = (env: EnvName, chainId: ChainId, chainType: ChainType): boolean =>
  isEthereum(chainType) && isEqualChainId(chainId, exchangeChainIds[getEthereumKind(env)]);

export const logMarketQuotation = (sortKey: string, listName: string, order: 1 | -1 | 0): void =>
  track(`market_quotation$${sortKey}`, { from: listName, order });

export const showTokenAllowanceQAModal = (): void => toHelpCenter('', TOKEN_ALLOWANCE_ARTICLE);
