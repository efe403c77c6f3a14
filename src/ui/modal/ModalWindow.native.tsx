import type { ReactNode } from 'react';
import { DeviceEventEmitter, Modal, type ModalProps, Platform, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { AboveSystemButtons } from '@/ui/AboveSystemButtons';

interface Props {
  /** False while it is on its way out. */
  isOpen: boolean;
  children: ReactNode;
}

/** Android tells of the back button only the window on top; a dialog above it may have to answer. */
const passBackOn = () => DeviceEventEmitter.emit('hardwareBackPress');

/** Where a page has turned the app, iOS ends it over a window that can't turn along. */
const orientations: ModalProps['supportedOrientations'] =
  Platform.OS === 'ios' ? ['portrait', 'landscape'] : undefined;

/** A window of its own over the whole app. */
export function ModalWindow({ isOpen, children }: Props) {
  return (
    <Modal
      transparent
      visible
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={orientations}
      onRequestClose={isOpen ? passBackOn : undefined}
    >
      <GestureHandlerRootView style={StyleSheet.absoluteFill}>
        <SafeAreaProvider initialMetrics={initialWindowMetrics}>
          <AboveSystemButtons>{children}</AboveSystemButtons>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </Modal>
  );
}
