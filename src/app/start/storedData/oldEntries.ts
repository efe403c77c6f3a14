import { captureException } from '@/base/errorReporter';
import { is } from '@/base/is';
import { storage } from '@/base/storage';

export type Fields = Record<string, unknown>;

/** An object table as older versions stored it. */
export interface OldTable {
  items?: string[];
  itemsById?: Record<string, Fields>;
}

export type OldDb = Record<string, OldTable | undefined>;

/** The object itself; an empty one for anything else, lists included. */
export const toObject = (value: unknown): Fields =>
  is.objectLike(value) && !Array.isArray(value) ? (value as Fields) : {};

export const toArray = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** The rows of a table in their order. */
export function getRows<Row = Fields>(table: OldTable | undefined): Row[] {
  const byId = toObject(table?.itemsById);
  return toArray(table?.items).flatMap((id) => (byId[String(id)] ?? []) as Row | []);
}

/** The value of a slice's entry; one that can't be parsed is reported and counts as absent. */
export async function readEntry(slice: string): Promise<unknown> {
  const text = await storage.getItem(`reduxPersist:${slice}`);
  if (text === null) return undefined;
  try {
    return JSON.parse(text);
  } catch (error) {
    captureException(error, { tags: { category: 'migration' }, extras: { slice } });
    return undefined;
  }
}
