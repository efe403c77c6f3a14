let findText = (key: string): string => key;

/** The few texts that the platform itself shows; the translations say how they are found. */
export function setTextSource(find: (key: string) => string): void {
  findText = find;
}

export const platformText = (key: string): string => findText(key);
