const kindOf = (value: unknown): string => {
  if (Array.isArray(value)) return 'list';
  return value === null ? 'nothing' : typeof value;
};

const isGap = (value: unknown) => value === null || value === undefined;

const isNumber = (text: unknown) =>
  typeof text === 'string' && text.trim() !== '' && Number.isFinite(Number(text));

/** Servers write some numbers as texts. */
const isOfKind = (stored: unknown, fallback: unknown) =>
  kindOf(stored) === kindOf(fallback) || (typeof fallback === 'number' && isNumber(stored));

/** What is stored, as long as it is of the default's kind, without the empty entries of a list. */
export function mendValue<Value>(stored: unknown, fallback: Value): Value {
  if (isGap(fallback)) return stored as Value;
  if (!isOfKind(stored, fallback)) return fallback;
  if (!Array.isArray(stored) || !stored.some(isGap)) return stored as Value;
  return stored.filter((entry) => !isGap(entry)) as Value;
}

/** The same for the members of a record, and for theirs: a damaged one costs itself alone. */
export function mendRecord<Value extends object>(stored: object, fallback: Value): object {
  const members = Object.entries(fallback).flatMap(([name, member]) => {
    if (!Object.hasOwn(stored, name)) return [];
    const value = mendValue(stored[name as never], member);
    const hasMembers = kindOf(value) === 'object' && kindOf(member) === 'object';
    return [[name, hasMembers ? mendRecord(value, member) : value]];
  });
  return { ...stored, ...Object.fromEntries(members) };
}
