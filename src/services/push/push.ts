import { captureException } from '@/base/errorReporter';
import { nativeModule } from '@/native';
import { DOMAINS, getEndpoint } from '@/platform/gateway';
import { pushMessaging } from '@/platform/pushMessaging';
import type { PushMessage } from '@/platform/pushMessagingTypes';
import { notificationCenter } from '@/services/notifications/notifications';
import { syncToken } from '@/services/push/registration';
import { diffTopics, getTopicNames, getTopics } from '@/services/push/topics';
import { retryGenerator } from '@/services/tasks/tasks';
import { openLinkWhenReady } from '@/ui/navigation/links';

export const NOTIFICATION_PERMISSION_DENIED = 'Notification permission requested was denied';

const TOKEN_ATTEMPTS = 3;

/** Opens the link of a notification that the user has tapped. */
export function handleOpenNotification(message?: PushMessage): void {
  if (message?.notificationEventType !== 'notificationOpened') return;
  try {
    const { extras } = message;
    const { deeplink } = (typeof extras === 'string' ? JSON.parse(extras) : extras) ?? {};
    if (typeof deeplink === 'string' && deeplink) openLinkWhenReady(deeplink);
  } catch {
    // A notification without a readable link just opens the app.
  }
}

export class FirebaseMessage {
  private readonly messaging = pushMessaging;
  pushToken: string | null | undefined;

  async requestNotificationPermission(): Promise<'granted' | 'provisional'> {
    const status = await this.messaging.requestPermission();
    if (status === 'denied') throw new Error(NOTIFICATION_PERMISSION_DENIED);
    return status;
  }

  async initPush(): Promise<void> {
    try {
      await this.requestNotificationPermission();
    } catch {
      // The user wants no notifications.
      return;
    }
    const receive = (message: PushMessage) => this.handleReceiveNewMessage(message);
    this.messaging.onTokenRefresh((token) => {
      this.pushToken = token;
    });
    this.messaging.onMessage(receive);
    this.messaging.onNotificationOpened(receive);
    this.messaging.setBackgroundMessageHandler(() => this.updateLocalNotification());
  }

  async getPushToken(): Promise<string | null> {
    if (this.pushToken) return this.pushToken;
    const attempt = retryGenerator({ maxCount: TOKEN_ATTEMPTS, errorHandler: () => null });
    this.pushToken = await attempt<string | null>(async () => {
      const token = await this.messaging.getToken();
      if (!token) throw new Error('Failed to get FCM push token.');
      return token;
    });
    return this.pushToken;
  }

  /** Registers the device and its topics; call it whenever the wallets have changed. */
  async syncDevice(pushType = 'fcm'): Promise<void> {
    try {
      const pushToken = await this.getPushToken();
      await syncToken({ pushType, pushToken });
      await this.subscribeTopics();
    } catch (error) {
      captureException(error);
    }
  }

  async subscribeTopics(): Promise<void> {
    const current = await getTopicNames(this.pushToken ?? null);
    const wanted = getTopics();
    const changes = diffTopics(current, wanted);
    const isOtherSet = current.length !== wanted.length || changes.some(([name]) => name === undefined);
    if (isOtherSet) {
      this.purgeTopics(current, wanted);
      return;
    }
    for (const [currentName, wantedName] of changes) {
      this.subscribe(wantedName);
      if (currentName) this.unsubscribe(currentName);
    }
  }

  /** Subscribes anew; a name that is in both lists must be subscribed last. */
  async purgeTopics(current: string[], wanted: string[]): Promise<void> {
    await Promise.all(current.map((name) => this.unsubscribe(name)));
    await Promise.all(wanted.map((name) => this.subscribe(name)));
  }

  async updateLocalNotification(): Promise<void> {
    await notificationCenter.updateNotifications().catch(() => {
      // The list is fetched again at the next return to the app.
    });
  }

  handleReceiveNewMessage(message?: PushMessage): void {
    this.updateLocalNotification();
    handleOpenNotification(message);
  }

  /** Tells the native side where the maker's main domain is served now. */
  async useDynamicDomain(): Promise<void> {
    const endpoint = await getEndpoint(DOMAINS.main);
    if (endpoint) nativeModule('GatewayAPI')?.setDynamicDomain({ [DOMAINS.main.ident]: endpoint.host });
  }

  resetBadge(): void {
    // The app shows no badge.
  }

  // The next registration looks at the subscriptions again, so a failed change is made up for there.
  private subscribe = (name: string) => this.messaging.subscribeToTopic(name).catch(() => {});
  private unsubscribe = (name: string) => this.messaging.unsubscribeFromTopic(name).catch(() => {});
}

export const firebaseMessage = new FirebaseMessage();
export default firebaseMessage;
