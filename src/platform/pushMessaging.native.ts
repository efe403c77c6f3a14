/*
 * Connects the app to push notifications through Expo, provided that a setting turns the service
 * on. Each method asks for that setting when it is called and otherwise answers as if permission
 * were denied. Messages from listeners pass through messageOf, which brings them into one shape.
 */
import * as Notifications from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { Platform } from 'react-native';
import type { PushMessage, PushMessaging } from './pushMessagingTypes';
import { setting } from './settings';

const BACKGROUND_TASK = 'velmora-push';

const hasService = () => setting('PUSH_ENABLED', '') === '1';

function messageOf({ content, trigger }: Notifications.NotificationRequest): PushMessage {
  // A message that didn't come through the library's own service carries its data beside the content.
  const payload = trigger && 'payload' in trigger ? trigger.payload : undefined;
  // The content's data wins over the payload: { a: 1, b: 2 } and { b: 3 } give { a: 1, b: 3 }.
  // Without an extras entry the whole of it counts as the extras.
  const data: Record<string, unknown> = { ...payload, ...content.data };
  return { extras: (data.extras as PushMessage['extras']) ?? data };
}

/**
 * Callers get a function to unsubscribe in either case; without the service it does nothing and
 * listen never runs.
 */
const unlessMissing = (listen: () => { remove(): void }): (() => void) => {
  if (!hasService()) return () => {};
  const subscription = listen();
  return () => subscription.remove();
};

export const pushMessaging: PushMessaging = {
  async requestPermission() {
    if (!hasService()) return 'denied';
    if (Platform.OS === 'android') {
      // Android asks the user only once the app has a channel to notify through.
      const importance = Notifications.AndroidImportance.DEFAULT;
      await Notifications.setNotificationChannelAsync('default', { name: 'Velmora', importance });
    }
    const { granted, ios } = await Notifications.requestPermissionsAsync();
    // Asked first, because granted alone can't tell a provisional permission from the other
    // answers.
    if (ios?.status === Notifications.IosAuthorizationStatus.PROVISIONAL) return 'provisional';
    return granted ? 'granted' : 'denied';
  },

  async getToken() {
    return hasService() ? String((await Notifications.getDevicePushTokenAsync()).data) : '';
  },

  onTokenRefresh: (listener) =>
    unlessMissing(() => Notifications.addPushTokenListener(({ data }) => listener(String(data)))),

  onMessage: (listener) =>
    unlessMissing(() =>
      Notifications.addNotificationReceivedListener(({ request }) => listener(messageOf(request))),
    ),

  onNotificationOpened: (listener) =>
    unlessMissing(() => {
      const report = ({ notification }: Notifications.NotificationResponse) => {
        // Cleared before the listener runs, so that a later call of onNotificationOpened doesn't
        // find the same response and report it again.
        Notifications.clearLastNotificationResponse();
        listener({ notificationEventType: 'notificationOpened', ...messageOf(notification.request) });
      };
      const starter = Notifications.getLastNotificationResponse();
      // This calls the listener before onNotificationOpened has returned, so it must be ready by
      // then and can't yet unsubscribe.
      if (starter) report(starter);
      return Notifications.addNotificationResponseReceivedListener(report);
    }),

  setBackgroundMessageHandler(handler) {
    if (!hasService()) return;
    defineTask<Notifications.NotificationTaskPayload>(BACKGROUND_TASK, async ({ data }) => {
      // The task also runs for taps, which onNotificationOpened reports.
      if ('actionIdentifier' in data) return;
      await handler({ extras: { ...data.data } });
    });
    // A failed registration is dropped, as this method returns nothing that could tell of it.
    Notifications.registerTaskAsync(BACKGROUND_TASK).catch(() => undefined);
  },

  // iOS has no topics of its own.
  async subscribeToTopic(topic) {
    if (hasService() && Platform.OS === 'android') await Notifications.subscribeToTopicAsync(topic);
  },

  async unsubscribeFromTopic(topic) {
    if (hasService() && Platform.OS === 'android') await Notifications.unsubscribeFromTopicAsync(topic);
  },
};
