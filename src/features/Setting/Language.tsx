import { useState } from 'react';
import { AVAILABLE_LOCALES, getAvailableLocaleObj } from '@/i18n/locales';
import { t } from '@/i18n/translate';
import { firebaseMessage } from '@/services/push/push';
import { getLocalePackageFromServer, initTranslations } from '@/services/translations/overTheAir';
import { setCurrency } from '@/store/deviceActions';
import { selectCurrency, selectLocale } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { PickList } from './PickList';
import { restartWith } from './restartWith';

const OPTIONS = AVAILABLE_LOCALES.map(({ code, name }) => ({ id: code, title: name }));

function LanguageScreen() {
  const [code, setCode] = useState(() => getAvailableLocaleObj(selectLocale()).code);

  const handleNavBarRightBtn = () =>
    restartWith(async () => {
      const present = getAvailableLocaleObj(selectLocale());
      const language = getAvailableLocaleObj(code);
      await getLocalePackageFromServer(language);
      await initTranslations();
      // Another currency than the language's own was the user's choice.
      if (code !== present.code && selectCurrency() === present.currency)
        dispatch(setCurrency(language.currency));
      // Push messages come in the language that the device was registered with.
      void firebaseMessage.syncDevice();
    });
  useScreenHandlers({ handleNavBarRightBtn });

  return <PickList options={OPTIONS} picked={code} onPick={setCode} />;
}

LanguageScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('multi_language'),
  headerRight: () =>
    renderHeaderButtons(route, { id: 'handleNavBarRightBtn', title: t('save'), testID: 'save' }),
});

/** The language of the whole app; it brings its currency along. */
export const Language = withScreenComponent(LanguageScreen);
