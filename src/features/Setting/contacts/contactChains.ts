import type { ChainType } from '@/base/chainTypes';
import { WALLET_TYPES, type WalletType } from '@/store/wallets/paths';

type ContactChain = WalletType & { chainType: ChainType };

/** The chains that a contact may belong to, in the order of their list. */
export const CONTACT_CHAINS = WALLET_TYPES.filter(({ type }) => type === 'chain') as ContactChain[];

export const findContactChain = (chainType: ChainType): ContactChain | undefined =>
  CONTACT_CHAINS.find((chain) => chain.chainType === chainType);
