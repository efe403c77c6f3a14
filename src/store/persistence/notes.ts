import { captureException } from '@/base/errorReporter';
import { keyValueStorage } from '@/platform/keyValueStorage';

/**
 * A short list that the device remembers at once, where the store writes some time later. It lies within the store's
 * own prefix: whatever empties the store removes the notes as well.
 */
export function makeNotes<Note>(name: string, most: number) {
  const key = `reduxPersist:${name}`;
  let lastChange = Promise.resolve();

  const load = async (): Promise<Note[]> => {
    try {
      return JSON.parse((await keyValueStorage.getItem(key)) ?? '[]');
    } catch (error) {
      captureException(error);
      return [];
    }
  };

  return {
    read: () => lastChange.then(load),
    /** One after the other: a change that reads too early would undo the one before it. */
    change(edit: (notes: Note[]) => Note[]): Promise<void> {
      lastChange = lastChange.then(async () => {
        const notes = await load();
        const edited = edit(notes).slice(-most);
        if (edited.length === 0 && notes.length === 0) return;
        await keyValueStorage.setItem(key, JSON.stringify(edited)).catch(captureException);
      });
      return lastChange;
    },
  };
}
