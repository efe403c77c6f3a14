/*
 * Answers the push interface with fixed values: listeners are dropped unheard, yet callers still
 * get a function to unsubscribe.
 */
import type { PushMessaging } from './pushMessagingTypes';

const neverCalled = () => () => {};

/** The browser build has no push service. */
export const pushMessaging: PushMessaging = {
  requestPermission: async () => 'denied',
  getToken: async () => '',
  onTokenRefresh: neverCalled,
  onMessage: neverCalled,
  onNotificationOpened: neverCalled,
  setBackgroundMessageHandler() {},
  async subscribeToTopic() {},
  async unsubscribeFromTopic() {},
};
