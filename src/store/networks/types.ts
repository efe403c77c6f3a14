import type { NetworkKind } from '@/base/caip2';
import type { NetworkRecord } from '@/store/models/types';

export const Network = { mainnet: 'mainnet', testnet: 'testnet' } as const satisfies {
  [Kind in NetworkKind]: Kind;
};

/** The sections of network lists. */
export const NetworkCategory = {
  Layer1: 'Layer1',
  Layer2: 'Layer2',
  EVM: 'EVM',
  NONE: 'NONE',
} as const satisfies { [Category in NetworkRecord['category']]: Category };

/** Where an explorer's pages lie: where EIP-3091 puts them, or where its template says. */
export const StandardType = { EIP3091: 'EIP3091', NONE: 'NONE' } as const;

/** The layer-2 networks that the app introduces to its users. */
export const Layer2Network = { Arbitrum: 'Arbitrum', Optimism: 'Optimism', zkSync: 'zkSync' } as const;
export type Layer2Network = keyof typeof Layer2Network;

/** Categories of the custom nodes of older versions. */
export const NodeCategory = {
  MAINNET: 'MAINNET',
  STAGING: 'STAGING',
  TESTNET: 'TESTNET',
  CUSTOM: 'CUSTOM',
  EVM: 'EVM',
} as const;
export type NodeCategory = keyof typeof NodeCategory;
