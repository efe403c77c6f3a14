/*
 * Builds the trade form from rows that share one trade object: the pair, the amounts, the
 * receiving addresses, the rate, the confirm button and the foot. Rows read single fields of the
 * trade and write through handlers or setState, so they need not know one another. A touch
 * anywhere on the card also wakes the quote.
 */
import { Keyboard, Pressable, View } from 'react-native';
import { isETHAddress } from '@/base/addresses/addresses';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { CrossChainReceiverInput } from '@/features/Exchange/parts/CrossChainReceiverInput';
import { ExchangeConfirmButton } from '@/features/Exchange/parts/ExchangeConfirmButton';
import { PayeeAddressInput } from '@/features/Exchange/parts/PayeeAddressInput';
import { RateArea } from '@/features/Exchange/parts/RateArea';
import { TokenSelectorButton } from '@/features/Exchange/parts/TokenSelectorButton';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { AmountInputs } from './AmountInputs';
import { handleAddressBlur, handleAddressFocus } from './amountInput';
import { BottomArea } from './BottomArea';
import { handleConfirmBtn } from './confirmTrade';
import { wakeUpFromIDLE } from './liveQuote';
import { onChangeDirection, showSwitchPopup } from './pair';
import { SettingsButton, SettingsTip } from './SettingsButton';
import { useTrade, useTradeField } from './trade';
import { useTrader } from './trader';

function PairRow() {
  const trade = useTrade();
  // One callback serves both selectors: the button passes its mode, which tells the sheet which
  // side is being chosen.
  const choose = (mode: OperateInputMode) => showSwitchPopup(trade, mode);
  return (
    <View style={styles.pair}>
      <View style={styles.side}>
        <TokenSelectorButton token={useTradeField('makerToken')} mode="maker" isExchange onPress={choose} />
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('exchange')}
        testID="changeDirection"
        hitSlop={8}
        onPress={() => onChangeDirection(trade)}
      >
        <Image source={icon.changeTokenRound} style={styles.direction} />
      </Pressable>
      <View style={styles.side}>
        <TokenSelectorButton token={useTradeField('takerToken')} mode="taker" isExchange onPress={choose} />
      </View>
    </View>
  );
}

function Payee() {
  const trade = useTrade();
  const { currentNetwork, chainId } = useTrader();
  // The hook in this condition still runs on every render. Further hooks must go above this line,
  // or their number would change with the visibility.
  if (!useTradeField('payeeInputVisible')) return null;
  return (
    <PayeeAddressInput
      ref={trade.parts.payeeInput}
      handleSetPayeeAddress={(payeeAddress) => trade.setState({ payeeAddress })}
      handleAddressFocus={() => handleAddressFocus(trade)}
      handleAddressBlur={() => handleAddressBlur(trade)}
      setShortcutFn={(fillIn) => {
        // Kept in the mutable parts rather than in the state, so storing it causes no render. Code
        // that holds only the trade can then fill in this input.
        trade.parts.fillInPayee = fillIn;
      }}
      chainId={chainId}
      network={currentNetwork}
    />
  );
}

function CrossChainReceiver() {
  const trade = useTrade();
  const { chainId } = useTrader();
  // The type is brought to upper case before it is compared, so 'btc' becomes 'BTC'. The cast
  // checks nothing at run time. Without a token or a type the result is undefined.
  const chainType = useTradeField('takerToken')?.xChainType?.toUpperCase() as ChainType | undefined;
  const receiver = useTradeField('xChainReceiver');
  // A separate receiver is asked for only when the bought token names a chain type other than
  // Ethereum.
  if (!chainType || isEthereum(chainType)) return null;
  return (
    <CrossChainReceiverInput
      ref={trade.parts.receiverInput}
      chainId={chainId}
      xChainType={chainType}
      xChainReceiver={receiver}
      changeXChainReceiver={(xChainReceiver) => trade.setState({ xChainReceiver })}
    />
  );
}

/** What a press opens needs the room of the keyboard. */
const Rate = () => (
  <View onTouchStart={Keyboard.dismiss}>
    <RateArea
      rate={useTradeField('rate')}
      makerToken={useTradeField('makerToken')}
      takerToken={useTradeField('takerToken')}
      makerTokenAmount={useTradeField('makerTokenAmountUnit')}
      order={useTradeField('order')}
      tradeableState={useTradeField('tradeableState')}
      currentWallet={useTrader().currentWallet}
    />
  </View>
);

/**
 * An empty payee leaves the button enabled, while a half-typed one such as '0x12' disables it
 * until the address is valid. The source is passed on untouched to the confirm handler.
 */
function ConfirmRow({ source }: { source?: string }) {
  const trade = useTrade();
  const payee = useTradeField('payeeAddress');
  return (
    <View style={styles.confirmRow}>
      <SettingsButton />
      <View style={styles.confirm}>
        <ExchangeConfirmButton
          testID="confirmTrade"
          title={t('immediate_echange')}
          disabled={payee !== '' && !isETHAddress(payee)}
          loading={useTradeField('isConfirming')}
          onPress={() => void handleConfirmBtn(trade, source)}
        />
      </View>
    </View>
  );
}

/** The form of a trade. */
export function TradingCard({ source }: { source?: string }) {
  const trade = useTrade();
  // A touch start is noticed here without claiming the gesture, so the buttons and fields inside
  // still get their presses. It fires before the press does, so waking begins first; its promise
  // is not awaited.
  return (
    <View onTouchStart={() => void wakeUpFromIDLE(trade)} style={styles.card}>
      <PairRow />
      <AmountInputs />
      <Payee />
      <CrossChainReceiver />
      <Rate />
      <ConfirmRow source={source} />
      <SettingsTip />
      <BottomArea />
    </View>
  );
}

/**
 * The card has no bottom padding, so the picture of the foot can reach its lower edge. In the pair
 * row both sides take an equal share of the width, which keeps the direction button in the middle
 * whatever the token names are.
 */
const styles = StyleSheet.create({
  card: {
    zIndex: 1,
    marginHorizontal: 12,
    marginVertical: 10,
    paddingHorizontal: 15,
    paddingTop: 16,
    borderRadius: 16,
    backgroundColor: color.white,
    boxShadow: '0 4px 16px rgba(24, 63, 104, 0.08)',
  },
  pair: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 8 },
  side: { flex: 1 },
  direction: { width: 32, height: 32 },
  confirmRow: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: 10 },
  confirm: { flex: 1 },
});
