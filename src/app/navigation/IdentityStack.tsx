/*
 * Builds the stack that RootNavigator mounts as IdentityStack when no identity is stored. A table
 * maps route names to components, and the navigator registers one screen for each entry, so a new
 * entry is reachable without further code. It opens on IdentityLanding.
 */
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { defaultScreenOptions } from '@/ui/navigation/options';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import type { RouteComponent } from './lazyScreen';
import { ROUTES } from './routes';

const Stack = createStackNavigator();

/**
 * The shared defaults are spread last, so a gestureDirection among them would win over the one
 * given here.
 */
const options: StackNavigationOptions = {
  gestureDirection: 'horizontal',
  ...defaultScreenOptions,
};

/**
 * The keys are the names that navigation uses and may differ from those in ROUTES:
 * IdentityBackupGuide shows ROUTES.MnemonicGuide, and PostView and DappView show the same
 * component.
 */
const screens: Record<string, RouteComponent> = {
  IdentityLanding: ROUTES.IdentityLanding,
  IdentityNew: ROUTES.IdentityNew,
  IdentityRecover: ROUTES.IdentityRecover,
  IdentityBackupGuide: ROUTES.MnemonicGuide,
  PostView: ROUTES.DappView,
  DappView: ROUTES.DappView,
  Scanner: ROUTES.Scanner,
  ExportMnemonic: ROUTES.ExportMnemonic,
  MnemonicValid: ROUTES.MnemonicValid,
  Language: ROUTES.Language,
  Feedback: ROUTES.Feedback,
  FullScreenVideo: ROUTES.FullScreenVideo,
  IdentityWalletDerive: ROUTES.IdentityWalletDerive,
};

/** What a user without an identity can reach. */
export function IdentityStack() {
  return (
    <Stack.Navigator initialRouteName={TAB_NAMES.IdentityLanding} screenOptions={options}>
      {Object.entries(screens).map(([name, component]) => (
        <Stack.Screen key={name} name={name} component={component} />
      ))}
    </Stack.Navigator>
  );
}
