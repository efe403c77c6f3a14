import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';

export const SendOrderModes = {
  /** The user's wallet sends the trade and pays the gas. */
  SendOrderBySelf: 'SendOrderBySelf',
  /** The exchange sends it; the user only signs. */
  SendOrderByRelayer: 'SendOrderByRelayer',
} as const;
export type SendOrderMode = keyof typeof SendOrderModes;

/** Why the pair can't be traded now. */
export const TradeableState = {
  ok: 'ok',
  networkReason: 'networkReason',
  quoteReason: 'quoteReason',
  nonEthNetworkReason: 'nonEthNetworkReason',
  userIDLEReason: 'userIDLEReason',
} as const;
export type TradeableState = keyof typeof TradeableState;

/** Ether can only be sold by the wallet itself, whatever the user chose. */
export const getEffectiveSendMode = (chosen: unknown, soldAddress: string | undefined): SendOrderMode =>
  chosen === SendOrderModes.SendOrderByRelayer && !isUpperCaseEqual(soldAddress, ADDRESS_ETH)
    ? SendOrderModes.SendOrderByRelayer
    : SendOrderModes.SendOrderBySelf;
