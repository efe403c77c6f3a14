import { useNavigation } from '@react-navigation/native';
import { CardStyleInterpolators, type StackNavigationOptions } from '@react-navigation/stack';
import { Platform, Pressable } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';

function BackButton({ tintColor }: { tintColor?: string }) {
  const navigation = useNavigation();
  if (!navigation.canGoBack()) return null;
  return (
    <Pressable
      testID="navBack"
      accessibilityRole="button"
      accessibilityLabel={t('back')}
      style={size.touch}
      onPress={navigation.goBack}
    >
      <Image source={icon.back} tintColor={tintColor} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  title: {
    fontSize: 17,
    fontWeight: '500',
    ...Platform.select({ android: { fontFamily: 'Roboto' }, web: { fontFamily: 'System' } }),
  },
});

// The toolkit pads the header by the status bar itself; only the height is the kit's.
const { height } = size.statusBarFillObject;

export const defaultScreenOptions: StackNavigationOptions = {
  // Else the header shows the route's name until the screen is loaded.
  title: '',
  headerLeft: ({ tintColor }) => <BackButton tintColor={tintColor} />,
  headerStyle: {
    ...(height && { height }),
    elevation: 1,
    backgroundColor: color.t10,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  headerTintColor: color.t2,
  headerTitleAlign: 'center',
  // The title may take the room that the name of the last page would.
  headerBackButtonDisplayMode: 'minimal',
  // In a phone's browser a card otherwise grows with its content, which takes the end of the page out of sight.
  cardStyle: { flex: 1 },
  headerTitleStyle: styles.title,
  headerTitleAllowFontScaling: false,
};

export const defaultModalOptions: StackNavigationOptions = {
  gestureEnabled: true,
  headerTransparent: true,
  cardShadowEnabled: false,
  cardStyleInterpolator: CardStyleInterpolators.forVerticalIOS,
  ...defaultScreenOptions,
  cardStyle: { flex: 1, backgroundColor: 'transparent' },
};

export const makeCardStyle = (_route: object): StackNavigationOptions => ({
  cardStyleInterpolator: CardStyleInterpolators.forHorizontalIOS,
});

/** The card that holds the stack of sheets. */
export const withNavModalOptions = (_options?: object): StackNavigationOptions => ({
  animation: 'slide_from_bottom',
  gestureDirection: 'vertical',
  cardOverlayEnabled: true,
  gestureEnabled: true,
  cardStyleInterpolator: CardStyleInterpolators.forModalPresentationIOS,
});
