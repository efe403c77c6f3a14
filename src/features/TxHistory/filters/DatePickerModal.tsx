/*
 * Shows a sheet in which the user picks one month, or takes the choice away. The picked month
 * lives in local state as "YYYY-MM" text, where an empty text means no month; that one value
 * decides between the box with its clear button plus the wheel, and a bare hint. Turning the
 * wheel, clearing and tapping the hint change just this state. The caller hears of it through
 * setDate when the user confirms, so closing the sheet leaves the caller's month as it was.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { dateLib } from '@/base/date';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { perOpening } from '@/features/sheets/shared/sheetExit';
import { t } from '@/i18n/translate';
import { Button, DatePicker, Image } from '@/ui';
import { Overlay } from '@/ui/modal/Backdrops';
import { useModalContext } from '@/ui/modal/context';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * Pass year and month together, month with two digits: they are joined as they come, and a year
 * without a month would give a text that is no date.
 */
export interface DatePickerParams {
  year?: string;
  month?: string;
  /** Takes "YYYY-MM", or an empty text for any month. */
  setDate: (month: string) => void;
}

/**
 * Months count from zero here, so 9 is October: the wheel begins at October 2018.
 */
const EARLIEST = new Date(2018, 9, 1);

function Content({ route }: { route: { params: DatePickerParams } }) {
  const { year, month, setDate } = route.params;
  // '2024' and '05' give '2024-05'. Without a year the sheet opens with nothing chosen, whatever
  // month says.
  const given = year ? `${year}-${month}` : '';
  // Where the wheel starts once the user taps the hint: the month the sheet was opened with, even
  // after clearing it, or else the current one.
  const initial = given || dateLib().format('YYYY-MM');
  const [chosen, setChosen] = useState(given);
  const { offset = 0 } = useModalContext();
  const bottomInset = useBottomInset();

  // An empty text is passed on too; that is how a cleared month reaches the caller.
  const confirm = () => {
    NavigationService.pop();
    setDate(chosen);
  };

  return (
    <View style={[styles.sheet, { paddingBottom: offset + Math.max(bottomInset, MARGIN) }]}>
      <SheetHeader left={<SheetClose onPress={() => NavigationService.pop()} />}>
        <SheetTitle text={t('select_date')} />
      </SheetHeader>
      {chosen ? (
        <View style={[styles.box, styles.chosenBox]}>
          <Text style={styles.chosen}>{chosen}</Text>
          <Pressable
            testID="clearMonth"
            accessibilityRole="button"
            accessibilityLabel={t('delete')}
            hitSlop={20}
            onPress={() => setChosen('')}
          >
            <Image source={icon.clearText} style={styles.delete} />
          </Pressable>
        </View>
      ) : (
        <Pressable accessibilityRole="button" onPress={() => setChosen(initial)} style={styles.box}>
          <Text style={styles.hint}>{t('click_select')}</Text>
        </Pressable>
      )}
      <View style={styles.wheel}>
        {chosen ? (
          <DatePicker
            mode="month"
            value={dateLib(chosen).toDate()}
            minDate={EARLIEST}
            maxDate={new Date()}
            onChange={(date) => setChosen(dateLib(date).format('YYYY-MM'))}
          />
        ) : null}
      </View>
      <Button
        size="large"
        testID="confirmMonth"
        title={t('ok_text')}
        onPress={confirm}
        style={styles.button}
      />
    </View>
  );
}

/** Picks a month, or none. */
export const DatePickerModal = withModal(perOpening(Content), {
  height: 406,
  overlay: <Overlay.Secondary />,
});

const MARGIN = StyleSheet.getScaledValue('height', 16);

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.white },
  box: {
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginHorizontal: 15,
    paddingHorizontal: 14,
    borderWidth: size.pixel,
    borderRadius: 8,
    borderColor: color.border,
  },
  chosenBox: { borderColor: color.main },
  chosen: { color: color.main, fontSize: 16 },
  hint: { color: color.t4, fontSize: 15 },
  delete: { width: 18, height: 18 },
  wheel: { flex: 1, justifyContent: 'center', overflow: 'hidden' },
  button: { marginHorizontal: 15 },
});
