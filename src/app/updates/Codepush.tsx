import { useEffect, useState } from 'react';
import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { otaUpdater } from '@/app/updates/otaUpdater';
import { textOverflow } from '@/base/format/text';
import { CODEPUSH_KEYS } from '@/base/updateKeys';
import { t } from '@/i18n/translate';
import { selectCodepushKey } from '@/store/localData/globalSelectors';
import { updateCodepushKey } from '@/store/localData/globalSetters';
import { color, Image, icon, StyleSheet } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { List } from '@/ui/list/List';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';

const SHOWN_LENGTH = 10;
const RESTART_DELAY = 1000;

function restart(): void {
  otaUpdater.init();
  NavigationService.restartApp();
}

function CodepushScreen() {
  const storedKey = useSelector(selectCodepushKey);
  const [selectedKey, setSelectedKey] = useState(storedKey);
  useEffect(() => setSelectedKey(storedKey), [storedKey]);

  const handleSave = () => {
    if (selectedKey === storedKey) return NavigationService.pop();
    updateCodepushKey(selectedKey);
    if (selectCodepushKey() === selectedKey) setTimeout(restart, RESTART_DELAY);
    else showAlert(null, t('unexpected_error_occurred'));
  };
  useScreenHandlers({ handleSave });

  return (
    <ScrollView style={styles.page}>
      {CODEPUSH_KEYS.map(({ name, value }, index) => (
        <List key={name}>
          <List.Item
            title={`${name} - ${textOverflow(value, SHOWN_LENGTH)}`}
            hasArrow={false}
            testID={`cp-${name.toLowerCase()}-${index}`}
            extraAfter={
              value && value === selectedKey ? (
                <Image source={icon.checkBlue} testID="cpSelected" />
              ) : undefined
            }
            onPress={() => setSelectedKey(value)}
          />
        </List>
      ))}
    </ScrollView>
  );
}

CodepushScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: 'Codepush Setting',
  headerRight: () =>
    renderHeaderButtons(route, { id: 'handleSave', title: t('save'), testID: 'saveCodepush' }),
});

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: color.t9 } });

/** Developers choose here which deployment of the scripts the app follows. */
export const Codepush = withScreenComponent(CodepushScreen);
