import { useState } from 'react';
import { RefreshControl, ScrollView } from 'react-native';
import { KeyboardFrame } from '@/features/Common/keyboard';
import { updateEventListAsync } from '@/services/exchange/marketScreenData';
import { getInitialMakerTakerTokenBySymbols } from '@/services/exchange/tokens';
import type { TradableToken } from '@/services/exchange/types';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { AllowanceArea } from './allowance/AllowanceArea';
import { ExchangeMoreSheet } from './parts/ExchangeMoreSheet';
import { ExchangeNewsBanner } from './parts/ExchangeNewsBanner';
import { MarketSnapshotBar } from './parts/MarketSnapshotBar';
import { RollingOrdersBar } from './parts/RollingOrdersBar';
import { ConfigModal } from './settings/ConfigModal';
import { ExchangeGuide } from './settings/ExchangeGuide';
import { ExchangeTermsPage } from './settings/ExchangeTermsPage';
import { withGrayScales } from './settings/withGrayScales';
import { useIsInUse } from './trading/activeTrade';
import {
  handleCloseQuandrelConfigModal,
  handleOpenQuandrelConfigModal,
  handleTermsClose,
  handleTermsConfirm,
  setPayeeInputVisible,
  setSendOrderMode,
} from './trading/options';
import { ShortcutBar } from './trading/ShortcutBar';
import { SwitchTokenPopupContainer } from './trading/SwitchTokenPopupContainer';
import { TradingCard } from './trading/TradingCard';
import { createTrade, TradeProvider, useTrade, useTradeField } from './trading/trade';
import { useTrader } from './trading/trader';
import { useTradeLifecycle } from './trading/useTradeLifecycle';

export interface ExchangeViewProps {
  /** Of the Market tab: whether it shows. */
  screenIsVisible?: boolean;
  /** Present where the view is the body of a screen of its own. */
  route?: object;
  makerToken?: TradableToken;
  takerToken?: TradableToken;
  makerSymbol?: string;
  takerSymbol?: string;
  /** Who receives a token that is delivered on another chain. */
  xChainReceiver?: string;
  /** Where the user came from. */
  source?: string;
}

interface VisibilityProps {
  screenIsVisible: boolean;
}

const toNumber = (amount: string) => Number(amount) || 0;

const Snapshot = ({ screenIsVisible }: VisibilityProps) => (
  <MarketSnapshotBar
    baseSymbol={useTradeField('makerToken')?.symbol ?? ''}
    quoteSymbol={useTradeField('takerToken')?.symbol ?? ''}
    baseAmount={toNumber(useTradeField('makerTokenAmountUnit'))}
    quoteAmount={toNumber(useTradeField('takerTokenAmountUnit'))}
    screenIsVisible={screenIsVisible}
    inputFocus={useTradeField('inputFocus') !== undefined}
  />
);

const NO_TOKEN = {};
const FAST_ORDERS = 3000;

/** What keeps an eye on the allowance and on the user's orders. */
function Watchers({ screenIsVisible }: VisibilityProps) {
  const { parts } = useTrade();
  const { currentWallet, currentNetwork } = useTrader();
  const token = useTradeField('makerToken') ?? NO_TOKEN;
  const amount = useTradeField('makerTokenAmountUnit');
  const hasTraded = useTradeField('executeTxHash') !== '';
  return (
    <>
      <AllowanceArea
        ref={parts.allowanceArea}
        token={token}
        amount={amount}
        address={currentWallet.address}
        wallet={currentWallet}
        network={currentNetwork}
        screenIsVisible={screenIsVisible}
      />
      <RollingOrdersBar
        ref={parts.rollingOrders}
        currentWallet={currentWallet}
        screenIsVisible={screenIsVisible}
        requestInterval={hasTraded ? FAST_ORDERS : undefined}
      />
    </>
  );
}

/** Leaves the place above the keyboard to the shortcuts. */
const News = () => (useTradeField('inputFocus') ? null : <ExchangeNewsBanner />);

function Sheets() {
  const trade = useTrade();
  return (
    <>
      <ExchangeMoreSheet ref={trade.parts.moreSheet} currentWallet={useTrader().currentWallet} />
      <ConfigModal
        showBadge={useTradeField('showBadge')}
        modalVisible={useTradeField('showQuandrelConfig')}
        sendOrderMode={useTradeField('sendOrderMode')}
        payeeEnable={useTradeField('payeeInputVisible')}
        setSendOrderMode={(mode) => setSendOrderMode(trade, mode)}
        setPayeeVisible={(isVisible) => setPayeeInputVisible(trade, isVisible)}
        handleOpen={() => handleOpenQuandrelConfigModal(trade)}
        handleCancelPress={() => handleCloseQuandrelConfigModal(trade)}
      />
      <News />
      <ExchangeTermsPage
        visible={useTradeField('termsModalVisible')}
        onClose={() => handleTermsClose(trade)}
        onConfirm={() => handleTermsConfirm(trade)}
      />
      {/* The app opens it on every trading screen at once. */}
      {useIsInUse(trade) ? <ExchangeGuide /> : null}
    </>
  );
}

function Body({ screenIsVisible, source }: VisibilityProps & { source?: string }) {
  const [refreshing, setRefreshing] = useState(false);
  const fetchLatestBannerNews = async () => {
    setRefreshing(true);
    await updateEventListAsync();
    setRefreshing(false);
  };
  return (
    <>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        refreshControl={
          <RefreshControl refreshing={refreshing} onRefresh={() => void fetchLatestBannerNews()} />
        }
        contentContainerStyle={styles.content}
      >
        <Snapshot screenIsVisible={screenIsVisible} />
        <TradingCard source={source} />
        <Watchers screenIsVisible={screenIsVisible} />
        <Image source={icon.poweredByQuandrel} style={styles.watermark} />
      </ScrollView>
      <ShortcutBar />
      <Sheets />
    </>
  );
}

function Screen({ route, screenIsVisible = false, makerSymbol, takerSymbol, source }: ExchangeViewProps) {
  const isOwnScreen = Boolean(route);
  const isVisible = isOwnScreen || screenIsVisible;
  useTradeLifecycle({ isOwnScreen, screenIsVisible, makerSymbol, takerSymbol });
  const hasWallet = Boolean(useTrader().currentWallet.address);
  return (
    <KeyboardFrame offset={isOwnScreen ? 0 : size.rawHeaderHeight} style={styles.page}>
      {hasWallet ? <Body screenIsVisible={isVisible} source={source} /> : null}
      <SwitchTokenPopupContainer />
    </KeyboardFrame>
  );
}

function TradingScreen(props: ExchangeViewProps) {
  const { makerToken, takerToken, makerSymbol, takerSymbol, xChainReceiver = '' } = props;
  const [trade] = useState(() => {
    const isGiven = makerToken && takerToken;
    const pair = isGiven
      ? { makerToken, takerToken }
      : getInitialMakerTakerTokenBySymbols(makerSymbol, takerSymbol);
    return createTrade({ ...pair, xChainReceiver });
  });
  return (
    <TradeProvider value={trade}>
      <Screen {...props} />
    </TradeProvider>
  );
}

/** Where the user trades one token for another. */
export const ExchangeView = withGrayScales(TradingScreen, { path: 'MarketTab.Trade' });

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { flexGrow: 1, paddingBottom: 24 },
  watermark: { alignSelf: 'center', marginTop: 24 },
});
