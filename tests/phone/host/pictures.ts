import type { DOMWindow } from 'jsdom';

/** Loads the pictures that a page's script asks for; jsdom doesn't. Their sizes stay unknown. */
export function loadPictures({ HTMLImageElement, Event }: DOMWindow, load: typeof fetch): void {
  const address = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src');
  const isPicture = async (url: string) => {
    const response = await load(url);
    return response.ok && /^image\//.test(response.headers.get('Content-Type') ?? '');
  };
  Object.defineProperty(HTMLImageElement.prototype, 'src', {
    ...address,
    set(this: HTMLImageElement, url: string) {
      address?.set?.call(this, url);
      const tell = (type: string) => this.dispatchEvent(new Event(type));
      isPicture(this.src).then(
        (isLoaded) => tell(isLoaded ? 'load' : 'error'),
        () => tell('error'),
      );
    },
  });
}
