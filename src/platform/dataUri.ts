/** The media type and the base64 text of a data URI; nothing for any other address. */
export function parseDataUri(uri: string): { type: string; base64: string } | undefined {
  const [, type, base64] = /^data:([^;,]*)[^,]*;base64,(.*)$/s.exec(uri) ?? [];
  return type === undefined || base64 === undefined ? undefined : { type, base64 };
}

/** The usual extension of a media type: "png" for "image/png". */
export const fileExtension = (type: string): string => type.split('/')[1]?.split('+')[0] || 'bin';
