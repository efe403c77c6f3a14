/** The app's script with other settings than it was built with. */
export const withSettings = (script: string, settings: Record<string, string>): string =>
  Object.entries(settings).reduce(
    (text, [name, value]) =>
      text.replace(new RegExp(`\\b${name}:(void 0|"[^"]*")`), () => `${name}:${JSON.stringify(value)}`),
    script,
  );
