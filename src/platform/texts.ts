/** The few texts that the platform itself shows; the translations say how they are found. */
type PlatformTextKey = 'copy_success' | 'network_error' | 'no_qrcode_in_picture' | 'select_picture';

let findText = (key: PlatformTextKey): string => key;

export function setTextSource(find: typeof findText): void {
  findText = find;
}

export const platformText: typeof findText = (key) => findText(key);
