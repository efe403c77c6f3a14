/** The value as the source of a script, wherever that script ends up; nothing gives the text "undefined". */
export const toScriptSource = (value: unknown): string =>
  String(JSON.stringify(value)).replace(
    /[<\u2028\u2029]/g,
    (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
