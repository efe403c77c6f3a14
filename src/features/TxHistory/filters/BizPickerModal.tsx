import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { perOpening } from '@/features/sheets/shared/sheetExit';
import { type TextKey, t, tt } from '@/i18n/translate';
import type { TxFilterConfig, TxFilterSection } from '@/services/api/walletApi';
import type { TxFilterSelection } from '@/store/transactions/transactions';
import { Button, LottieLoading, Placeholder } from '@/ui';
import { useModalContext } from '@/ui/modal/context';
import { GestureHeader } from '@/ui/modal/Layout';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet, size } from '@/ui/style';
import { translateTxType } from '../detail/txTexts';

export const NO_FILTER: TxFilterSelection = { txTypes: [], toAddresses: [], txState: [] };

export interface BizPickerParams {
  bizFilterConfig: TxFilterConfig;
  /** Asks the service for the options; the callback gets nothing when they can't be had. */
  setFilterBizConfig: (callback: (config?: TxFilterConfig) => void) => void;
  selectBiz: TxFilterSelection;
  setBiz: (selection: TxFilterSelection) => void;
}

interface SectionProps<Option> {
  title: TextKey;
  config: TxFilterSection<Option>;
  textOf: (option: Option) => string;
  isChosen: (option: Option) => boolean;
  onPress: (option: Option) => void;
}

function Section<Option>({ title, config, textOf, isChosen, onPress }: SectionProps<Option>) {
  if (!config.show || config.option.length === 0) return null;
  return (
    <>
      <Text accessibilityRole="header" style={styles.title}>
        {t(title)}
      </Text>
      <View style={styles.options}>
        {config.option.map((option) => {
          const chosen = isChosen(option);
          const text = textOf(option);
          return (
            <Pressable
              key={text}
              role="checkbox"
              aria-checked={chosen}
              aria-disabled={config.forbidden}
              disabled={config.forbidden}
              onPress={() => onPress(option)}
              style={[styles.option, chosen && styles.chosen]}
            >
              <Text
                style={[styles.text, chosen && styles.chosenText, config.forbidden && styles.forbiddenText]}
              >
                {text}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </>
  );
}

const toggle = <Option,>(list: Option[], option: Option) =>
  list.includes(option) ? list.filter((chosen) => chosen !== option) : [...list, option];

function Content({ route }: { route: { params: BizPickerParams } }) {
  const { bizFilterConfig, setFilterBizConfig, selectBiz, setBiz } = route.params;
  const [selection, setSelection] = useState(selectBiz);
  const [answered, setAnswered] = useState(bizFilterConfig);
  const [isLoading, setIsLoading] = useState(false);
  const { offset = 0 } = useModalContext();
  const bottomInset = useBottomInset();

  const choose = <Name extends keyof TxFilterConfig>(name: Name): TxFilterConfig[Name] =>
    bizFilterConfig[name].option.length > 0 ? bizFilterConfig[name] : answered[name];
  const txTypes = choose('txTypes');
  const toAddresses = choose('toAddresses');
  const status = choose('status');

  const change = (fields: Partial<TxFilterSelection>) => setSelection({ ...selection, ...fields });
  const finish = (chosen: TxFilterSelection) => {
    NavigationService.pop();
    setBiz(chosen);
  };
  const retry = () => {
    setIsLoading(true);
    setFilterBizConfig((config) => {
      setIsLoading(false);
      if (config) setAnswered(config);
    });
  };

  const padding = { paddingBottom: offset + Math.max(bottomInset, MARGIN) };
  if (isLoading) {
    return (
      <View style={[styles.sheet, styles.loading]}>
        <LottieLoading />
      </View>
    );
  }
  if (txTypes.option.length === 0) {
    return (
      <View style={[styles.sheet, padding]}>
        <GestureHeader gestureHeaderStyle={styles.white} />
        <Placeholder
          type="NoConnection"
          titles={[t('tx_detail_fetch_data_fail')]}
          linkTitle={t('tx_detail_retry')}
          onPress={retry}
        />
      </View>
    );
  }
  const { toAddresses: chosenAddresses } = selection;
  return (
    <View style={styles.sheet}>
      <GestureHeader gestureHeaderStyle={styles.white} />
      <ScrollView style={styles.scroll} contentContainerStyle={styles.content}>
        <Section
          title="trade_state"
          config={status}
          textOf={(state) => tt(state.toLowerCase())}
          isChosen={(state) => selection.txState.includes(state)}
          onPress={(state) => change({ txState: selection.txState.includes(state) ? [] : [state] })}
        />
        <Section
          title="biz_type"
          config={txTypes}
          textOf={translateTxType}
          isChosen={(type) => selection.txTypes.includes(type)}
          onPress={(type) => change({ txTypes: toggle(selection.txTypes, type) })}
        />
        <Section
          title="trade_type"
          config={toAddresses}
          textOf={({ label }) => label}
          isChosen={({ displayName }) => chosenAddresses.some((chosen) => chosen.displayName === displayName)}
          onPress={(option) => {
            const others = chosenAddresses.filter(({ displayName }) => displayName !== option.displayName);
            const isNew = others.length === chosenAddresses.length;
            change({ toAddresses: isNew ? [...others, option] : others });
          }}
        />
      </ScrollView>
      <View style={[styles.bottom, padding]}>
        {[txTypes, toAddresses, status].some(({ forbidden }) => forbidden) && (
          <Text style={styles.note}>{t('tx_forbidden_desc')}</Text>
        )}
        <View style={styles.buttons}>
          <Button
            type="ghost"
            title={t('reset_text')}
            onPress={() => finish(NO_FILTER)}
            style={[styles.button, styles.light]}
          />
          <Button title={t('ok_text')} onPress={() => finish(selection)} style={styles.button} />
        </View>
      </View>
    </View>
  );
}

/** Picks transaction types, a status and counterparties. */
export const BizPickerModal = withModal(perOpening(Content), { disableGestureOffsetInFullScreen: true });

const MARGIN = StyleSheet.getScaledValue('height', 16);

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.white },
  white: { backgroundColor: color.white },
  loading: { alignItems: 'center', justifyContent: 'center' },
  scroll: { flex: 1 },
  content: { paddingHorizontal: 15, paddingBottom: 20 },
  title: { marginTop: 20, marginBottom: 4, color: color.t2, fontSize: 16, lineHeight: 23, fontWeight: '500' },
  options: { flexDirection: 'row', flexWrap: 'wrap' },
  option: {
    height: 42,
    justifyContent: 'center',
    marginTop: 10,
    marginRight: 10,
    paddingHorizontal: 16,
    borderWidth: size.pixel,
    borderRadius: 8,
    borderColor: color.t9,
    backgroundColor: color.t9,
  },
  chosen: { borderColor: color.main, backgroundColor: color.shallowBlue },
  text: { color: color.t2, fontSize: 14 },
  chosenText: { color: color.main },
  forbiddenText: { color: color.t6 },
  bottom: { paddingTop: 10, borderTopWidth: size.pixel, borderTopColor: color.t8 },
  note: { marginHorizontal: 15, marginBottom: 10, color: color.t4, fontSize: 12, lineHeight: 18 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 15 },
  button: { width: 168 },
  light: { backgroundColor: color.t9 },
});
