import { useState } from 'react';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { initTranslations } from '@/services/translations/overTheAir';
import { setCurrency } from '@/store/deviceActions';
import { selectCurrency } from '@/store/deviceSelectors';
import { selectAvailableCurrencies } from '@/store/localData/globalSelectors';
import { dispatch } from '@/store/storeAccessor';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { PickList } from './PickList';
import { restartWith } from './restartWith';

function CurrencyScreen() {
  const currencies = useSelector(selectAvailableCurrencies);
  const [unit, setUnit] = useState(selectCurrency);

  const handleNavBarRightBtn = () => {
    if (unit === selectCurrency()) return NavigationService.pop();
    void restartWith(async () => {
      dispatch(setCurrency(unit));
      await initTranslations();
    });
  };
  useScreenHandlers({ handleNavBarRightBtn });

  return (
    <PickList
      options={currencies.map((currency) => ({ id: currency.unit, title: currency.unit }))}
      picked={unit}
      onPick={setUnit}
    />
  );
}

CurrencyScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('currency_unit'),
  headerRight: () =>
    renderHeaderButtons(route, { id: 'handleNavBarRightBtn', title: t('save'), testID: 'save' }),
});

/** The currency in which the whole app counts. */
export const Currency = withScreenComponent(CurrencyScreen);
