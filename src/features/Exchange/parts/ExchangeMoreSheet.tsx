/*
 * Shows the sheet behind the trading screen's "more" button, with the user's fee and token
 * standing on top and rows that lead to records, allowances, programme pages, the guide and help.
 * The parent opens it through the ref, and visibility lives in the sheet itself. Standing is
 * fetched by address and only on the exchange's chain. Each row hides the sheet first and then
 * goes on, and programme pages also mark themselves as seen in the store, which removes their dot.
 */
import { type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { captureQuandrelException } from '@/base/errorReporter';
import { MODAL_ANIMATION_DURATION } from '@/features/Exchange/rules/marketRules';
import { QUANDREL_PROTOCOL } from '@/features/Exchange/rules/orderMath';
import { type TextKey, t } from '@/i18n/translate';
import { setting } from '@/platform/settings';
import { track } from '@/services/analytics/analytics';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import {
  selectQuandrelNewFeatures,
  selectQuandrelUrlConfig,
  updateQuandrelNewFeature,
} from '@/services/exchange/quandrelStore';
import { getQuandrelHelpCenterUrl, toDappView } from '@/services/support/pages';
import { selectLocale } from '@/store/deviceSelectors';
import { updateQuandrelGuideVisible } from '@/store/localData/globalSetters';
import type { WalletRecord } from '@/store/models/types';
import { WEBSITE } from '@/store/remoteConfig/website';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentWallet } from '@/store/storeHooks';
import { Image, List, Modal } from '@/ui';
import { SettingItem } from '@/ui/list/SettingItem';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { ProgrammeCard, type ProgrammeStanding } from './ProgrammeCard';

/**
 * The parent's only control over visibility, as there is no prop for it.
 */
export interface ExchangeMoreSheetHandle {
  show: () => void;
  hide: () => void;
}

export interface ExchangeMoreSheetProps {
  ref?: Ref<ExchangeMoreSheetHandle>;
  currentWallet: Pick<WalletRecord, 'address'>;
}

/**
 * The setting can replace this page; the website's own address is the default.
 */
const EXCHANGE_MANUAL_PAGE = setting('EXCHANGE_MANUAL_PAGE', `${WEBSITE}/quandrel`);
const TUTORIAL = '360037732371';
const QUESTIONS = '360002435491';

/** The programme's pages, by the keys of their texts. */
const PAGES = {
  dashboard: 'dashboard',
  my_invitations: 'myInvitations',
  trade_mining: 'tradeMining',
  stake_mining: 'stakeMining',
  buyback: 'buyback',
} as const;
/**
 * These keys serve three purposes: the text of the row, the name of the "seen" mark in the store
 * and, through PAGES, the field of the URL config. A new page needs all three.
 */
type PageKey = keyof typeof PAGES;

const pushPage = (url: string) => NavigationService.push({ screen: 'DappView', passProps: { url } });

/**
 * Shown while a request is open or after it has failed. It differs from undefined, which means
 * that the chain has no standing at all.
 */
const NO_STANDING: ProgrammeStanding = { feeFactor: 0, qdxBalance: 0, totalEqualQdx: 0 };

/**
 * Returns undefined off the exchange's chain, zeros until the address has its answer, and then the
 * answer.
 */
function useStanding(address: string, isOnExchange: boolean): ProgrammeStanding | undefined {
  // The answer is stored with its address, so that a render can tell whether it belongs to the
  // wallet now shown.
  const [known, setKnown] = useState({ address: '', standing: NO_STANDING });
  useEffect(() => {
    if (!address || !isOnExchange) return;
    // Each run of the effect has its own flag. When the address changes from A to B, the cleanup
    // clears A's flag, and a late answer for A is dropped instead of replacing B's.
    let isCurrent = true;
    // A failure is reported and otherwise ignored, so the figures stay as they were.
    quandrelApi.getReferralPool({ userAddr: address }).then((standing) => {
      if (isCurrent) setKnown({ address, standing });
    }, captureQuandrelException);
    return () => {
      isCurrent = false;
    };
  }, [address, isOnExchange]);
  if (!isOnExchange) return undefined;
  // The flag above can't cover the first render after a switch, when the state still holds the
  // former wallet's answer. Comparing addresses does.
  return known.address === address ? known.standing : NO_STANDING;
}

/** The user's standing with the exchange, and the ways to all that the trading screen has no room for. */
export function ExchangeMoreSheet({ ref, currentWallet: { address } }: ExchangeMoreSheetProps) {
  const [isVisible, setIsVisible] = useState(false);
  const hide = () => setIsVisible(false);
  // The empty dependency list is sound because a state setter keeps its identity.
  useImperativeHandle(ref, () => ({ show: () => setIsVisible(true), hide: () => setIsVisible(false) }), []);
  const newFeatures = useSelector((state: RootState) => selectQuandrelNewFeatures(state));
  const urlConfig = useSelector((state: RootState) => selectQuandrelUrlConfig(state));
  // The address comes from the prop but the chain from the store's current wallet, so the two must
  // describe the same wallet.
  const standing = useStanding(address, isEthereum(useCurrentWallet()?.chainType));
  const bottomInset = useBottomInset();
  // Must stay below the hooks: returning before them would change their number between renders.
  if (!address) return null;

  // For the programme's pages, whose addresses come from the remote config. The dashboard is
  // opened from the card and passes no title text.
  const openPage = (key: PageKey) => {
    hide();
    toDappView(urlConfig[PAGES[key]], key === 'dashboard' ? '' : t(key));
    // Skips the dispatch for a page already marked. The dashboard is marked as well, though it
    // shows no dot.
    if (!newFeatures[key]) dispatch(updateQuandrelNewFeature(key));
  };
  const openRecords = () => {
    hide();
    NavigationService.navigate({ screen: 'QuandrelRecords' });
    track('quandrel_iex_more$records', { to: 'quandrel_iex_records' });
  };
  // Limits the allowance screen to the exchange's own protocol.
  const openAllowances = () => {
    hide();
    NavigationService.navigate({ screen: 'AllowanceManage', passProps: { protocol: QUANDREL_PROTOCOL } });
    track('quandrel_iex_more$allowance', { to: 'quandrel_iex_more_allowance' });
  };
  const openLeaderboard = () => {
    hide();
    const url = urlConfig.leaderboard;
    // The config may lack this address. The sheet then just closes, with no page opened and no
    // event sent.
    if (!url) return;
    pushPage(url);
    track('quandrel_iex_more$stat', { url });
  };
  const openGuide = () => {
    hide();
    // The guide waits until the sheet has gone. The closing animation takes half of this duration,
    // so the other half is to spare.
    setTimeout(() => updateQuandrelGuideVisible(true), MODAL_ANIMATION_DURATION);
  };
  const openTutorial = () => {
    hide();
    // Matches any locale that contains "zh" in either case, such as zh-CN. Those users get the
    // manual page, others the help center's article.
    const isChinese = /zh/i.test(selectLocale());
    const url = isChinese ? EXCHANGE_MANUAL_PAGE : getQuandrelHelpCenterUrl(TUTORIAL);
    pushPage(url);
    track('quandrel_iex_more$rules', { url });
  };
  const openQuestions = () => {
    hide();
    // The questions are a category of the help center and not a single article, hence the second
    // argument.
    pushPage(getQuandrelHelpCenterUrl(QUESTIONS, 'categories'));
  };

  const renderRow = (key: TextKey, onPress: () => void) => (
    <SettingItem key={key} testID={`more-${key}`} title={t(key)} onPress={onPress} />
  );
  // A row with a dot until its key is marked in the store. A key missing from newFeatures counts
  // as new.
  const renderPage = (key: PageKey) => (
    <SettingItem
      key={key}
      testID={`more-${key}`}
      title={t(key)}
      extraAfter={newFeatures[key] ? undefined : <View testID={`new-${key}`} style={styles.dot} />}
      onPress={() => openPage(key)}
    />
  );

  // onModalWillHide sets the state to hidden again, so a closing that the modal starts itself
  // doesn't leave isVisible true, and the next show still has an effect.
  return (
    <Modal
      isVisible={isVisible}
      position="bottom"
      coverScreen
      animationInTiming={MODAL_ANIMATION_DURATION / 2}
      animationOutTiming={MODAL_ANIMATION_DURATION / 2}
      onModalWillHide={hide}
      accessibilityLabel={t('more')}
    >
      <View style={styles.sheet}>
        <View style={styles.header}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            testID="closeMore"
            hitSlop={20}
            onPress={hide}
          >
            <Image source={icon.modalClose} style={size.icon} />
          </Pressable>
        </View>
        <ScrollView contentContainerStyle={{ paddingBottom: bottomInset + MARGIN }}>
          <ProgrammeCard address={address} standing={standing} onPress={() => openPage('dashboard')} />
          <List>
            {renderRow('exchange_record', openRecords)}
            {renderRow('iex_allowance_manage', openAllowances)}
            {renderPage('my_invitations')}
          </List>
          <List>
            {renderPage('trade_mining')}
            {renderPage('stake_mining')}
            {renderPage('buyback')}
          </List>
          <List>{renderRow('quandrel_leaderboard', openLeaderboard)}</List>
          <List>
            {renderRow('quick_start', openGuide)}
            {renderRow('newcomer_tutorial', openTutorial)}
            {renderRow('faq', openQuestions)}
          </List>
        </ScrollView>
      </View>
    </Modal>
  );
}

/**
 * Declared below the component, which is fine because it is read only at render, after the module
 * has been evaluated.
 */
const MARGIN = StyleSheet.getScaledValue('height', 20);

/**
 * The sheet is at most 88% of the window's height, and the list inside scrolls beyond that.
 */
const styles = StyleSheet.create({
  sheet: {
    width: size.fullScreenWidth,
    maxHeight: size.windowHeight * 0.88,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
    backgroundColor: color.ground,
  },
  header: { height: 49, justifyContent: 'center', alignItems: 'flex-start', paddingHorizontal: 15 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.red },
});
