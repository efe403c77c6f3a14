import { useState } from 'react';
import { AVAILABLE_LOCALES, getAvailableLocaleObj } from '@/i18n/locales';
import { t } from '@/i18n/translate';
import { getLocalePackageFromServer, initTranslations } from '@/services/translations/overTheAir';
import { setCurrency } from '@/store/deviceActions';
import { selectLocale } from '@/store/deviceSelectors';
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
      const language = getAvailableLocaleObj(code);
      await getLocalePackageFromServer(language);
      await initTranslations();
      dispatch(setCurrency(language.currency));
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
