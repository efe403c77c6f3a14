/** Native modules of the libraries. */

import { installReanimated } from '../gestures';
import { call, device } from '../host';
import { later } from '../loop';
import { installNitro } from '../nitro';
import { installWorklets } from '../secondEngine';
import { dispatch, whenMounted } from '../views';
import { provide } from './registry';

const { insets, window } = device;
/**
 * The initial metrics and the mount event share this one frame with its origin at 0, 0, so both
 * tell the app the same thing.
 */
const frame = { x: 0, y: 0, width: window.width, height: window.height };
const PICTURE = 'data:image/png;base64,AAAA';

// whenMounted calls back while a commit is still going through its views, so the event is put off
// with later instead of reaching the app in the middle of it.
whenMounted('RNCSafeAreaProvider', (tag) => later(() => dispatch(tag, 'topInsetsChange', { insets, frame })));

provide({
  RNCSafeAreaContext: { getConstants: () => ({ initialWindowMetrics: { insets, frame } }) },
  RNSentry: {
    fetchNativeSdkInfo: async () => ({}),
    fetchNativeRelease: async () => ({}),
    initNativeSdk: async () => true,
    fetchNativeAppStart: async () => null,
    fetchNativeDeviceContexts: async () => ({}),
  },
  RNViewShot: { captureRef: async () => PICTURE, captureScreen: async () => PICTURE },
  RNCWebViewModule: {
    isFileUploadSupported: async () => true,
    // The verdict comes first here and the question's number second; answerPage takes them the
    // other way round.
    shouldStartLoadWithLockIdentifier: (mayOpen: boolean, question: number) =>
      call('answerPage', question, mayOpen),
  },
  QuickBase64: { install: () => true },
  WorkletsModule: { installTurboModule: installWorklets, toggleSlowAnimationsOnUIRuntime: () => false },
  ReanimatedModule: { installTurboModule: installReanimated },
  NitroModules: { install: installNitro },
});
