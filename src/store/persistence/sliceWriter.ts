import { eventBus } from '@/base/eventBus';
import { reportEntry, type SliceName, type SliceTexts, writeTexts } from './storedSlices';

declare module '@/base/eventBus' {
  interface AppEvents {
    'Store/Refused': [];
  }
}

/** Emitted when the device begins to refuse writes. */
export const STORAGE_REFUSED_EVENT = 'Store/Refused';

/** The writes that are under way, and whether the device takes them. */
export function makeSliceWriter(onRefusal: (names: SliceName[]) => void) {
  const writes = new Set<Promise<void>>();
  /** From a write that the device has refused to one that stores everything. */
  let isRefusing = false;

  const follow = (write: Promise<void>) => {
    writes.add(write);
    void write.finally(() => writes.delete(write));
  };

  const refuse = (names: SliceName[], error: unknown) => {
    if (!isRefusing) eventBus.emit(STORAGE_REFUSED_EVENT);
    isRefusing = true;
    reportEntry(error, names.join());
    onRefusal(names);
  };

  return {
    isRefusing: () => isRefusing,
    follow,
    write(texts: SliceTexts): void {
      if (texts.size === 0) return;
      const isRetry = isRefusing;
      follow(
        writeTexts(texts).then(
          () => {
            // One that began before the refusal says nothing about what was refused.
            if (isRetry) isRefusing = false;
          },
          (error) => refuse([...texts.keys()], error),
        ),
      );
    },
    whenDone: async (): Promise<void> => void (await Promise.all(writes)),
  };
}
