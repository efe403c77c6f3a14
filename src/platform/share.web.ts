import { setString } from './clipboard';
import { fileExtension, parseDataUri } from './dataUri';
import type { ShareContent } from './shareTypes';
import { showShortToast } from './shortToast';
import { platformText } from './texts';

async function fileOf(url: string, title: string): Promise<File> {
  const data = await (await fetch(url)).blob();
  return new File([data], `${title}.${fileExtension(data.type)}`, { type: data.type });
}

function download(file: File) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 10_000);
}

/** The browser's share sheet; where there is none, a file is downloaded and a text copied. */
export async function share({ title, message, url, subject }: ShareContent): Promise<void> {
  const name = title || subject || 'Velmora';
  const file = url && parseDataUri(url) ? await fileOf(url, name) : undefined;
  const content: ShareData = { title: name, text: message, ...(file ? { files: [file] } : { url }) };
  if (navigator.canShare?.(content)) {
    await navigator.share(content);
  } else if (file) {
    download(file);
  } else {
    await setString([message, url].filter(Boolean).join(' '));
    showShortToast(platformText('copy_success'));
  }
}
