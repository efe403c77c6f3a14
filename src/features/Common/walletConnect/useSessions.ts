import { useEffect, useState } from 'react';
import { eventBus } from '@/base/eventBus';
import {
  getSessions,
  SESSION_DELETE_EVENT_NAME,
  SESSION_UPDATE_EVENT_NAME,
  type Session,
} from '@/wallet/walletConnect/signClient';

/** The sessions over version 2, as they come and go. */
export function useSessions(): Session[] {
  const [sessions, setSessions] = useState(getSessions);
  useEffect(() => {
    const read = () => setSessions(getSessions());
    const forget = () => setSessions([]);
    eventBus.on(SESSION_UPDATE_EVENT_NAME, read);
    eventBus.on(SESSION_DELETE_EVENT_NAME, forget);
    read();
    return () => {
      eventBus.off(SESSION_UPDATE_EVENT_NAME, read);
      eventBus.off(SESSION_DELETE_EVENT_NAME, forget);
    };
  }, []);
  return sessions;
}
