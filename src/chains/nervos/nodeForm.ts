/** Nodes name their fields in snake case, and so the one value that consists of two words. */
const renameFields = (value: unknown, rename: (name: string) => string): unknown => {
  if (Array.isArray(value)) return value.map((item) => renameFields(item, rename));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [
      rename(name),
      /^dep_?type$/i.test(name) ? rename(String(field)) : renameFields(field, rename),
    ]),
  );
};

export const toNodeForm = (value: unknown): unknown =>
  renameFields(value, (name) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`));

export const fromNodeForm = <Value>(value: unknown): Value =>
  renameFields(value, (name) =>
    name.replace(/_([a-z])/g, (_match, letter: string) => letter.toUpperCase()),
  ) as Value;
