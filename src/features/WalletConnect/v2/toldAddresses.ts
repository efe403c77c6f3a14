import type { Session } from '@/wallet/walletConnect/signClient';
import { clientStorage } from '@/wallet/walletConnect/storage';

/** The addresses that DApps have been told, in small letters, by the topic of the session. */
type Told = Record<string, string[]>;

const KEY = 'toldAddresses';

const readTold = async (): Promise<Told> => (await clientStorage.getItem<Told>(KEY)) ?? {};

let lastWrite: Promise<unknown> = Promise.resolve();

/** Notes what a session is told, and forgets the sessions that have ended. */
export function noteAddress(topic: string, address: string, openTopics: string[]): Promise<unknown> {
  const write = async () => {
    const told = Object.entries(await readTold()).filter(([known]) => openTopics.includes(known));
    const addresses = new Set([...(Object.fromEntries(told)[topic] ?? []), address.toLowerCase()]);
    await clientStorage.setItem(KEY, { ...Object.fromEntries(told), [topic]: [...addresses] });
  };
  lastWrite = lastWrite.then(write, write);
  return lastWrite;
}

/** Whether the DApp knows the address from the user. A session without accounts was told none. */
export async function isToldAddress({ topic, namespaces }: Session, address: string): Promise<boolean> {
  const listed = Object.values(namespaces).flatMap(({ accounts }) => accounts);
  if (listed.length === 0) return true;
  const current = listed.map((account) => account.split(':')[2]?.toLowerCase());
  const told = (await readTold())[topic] ?? [];
  return [...current, ...told].includes(address.toLowerCase());
}
