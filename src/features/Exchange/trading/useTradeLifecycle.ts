import { useEffect, useState } from 'react';
import { Keyboard, Platform, StatusBar } from 'react-native';
import { useSelector } from 'react-redux';
import { addQuandrelBreadcrumb } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { storage } from '@/base/storage';
import { getEstimatedGasLimit } from '@/features/Exchange/rules/gasLimits';
import {
  intervalUpdateNonceAndGasPrice,
  stopUpdateNonceAndGasPrice,
} from '@/features/Exchange/rules/nonceAndGasPrice';
import { type SendOrderMode, SendOrderModes, TradeableState } from '@/features/Exchange/rules/sendOrderModes';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import {
  selectExchangeAnswer,
  selectQuandrelApiConfig,
  selectQuandrelSlippageValue,
  selectQuandrelStore,
  selectQuandrelTokens,
} from '@/services/exchange/quandrelStore';
import { updateQuandrelConfig, updateQuandrelTokens } from '@/services/exchange/refreshes';
import { getInitialMakerTakerTokenBySymbols } from '@/services/exchange/tokens';
import { isLoginRefused } from '@/services/login/login';
import { selectIsNewInstalled } from '@/store/deviceSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { isTorviWallet } from '@/store/wallets/sources';
import { Toast } from '@/ui';
import { getActiveTrade, useIsActiveTrade } from './activeTrade';
import { dismissKeyboard } from './amountInput';
import { getQuoteChannel, stopWaitingAsk, updateRateAndPrice } from './liveQuote';
import { setPayeeInputVisible } from './options';
import { useTrade, useTradeField } from './trade';
import { refreshBalances, useTrader } from './trader';

const { SEND_ORDER_MODE, SEND_ORDER_MODES_BADGE, SEND_ORDER_MODES_TOOLTIP } = storage.KEYS;

/** A screen of its own is focused as long as it is there; the Market tab tells when it shows. */
function useIsFocused(isOwnScreen: boolean, screenIsVisible: boolean): boolean {
  const [isFocused, setIsFocused] = useState(isOwnScreen || screenIsVisible);
  useEffect(() => {
    if (isOwnScreen) return;
    const focus = () => setIsFocused(true);
    const blur = () => setIsFocused(false);
    eventBus.on('MarketTab/focus', focus);
    eventBus.on('MarketTab/blur', blur);
    return () => {
      eventBus.off('MarketTab/focus', focus);
      eventBus.off('MarketTab/blur', blur);
    };
  }, [isOwnScreen]);
  return isFocused;
}

function warnOfSlippage(): void {
  const { slippageConfig } = selectQuandrelStore();
  const value = selectQuandrelSlippageValue();
  if (!value || (value >= slippageConfig.min && value <= slippageConfig.max)) return;
  const range = `${slippageConfig.min}~${slippageConfig.max}`;
  const message = t('slippage_$range_changed_warning_message', { range });
  Toast.show({ type: 'info', align: 'top', duration: 5000, message });
}

/** What only the screen in use does. */
function useActiveScreen(isActive: boolean): void {
  const trade = useTrade();
  useEffect(() => {
    if (!isActive) return;
    addQuandrelBreadcrumb('trading screen in use');
    track('quandrel_iex');
    warnOfSlippage();
    const showMore = () => {
      dismissKeyboard(trade);
      track('quandrel_iex$more');
      trade.parts.moreSheet.current?.show();
    };
    eventBus.on('Quandrel/showMoreAction', showMore);
    return () => void eventBus.off('Quandrel/showMoreAction', showMore);
  }, [trade, isActive]);

  useEffect(() => {
    if (!isActive || Platform.OS !== 'android') return;
    StatusBar.setHidden(false);
    // The back button takes the keyboard away and leaves the field focused.
    const listener = Keyboard.addListener('keyboardDidHide', () => {
      trade.parts.makerInput.current?.blur();
      trade.parts.takerInput.current?.blur();
      trade.setState({ inputFocus: undefined });
    });
    return () => listener.remove();
  }, [trade, isActive]);
}

/** The next screen has taken over what this one ran, or will at once. */
function stopUnlessInUse(stop: () => void): void {
  if (!getActiveTrade()) stop();
}

function useGasPrices(isActive: boolean): void {
  const { currentWallet, chainId } = useTrader();
  const { address, chainType } = currentWallet;
  useEffect(() => {
    if (!isActive || !address) return;
    intervalUpdateNonceAndGasPrice({ address, chainType }, chainId);
    return () => stopUnlessInUse(stopUpdateNonceAndGasPrice);
  }, [isActive, address, chainType, chainId]);
}

function useQuoteChannel(isActive: boolean): void {
  const trade = useTrade();
  const { currentWallet, chainId, isSupportedNetwork } = useTrader();
  const isOffline = useSelector(selectIsOffline);
  // biome-ignore lint/correctness/useExhaustiveDependencies: quotes are for one wallet on one network
  useEffect(() => {
    if (!isActive) return;
    const channel = getQuoteChannel();
    if (!isSupportedNetwork) {
      trade.setState({ tradeableState: TradeableState.nonEthNetworkReason, makerOrder: null });
      void channel.client.deactivate();
      return;
    }
    if (isOffline) {
      const tradeableState = TradeableState.networkReason;
      trade.setState({ tradeableState, isSubscribeErr: true, makerOrder: null });
      channel.deactivate();
      return;
    }
    channel.activate();
    refreshBalances();
    if (channel.connected) updateRateAndPrice(trade);
    // An idle screen would not ask once the connection is there.
    else trade.setState({ tradeableState: TradeableState.networkReason });
    return () =>
      stopUnlessInUse(() => {
        stopWaitingAsk();
        channel.unSubscribeAll();
        channel.deactivate();
      });
  }, [trade, isActive, isSupportedNetwork, isOffline, currentWallet.address, chainId]);
}

/** A start without the network leaves tokens and contracts unknown, against which each offer is checked. */
function useExchangeData(isActive: boolean): void {
  const { restful, exchange } = useSelector(selectQuandrelApiConfig);
  const hasTokens = useSelector(selectQuandrelTokens).some(({ symbol }) => symbol !== '');
  const hasContracts = useSelector(() => Boolean(selectExchangeAnswer().addressBookV5?.AllowanceTarget));
  const isOffline = useSelector(selectIsOffline);
  const canAsk = isActive && !isOffline;
  useEffect(() => {
    if (canAsk && restful && !hasTokens && !isLoginRefused()) void updateQuandrelTokens();
  }, [canAsk, restful, hasTokens]);
  useEffect(() => {
    if (canAsk && exchange && !hasContracts) void updateQuandrelConfig();
  }, [canAsk, exchange, hasContracts]);
}

/** The pair of the link, or the first one, as soon as the exchange's tokens are there. */
function useFirstPair(makerSymbol?: string, takerSymbol?: string): void {
  const trade = useTrade();
  const tokens = useSelector(selectQuandrelTokens);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the tokens are what it waits for
  useEffect(() => {
    const pair = trade.getState().makerToken
      ? undefined
      : getInitialMakerTakerTokenBySymbols(makerSymbol, takerSymbol);
    if (!pair) return;
    trade.setState(pair);
    updateRateAndPrice(trade);
  }, [trade, tokens, makerSymbol, takerSymbol]);
}

/** What the trade and an approval will cost, before the user asks for it. */
function useCosts(): void {
  const trade = useTrade();
  const makerToken = useTradeField('makerToken');
  const takerToken = useTradeField('takerToken');
  const { address, source } = useTrader().currentWallet;
  useEffect(() => {
    let isCurrent = true;
    trade.setState({ gasLimit: null });
    void getEstimatedGasLimit({ makerToken, takerToken }).then((gasLimit) => {
      if (isCurrent) trade.setState({ gasLimit });
    });
    return () => {
      isCurrent = false;
    };
  }, [trade, makerToken, takerToken]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each token and wallet has its own allowance
  useEffect(() => {
    if (!makerToken || !address) return;
    // The order sheet asks again, and tells the user of a failure.
    trade.parts.allowanceArea.current
      ?.getRefuelAndNeedApproveAsync({ isTorvi: isTorviWallet(source) })
      .catch(() => undefined);
  }, [trade, makerToken, address]);
}

async function readChoices() {
  const keys = [SEND_ORDER_MODE, SEND_ORDER_MODES_BADGE, SEND_ORDER_MODES_TOOLTIP];
  const [mode, badge, tooltip] = await Promise.all(keys.map((key) => storage.getItem(key)));
  const sendOrderMode = mode && mode in SendOrderModes ? (mode as SendOrderMode) : undefined;
  if (!selectIsNewInstalled()) {
    return { sendOrderMode, showBadge: !badge, showPopover: tooltip ? '' : t('send_order_intro_tooltip') };
  }
  // To a new user nothing is new.
  await Promise.all([
    storage.setItem(SEND_ORDER_MODES_BADGE, '1'),
    storage.setItem(SEND_ORDER_MODES_TOOLTIP, '1'),
  ]);
  return { sendOrderMode };
}

/** Another trading screen may have changed them meanwhile. */
function useStoredChoices(isActive: boolean): void {
  const trade = useTrade();
  useEffect(() => {
    if (isActive) void readChoices().then(trade.setState);
  }, [trade, isActive]);
}

interface Place {
  isOwnScreen: boolean;
  screenIsVisible: boolean;
  makerSymbol?: string;
  takerSymbol?: string;
}

/** Keeps quotes, prices and balances fresh while the user can see them, and leaves nothing running behind. */
export function useTradeLifecycle({ isOwnScreen, screenIsVisible, makerSymbol, takerSymbol }: Place): void {
  const trade = useTrade();
  const isFocused = useIsFocused(isOwnScreen, screenIsVisible);
  const isActive = useIsActiveTrade(trade, isFocused);
  useStoredChoices(isActive);
  useExchangeData(isActive);
  useFirstPair(makerSymbol, takerSymbol);
  useActiveScreen(isActive);
  useGasPrices(isActive);
  useQuoteChannel(isActive);
  useCosts();
  useEffect(() => {
    if (isFocused) return () => setPayeeInputVisible(trade, false);
  }, [trade, isFocused]);
}
