export interface PushMessage {
  /** Set when the user opened the notification. */
  notificationEventType?: 'notificationOpened';
  /** What the sender put into the message, as an object or as its JSON text. */
  extras?: Record<string, unknown> | string;
}

type Listen<Value> = (listener: (value: Value) => void) => () => void;

/** Without a push service the permission is denied, the token empty and nothing else happens. */
export interface PushMessaging {
  requestPermission(): Promise<'granted' | 'provisional' | 'denied'>;
  getToken(): Promise<string>;
  onTokenRefresh: Listen<string>;
  /** Messages that arrive while the app is in the foreground. */
  onMessage: Listen<PushMessage>;
  /** Also called for the notification that started the app. */
  onNotificationOpened: Listen<PushMessage>;
  setBackgroundMessageHandler(handler: (message: PushMessage) => Promise<void>): void;
  subscribeToTopic(topic: string): Promise<void>;
  unsubscribeFromTopic(topic: string): Promise<void>;
}
