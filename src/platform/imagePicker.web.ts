/*
 * Lets the user choose a file through a hidden file input, then reads it as a data URI and
 * measures it. The bytes are cut out of that same URI, so the file is read for them only once.
 */
import { parseDataUri } from './dataUri';
import type { PickedImage, PickOptions } from './imagePickerTypes';

const accepted = { photo: 'image/*', video: 'video/*', mixed: 'image/*,video/*' };

function chooseFile({ fromCamera, media = 'photo' }: PickOptions): Promise<File | undefined> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accepted[media];
    if (fromCamera) input.capture = 'environment';
    input.style.display = 'none';
    // Both events end here, since a cancelled dialog fires no change; without the cancel listener
    // the promise would stay open and the input in the page. After a cancel the list of files is
    // empty, which resolves to undefined.
    const settle = () => {
      input.remove();
      resolve(input.files?.[0]);
    };
    input.addEventListener('change', settle);
    input.addEventListener('cancel', settle);
    document.body.append(input);
    input.click();
  });
}

function readDataUri(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(String(reader.result)));
    reader.addEventListener('error', () => reject(reader.error));
    reader.readAsDataURL(file);
  });
}

/** A film has no size that a browser tells at once. */
const measure = (file: File) =>
  file.type.startsWith('video/') ? { width: 0, height: 0 } : createImageBitmap(file);

/** Lets the user choose a picture; null when they choose none. */
export async function pickImage(options: PickOptions = {}): Promise<PickedImage | null> {
  const file = await chooseFile(options);
  if (!file) return null;
  // Both run side by side, and a failure of either rejects pickImage, for instance a picture that
  // the browser can't decode.
  const [uri, { width, height }] = await Promise.all([readDataUri(file), measure(file)]);
  const base64 = parseDataUri(uri)?.base64 ?? '';
  return { uri, fileName: file.name, mimeType: file.type, base64, width, height };
}
