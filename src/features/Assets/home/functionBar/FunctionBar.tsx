import { memo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  handleFunctionBarModal,
  handleFunctionBarURL,
  navigateWhenHandleFunctionBarExtra,
} from '@/features/sheets/functionBar/functionBarActions';
import { tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { FunctionBarItem } from '@/store/remoteConfig/types';
import { selectIsInReview } from '@/store/reviewFlag';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { filterTxsWithoutSpeeded } from '@/store/transactions/nonce';
import { isNotConfirmed } from '@/store/transactions/statuses';
import { selectTxsByAccount } from '@/store/transactions/txSelectors';
import { toScanner } from '@/ui/navigation/toScanner';
import { color, StyleSheet, size } from '@/ui/style';
import { INREVIEW_DEFAULT_FUNCTION_BARS, selectFunctionBarConfigByNetwork } from './config';
import { EntryBarItem, StatusBar } from './EntryBarItem';
import {
  calcFunctionBarContainerWidth,
  calcUnitFunctionBarWidth,
  isEnableScroll,
  limit99MessageCountWithFormat,
} from './looks';
import { MaskEntryBarWithScrollView } from './MaskEntryBarWithScrollView';
import { handleFunctionBarStatus, handleIsOffline } from './templates';

interface Props {
  wallet: WalletRecord;
  network: NetworkRecord;
}

const OPACITY_FACTORS = [0.8, 0.4, 0.1];

const selectPendingTxCount = newSelector(
  (state: RootState, wallet: WalletRecord, network: NetworkRecord) =>
    selectTxsByAccount(state, wallet, network),
  (_state: RootState, { chainType }: WalletRecord) => chainType,
  (txs, chainType) =>
    filterTxsWithoutSpeeded(txs, chainType).filter(({ status }) => isNotConfirmed(status)).length,
);

/** The shortcuts below the wallet card. */
export const FunctionBar = memo(function FunctionBar({ wallet, network }: Props) {
  const isInReview = useSelector(selectIsInReview);
  const configured = useSelector((state: RootState) => selectFunctionBarConfigByNetwork(state, network));
  const pendingTxCount = useSelector((state: RootState) => selectPendingTxCount(state, wallet, network));
  // The templates of the entries read it.
  useSelector(selectIsOffline);

  const items = isInReview ? INREVIEW_DEFAULT_FUNCTION_BARS : (configured ?? []);
  if (items.every(({ isVisible = true }) => !isVisible)) return null;

  const open = (item: FunctionBarItem, index: number) => {
    if (handleIsOffline(item.isOffline)) return void toScanner({ from: 'OfflineSend' });
    track('wallet_functionbar', {
      actionType: 'click',
      chainType: wallet.chainType,
      url: item.url,
      title: item.title || item.text,
      caip2: network.caip2,
      entryIndex: String(index),
    });
    const target = { screen: 'FunctionBarModal', props: { network } } as const;
    navigateWhenHandleFunctionBarExtra(item.extra, item, target);
    handleFunctionBarURL(item);
    handleFunctionBarModal(item.modal);
  };

  const renderBadge = ({ badge }: FunctionBarItem) => {
    if (!badge) return null;
    const count = Number(handleFunctionBarStatus(badge, { pendingTxCount: String(pendingTxCount) }));
    return count ? <StatusBar newsCount={limit99MessageCountWithFormat(count)} /> : null;
  };

  return (
    <MaskEntryBarWithScrollView
      opacityFactors={OPACITY_FACTORS}
      isEnableScroll={isEnableScroll(items.length)}
      width={calcFunctionBarContainerWidth(items.length)}
    >
      {items.map((item, index) => (
        <View key={item.text} style={[styles.entry, { width: calcUnitFunctionBarWidth(items.length) }]}>
          {index > 0 && <View style={styles.divider} />}
          <EntryBarItem
            startIcon={item.icon}
            title={tt(item.text)}
            isOffline={handleIsOffline(item.isOffline)}
            attachElement={renderBadge(item)}
            onPress={() => open(item, index)}
          />
        </View>
      ))}
    </MaskEntryBarWithScrollView>
  );
});

const styles = StyleSheet.create({
  entry: { height: '100%', flexDirection: 'row', alignItems: 'center' },
  divider: { width: size.pixel, height: 15, backgroundColor: color.line },
});
