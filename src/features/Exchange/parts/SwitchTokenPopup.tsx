import { memo } from 'react';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import type { SuggestedToken, TradableToken } from '@/features/ExchangeOrders/service/types';
import type { TokenPrice } from '@/services/api/market';
import { Popup } from '@/ui';

interface Props {
  visible: boolean;
  /** The side that is chosen: "maker" is sold. */
  mode: OperateInputMode;
  /** The tokens to choose from. */
  data: TradableToken[];
  tokenPrices: TokenPrice[];
  recommendTokens: SuggestedToken[];
  /** What is chosen now. */
  selectedItem?: TradableToken;
  /** Also told whether it is the token that was chosen already. */
  onSelect: (isSelected: boolean, token: TradableToken) => void;
  /** Called once the sheet has gone, whatever closed it. */
  onClosed: () => void;
}

/** The sheet in which the user picks the token to sell or to buy. */
export const SwitchTokenPopup = memo(function SwitchTokenPopup({ visible, onClosed }: Props) {
  return <Popup visible={visible} onClosed={onClosed} />;
});
