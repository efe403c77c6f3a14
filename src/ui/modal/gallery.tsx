import { NavigationContainer, NavigationIndependentTree, useNavigation } from '@react-navigation/native';
import { createStackNavigator, TransitionPresets } from '@react-navigation/stack';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { Overlay } from './Backdrops';
import { MODAL_CONSTANTS } from './constants';
import { GestureLayout } from './Layout';
import { Modal } from './Modal';
import { SheetStackFrame } from './SheetStackFrame';
import { withModal } from './withModal';

interface Navigation {
  navigate: (screen: string, params?: object) => void;
}

const useOpen = () => {
  const navigation = useNavigation() as Navigation;
  return (screen: string, params?: object) => () =>
    navigation.navigate(MODAL_CONSTANTS.STACK_NAME, { screen, params });
};

function Body() {
  const open = useOpen();
  return (
    <GestureLayout title="A sheet">
      <View style={{ padding: 20, gap: 10 }}>
        <Text>A press above the sheet, a swipe, Escape and the back button close it.</Text>
        <Button size="large" title="One more sheet" onPress={open('Second')} />
      </View>
    </GestureLayout>
  );
}

const First = withModal(Body, { height: 400 });
const Second = withModal(Body, { height: 260, overlay: <Overlay.Secondary /> });
const Full = withModal(Body);

const Sheets = createStackNavigator();
const Root = createStackNavigator();

const cards = {
  ...TransitionPresets.ModalPresentationIOS,
  presentation: 'modal',
  animation: 'slide_from_bottom',
  headerShown: false,
} as const;

const SheetStack = () => (
  <SheetStackFrame>
    <Sheets.Navigator screenOptions={cards}>
      <Sheets.Screen name="First" component={First} />
      <Sheets.Screen name="Second" component={Second} />
      <Sheets.Screen name="Full" component={Full} />
    </Sheets.Navigator>
  </SheetStackFrame>
);

function Home() {
  const open = useOpen();
  return (
    <View style={{ flex: 1, justifyContent: 'center', gap: 8 }}>
      <Button size="small" title="Half sheet" onPress={open('First')} />
      <Button size="small" title="Full sheet" onPress={open('Full')} />
      <Button
        size="small"
        title="Full sheet at half height"
        onPress={open('Full', { overrideModalHeight: 300, overrideOverlay: <Overlay.Secondary /> })}
      />
    </View>
  );
}

/** A small app of its own, as tall as the screen, with the sheet stack in it. */
function SheetsDemo() {
  const [isShown, setIsShown] = useState(false);
  return (
    <View>
      <Button size="small" title="Try the sheets" onPress={() => setIsShown(true)} />
      <Modal
        isVisible={isShown}
        hasBackdrop={false}
        swipeToClose={false}
        onModalHide={() => setIsShown(false)}
        style={{ flex: 1, width: '100%', backgroundColor: '#fff' }}
      >
        <NavigationIndependentTree>
          <NavigationContainer>
            <Root.Navigator screenOptions={cards}>
              <Root.Screen name="Home" component={Home} />
              <Root.Screen name={MODAL_CONSTANTS.STACK_NAME} component={SheetStack} />
            </Root.Navigator>
          </NavigationContainer>
        </NavigationIndependentTree>
      </Modal>
    </View>
  );
}

function ModalDemo() {
  const [isVisible, setIsVisible] = useState(false);
  return (
    <View>
      <Button size="small" title="Open a modal" onPress={() => setIsVisible(true)} />
      <Modal isVisible={isVisible} position="bottom" onModalHide={() => setIsVisible(false)}>
        <View
          style={{ height: 260, backgroundColor: '#fff', alignItems: 'center', justifyContent: 'center' }}
        >
          <Text>Swipe down, press beside it or use the back button</Text>
        </View>
      </Modal>
    </View>
  );
}

export const modalGallery: GallerySection = {
  title: 'Modals and sheets',
  items: { Modal: () => <ModalDemo />, 'Sheet stack': () => <SheetsDemo /> },
};
