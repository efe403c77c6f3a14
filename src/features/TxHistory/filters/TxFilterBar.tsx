/*
 * Shows two chips above a history, one for the month and one for the other filters, and opens the
 * matching modal when one is pressed. The choices belong to the parent: they come in as props, and
 * the setters travel to the modals as navigation parameters.
 */
import { View } from 'react-native';
import { dateLib } from '@/base/date';
import { t } from '@/i18n/translate';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet, size } from '@/ui/style';
import type { BizPickerParams } from './BizPickerModal';
import type { DatePickerParams } from './DatePickerModal';
import { FilterChip } from './FilterChip';

interface Props extends BizPickerParams {
  /** "YYYY-MM", of the records in view; empty when there are none. */
  visibleMonth: string;
  /** The chosen month, or empty. */
  selectDate: string;
  setDate: DatePickerParams['setDate'];
}

export function TxFilterBar({ visibleMonth, selectDate, setDate, ...biz }: Props) {
  // The title falls back step by step: with no chosen month and '2024-05' in view it reads
  // '2024-05', and with no records either it is the current month.
  const month = selectDate || visibleMonth || dateLib().format('YYYY-MM');
  // '2024-05' is split into '2024' and '05', the two parts the date modal joins again.
  const [year, monthOfYear] = (visibleMonth || month).split('-');
  // One non-empty group of choices is enough to mark the chip.
  const hasFilter = Object.values(biz.selectBiz).some((chosen) => chosen.length > 0);
  return (
    <View style={styles.bar}>
      <FilterChip
        testID="monthFilter"
        title={month}
        isChosen={Boolean(selectDate)}
        onPress={() =>
          NavigationService.navigate(withModalName('DatePickerModal', { year, month: monthOfYear, setDate }))
        }
      />
      <FilterChip
        testID="bizFilter"
        title={t('filter')}
        isChosen={hasFilter}
        onPress={() => NavigationService.navigate(withModalName('BizPickerModal', biz))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
});
