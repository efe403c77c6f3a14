// The compiler sees one half of each module where it is imported. These lines hold the phone's half to the
// browser's signatures; the bundles don't contain them.
import type * as alertNative from './alert.native';
import type * as alertWeb from './alert.web';
import type * as appStateNative from './appState.native';
import type * as appStateWeb from './appState.web';
import type * as backButtonNative from './backButton.native';
import type * as backButtonWeb from './backButton.web';
import type * as biometricsNative from './biometrics.native';
import type * as biometricsWeb from './biometrics.web';
import type * as cameraNative from './camera.native';
import type * as cameraWeb from './camera.web';
import type * as clipboardNative from './clipboard.native';
import type * as clipboardWeb from './clipboard.web';
import type * as connectivityNative from './connectivity.native';
import type * as connectivityWeb from './connectivity.web';
import type * as crashReportingNative from './crashReporting.native';
import type * as crashReportingWeb from './crashReporting.web';
import type * as deviceInfoNative from './deviceInfo.native';
import type * as deviceInfoWeb from './deviceInfo.web';
import type * as exceptionsNative from './exceptions.native';
import type * as exceptionsWeb from './exceptions.web';
import type * as hostNamesNative from './hostNames.native';
import type * as hostNamesWeb from './hostNames.web';
import type * as imagePickerNative from './imagePicker.native';
import type * as imagePickerWeb from './imagePicker.web';
import type * as inertNative from './inert.native';
import type * as inertWeb from './inert.web';
import type * as keyValueStorageNative from './keyValueStorage.native';
import type * as keyValueStorageWeb from './keyValueStorage.web';
import type * as laterScriptsNative from './laterScripts.native';
import type * as laterScriptsWeb from './laterScripts.web';
import type * as launchRequestsNative from './launchRequests.native';
import type * as launchRequestsWeb from './launchRequests.web';
import type * as linkingNative from './linking.native';
import type * as linkingWeb from './linking.web';
import type * as orientationNative from './orientation.native';
import type * as orientationWeb from './orientation.web';
import type * as pageLanguageNative from './pageLanguage.native';
import type * as pageLanguageWeb from './pageLanguage.web';
import type * as pushMessagingNative from './pushMessaging.native';
import type * as pushMessagingWeb from './pushMessaging.web';
import type * as randomBytesNative from './randomBytes.native';
import type * as randomBytesWeb from './randomBytes.web';
import type * as screenCaptureNative from './screenCapture.native';
import type * as screenCaptureWeb from './screenCapture.web';
import type * as scriptUpdatesNative from './scriptUpdates.native';
import type * as scriptUpdatesWeb from './scriptUpdates.web';
import type * as secureStorageNative from './secureStorage.native';
import type * as secureStorageWeb from './secureStorage.web';
import type * as shareNative from './share.native';
import type * as shareWeb from './share.web';
import type * as splashNative from './splash.native';
import type * as splashWeb from './splash.web';
import type * as storeRatingNative from './storeRating.native';
import type * as storeRatingWeb from './storeRating.web';
import type * as videoPlayerNative from './videoPlayer.native';
import type * as videoPlayerWeb from './videoPlayer.web';
import type * as webViewNative from './webView.native';
import type * as webViewWeb from './webView.web';

/**
 * Gives back Native unchanged; the work is done by the constraint, which makes the compiler report
 * an error unless Native can be assigned to Web. The check runs one way: an export that the
 * browser's half has and the phone's lacks is an error, as is one whose type doesn't fit, while
 * further exports of the phone's half pass. By TypeScript's usual rules a phone function may also
 * take fewer parameters than the browser's. For example, a phone randomBytes that returned a
 * string would fail, since the browser's returns a Uint8Array.
 */
type Same<Native extends Web, Web> = Native;

/**
 * Each element is checked by itself, so their order has no effect, and an error shows at the line
 * of the pair that doesn't fit. A pair is compared only if it is listed here: a new module needs
 * its two type imports above and a line with the phone's half first. Turned around, the line would
 * hold the browser's half to the phone's. The typeof of a module covers the values it exports, not
 * its interfaces and type aliases. Where both halves annotate their export with one shared
 * interface, as pushMessaging does, the line mainly proves that the export exists under the same
 * name.
 */
export type Halves = [
  Same<typeof alertNative, typeof alertWeb>,
  Same<typeof appStateNative, typeof appStateWeb>,
  Same<typeof backButtonNative, typeof backButtonWeb>,
  Same<typeof biometricsNative, typeof biometricsWeb>,
  Same<typeof cameraNative, typeof cameraWeb>,
  Same<typeof clipboardNative, typeof clipboardWeb>,
  Same<typeof connectivityNative, typeof connectivityWeb>,
  Same<typeof crashReportingNative, typeof crashReportingWeb>,
  Same<typeof deviceInfoNative, typeof deviceInfoWeb>,
  Same<typeof exceptionsNative, typeof exceptionsWeb>,
  Same<typeof hostNamesNative, typeof hostNamesWeb>,
  Same<typeof imagePickerNative, typeof imagePickerWeb>,
  Same<typeof inertNative, typeof inertWeb>,
  Same<typeof keyValueStorageNative, typeof keyValueStorageWeb>,
  Same<typeof laterScriptsNative, typeof laterScriptsWeb>,
  Same<typeof launchRequestsNative, typeof launchRequestsWeb>,
  Same<typeof linkingNative, typeof linkingWeb>,
  Same<typeof orientationNative, typeof orientationWeb>,
  Same<typeof pageLanguageNative, typeof pageLanguageWeb>,
  Same<typeof pushMessagingNative, typeof pushMessagingWeb>,
  Same<typeof randomBytesNative, typeof randomBytesWeb>,
  Same<typeof screenCaptureNative, typeof screenCaptureWeb>,
  Same<typeof scriptUpdatesNative, typeof scriptUpdatesWeb>,
  Same<typeof storeRatingNative, typeof storeRatingWeb>,
  Same<typeof secureStorageNative, typeof secureStorageWeb>,
  Same<typeof shareNative, typeof shareWeb>,
  Same<typeof splashNative, typeof splashWeb>,
  Same<typeof videoPlayerNative, typeof videoPlayerWeb>,
  Same<typeof webViewNative, typeof webViewWeb>,
];
