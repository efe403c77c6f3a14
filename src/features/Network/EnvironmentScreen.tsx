/*
 * Lets the user pick a backend environment and moves the running app to it. A tap on a row only
 * asks; the confirm button marks the new row and starts a chain that stores the environment,
 * refreshes the remote configuration, runs the login, hands the widget its hosts and restarts the
 * app. A failed configuration or login is reported and does not stop the chain.
 */
import { useRef, useState } from 'react';
import { ScrollView, Text } from 'react-native';
import type { EnvName } from '@/base/buildConfig';
import { captureException } from '@/base/errorReporter';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { tokenWidget } from '@/native/nativeModules';
import { getBlockchainHost, getMarketV2Host } from '@/services/http/hosts';
import { runAuthFlow } from '@/services/login/login';
import { updateHotConfig } from '@/services/remoteConfig/remoteConfig';
import { selectEnv } from '@/store/localData/globalSelectors';
import { updateEnv } from '@/store/localData/globalSetters';
import { Image, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';

const ENVIRONMENTS: EnvName[] = ['PRODUCTION', 'STAGING', 'DEVELOPMENT'];

/** The new environment counts even where it can't be reached: the app then works with what it knows. */
const attempt = (step: () => Promise<void>) => step().catch((error) => captureException(error));

/**
 * updateEnv comes before all the steps that should meet the new environment, and the restart comes
 * last because it ends the running screen.
 */
async function switchEnvironment(env: EnvName): Promise<void> {
  Toast.loading(t('loading'));
  updateEnv(env);
  await attempt(updateHotConfig);
  // Taken down for the login flow and put up again after it, so the loading toast is not in the
  // way while the user logs in.
  await Toast.hide();
  await attempt(runAuthFlow);
  Toast.loading(t('loading'));
  // The hosts are asked for only at this point, after updateEnv, and not when the function starts.
  await tokenWidget.switchEnvironment(getMarketV2Host(), getBlockchainHost('ETHEREUM'));
  NavigationService.restartApp();
}

function Screen() {
  // selectEnv is passed uncalled, so React reads the stored environment for the first render only;
  // later changes come from setSelected.
  const [selected, setSelected] = useState(selectEnv);
  // A ref changes at once, while state would wait for the next render, so a second confirm in
  // between is turned away. It is not set back, as the chain ends in a restart.
  const isSwitching = useRef(false);

  const start = (env: EnvName) => {
    if (isSwitching.current) return;
    isSwitching.current = true;
    setSelected(env);
    void switchEnvironment(env);
  };
  const ask = (env: EnvName) =>
    showAlert(env, t('switch_environment_tip'), [
      { text: t('cancel'), style: 'cancel' },
      { text: t('confirm'), onPress: () => start(env) },
    ]);

  return (
    <ScrollView accessibilityRole="radiogroup" style={styles.page}>
      {ENVIRONMENTS.map((env) => (
        <PlatformTouchable
          key={env}
          testID={`env-${env}`}
          accessibilityRole="radio"
          aria-checked={env === selected}
          underlayColor={color.t9}
          onPress={() => ask(env)}
          style={styles.row}
        >
          <Text style={styles.name}>{env}</Text>
          {env === selected && <Image testID="nodeSelected" source={icon.checkBlue} style={size.icon} />}
        </PlatformTouchable>
      ))}
    </ScrollView>
  );
}

Screen.displayName = 'EnvironmentScreen';
Screen.navigationOptions = () => ({ title: t('env_setting') });

/** Points the app at another backend. */
export const EnvironmentScreen = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  row: {
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginLeft: 20,
    paddingRight: 20,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  name: { color: color.t2, fontSize: 15 },
});
