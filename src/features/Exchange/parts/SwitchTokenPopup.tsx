import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { FlatList, Keyboard, Platform, useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { genAccountId } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { compareAddress } from '@/chains/ethereum/callData';
import { isWethToken } from '@/features/Exchange/rules/pairRules';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import { t } from '@/i18n/translate';
import type { TokenPrice } from '@/services/api/market';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import { selectQuandrelTokens, updateQuandrelRecentRecords } from '@/services/exchange/quandrelStore';
import type { SuggestedToken, TradableToken } from '@/services/exchange/types';
import { isLoginRefused } from '@/services/login/login';
import { toHelpCenter } from '@/services/support/pages';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { selectSourceData } from '@/store/tokens/tokenSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image, Modal, Placeholder, PopupHeader } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { readRecentSearches, rememberSearch } from './recentSearches';
import { ListOrder, RecentSearches, Suggestions, TokenRow } from './tokenChoiceParts';
import { type OfferedToken, useOfferedTokens } from './useOfferedTokens';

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

const WHY_WETH_ARTICLE = '360039939173';
const navigateToWhyWeth = () => toHelpCenter('', WHY_WETH_ARTICLE);

const COUNTED_ORDERS = 60;
/** Of the window. */
const HEIGHT = 0.85;
/** By which the sheet is lower where the keyboard pushes it up. */
const ROOM_FOR_KEYBOARD = Platform.OS === 'android' ? 70 * StyleSheet.ratio : 0;

async function countRecentTrades({ address: userAddr, chainType }: WalletRecord): Promise<void> {
  if (!userAddr || !isEthereum(chainType)) return;
  const orders = await quandrelApi.getOrdersHistory({ userAddr, page: 1, perpage: COUNTED_ORDERS });
  const counts: Record<string, number> = {};
  for (const { fromToken } of orders) counts[fromToken.symbol] = (counts[fromToken.symbol] ?? 0) + 1;
  dispatch(updateQuandrelRecentRecords(counts));
}

const keyOfToken = ({ contractAddress, symbol }: TradableToken) => `${contractAddress} ${symbol}`;

interface ChoiceProps extends Omit<Props, 'visible' | 'mode' | 'onClosed'> {
  close: () => void;
}

function TokenChoice({ data, tokenPrices, recommendTokens, selectedItem, onSelect, close }: ChoiceProps) {
  const wallet = useSelector(selectCurrentWallet);
  const { caip2, chainId } = selectNetworkByWallet(wallet);
  const sourceData = useSelector((state: RootState) =>
    selectSourceData(state, genAccountId(caip2, wallet.address)),
  );
  const { height } = useWindowDimensions();
  const [value, setValue] = useState('');
  const [showInputView, setShowInputView] = useState(false);
  const [sortByRecentTrade, setSortByRecentTrade] = useState(true);
  const [historySearchItems, setHistorySearchItems] = useState<string[]>([]);
  useEffect(() => {
    void readRecentSearches().then(setHistorySearchItems);
  }, []);

  const sortedData = useOfferedTokens({ data, tokenPrices, wallet, chainId, sourceData, sortByRecentTrade });
  const wanted = value.trim().toUpperCase();
  const filterData = ({ symbol }: TradableToken) => symbol.toUpperCase().includes(wanted);
  const foundTokens = sortedData.filter(filterData);

  const select = (picked: SuggestedToken, token: TradableToken) => {
    // Tokens of other chains may all come without an address.
    const isSelected =
      picked.symbol === selectedItem?.symbol &&
      compareAddress(picked.contractAddress, selectedItem.contractAddress);
    onSelect(isSelected, token);
  };
  const handleTokenItemPress = (token: OfferedToken) => {
    if (showInputView) rememberSearch(token.symbol).catch(() => {});
    select(token, token);
  };
  const latestPick = useRef(handleTokenItemPress);
  latestPick.current = handleTokenItemPress;
  const handlePress = useCallback((token: OfferedToken) => latestPick.current(token), []);
  const handleRecommendTokenPress = (suggested: SuggestedToken) => {
    const token = [...selectQuandrelTokens(), ...data].find(({ symbol }) => symbol === suggested.symbol);
    if (token) select(suggested, token);
  };

  const cancel = () => {
    Keyboard.dismiss();
    setValue('');
    if (showInputView) setShowInputView(false);
    else close();
  };
  const [first, ...others] = data;
  const isWethOnly = first !== undefined && others.length === 0 && isWethToken(first, chainId);
  const header = isWethOnly
    ? {
        title: t('choose_receive_token'),
        right: {
          content: <Image source={icon.infoGray} style={size.iconMini} />,
          accessibilityLabel: t('help_center'),
          action: navigateToWhyWeth,
        },
      }
    : {
        searchInput: {
          value,
          placeholder: t('input_token_name'),
          cancelText: t('cancel'),
          onFocus: () => setShowInputView(true),
          onChangeText: setValue,
          onCancel: cancel,
        },
      };

  const renderEmpty = () => {
    if (!showInputView) return <Placeholder type="NoResult" />;
    return value ? <Placeholder type="NoResult" titles={[t('no_matching_relative_token')]} /> : null;
  };
  const listHead = showInputView ? null : (
    <>
      <Suggestions
        tokens={recommendTokens.filter(({ symbol }) => data.some((token) => token.symbol === symbol))}
        onPress={handleRecommendTokenPress}
      />
      <ListOrder
        sortByRecentTrade={sortByRecentTrade}
        onSwitch={() => setSortByRecentTrade(!sortByRecentTrade)}
      />
    </>
  );
  const rows = showInputView && !value ? [] : foundTokens;
  return (
    <View style={[styles.sheet, { height: height * HEIGHT - (showInputView ? ROOM_FOR_KEYBOARD : 0) }]}>
      <PopupHeader header={header} headerStyle={styles.header} />
      {showInputView && !value ? <RecentSearches symbols={historySearchItems} onPress={setValue} /> : null}
      {rows.length > 0 ? (
        <FlatList
          data={rows}
          keyExtractor={keyOfToken}
          keyboardShouldPersistTaps="handled"
          automaticallyAdjustKeyboardInsets
          ListHeaderComponent={listHead}
          renderItem={({ item }) => <TokenRow token={item} onPress={handlePress} />}
        />
      ) : (
        renderEmpty()
      )}
    </View>
  );
}

/** The sheet in which the user picks the token to sell or to buy. */
export const SwitchTokenPopup = memo(function SwitchTokenPopup(props: Props) {
  const { visible, mode, onClosed, ...choice } = props;
  const [showModal, setShowModal] = useState(visible);
  useEffect(() => setShowModal(visible), [visible]);
  useEffect(() => {
    // The order of the list can do without.
    if (!isLoginRefused()) countRecentTrades(selectCurrentWallet()).catch(() => {});
  }, []);

  return (
    <Modal
      isVisible={showModal}
      position="bottom"
      avoidKeyboard={Platform.OS === 'android'}
      onModalHide={onClosed}
      accessibilityLabel={t(mode === 'maker' ? 'select_token' : 'choose_receive_token')}
    >
      <TokenChoice {...choice} close={() => setShowModal(false)} />
    </Modal>
  );
});

const styles = StyleSheet.create({
  sheet: {
    flexShrink: 1,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  header: { paddingTop: 12, height: 52 },
});
