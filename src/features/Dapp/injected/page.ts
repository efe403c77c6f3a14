import { toScriptSource } from '@/base/scriptSource';
import { makeHostTest, PAGE_WINDOW } from '@/platform/pageFrame';

// What the modules of this folder write runs in pages, before the pages' own scripts; on Android it may come after some
// of them, even once the page has loaded. The texts are joined without separators, so each begins with ";" and is complete.

/**
 * Runs the statements with the page's link to the app as `sdk`. The frame of another site, which may not see it, gets
 * nothing of them.
 */
export const makePiece = (statements: string): string =>
  `;(function(){var sdk;try{sdk=${PAGE_WINDOW}.Velmora;}catch(error){}if(!sdk)return;${statements}\n})();`;

/** Calls the function once the document is read, at once where it is. */
export const onceRead = (callback: string): string =>
  `;if(document.readyState==='loading')document.addEventListener('DOMContentLoaded',${callback});else(${callback})();`;

/** Calls the function once the page has loaded, at once where it has. */
export const onceLoaded = (callback: string): string =>
  `;if(document.readyState==='complete')(${callback})();else window.addEventListener('load',${callback});`;

/** Runs a published library. What it throws keeps no later piece from running. */
export const guardLibrary = (library: string): string =>
  `;try{${library}\n}catch(error){window.alert(error);}`;

/** The value in pages of the host, and nothing (or the other value) in those that came to stand in their place. */
export const onlyAt = (host: string, value: unknown, otherwise: unknown = null): string =>
  `(${makeHostTest(toScriptSource(host.toLowerCase()))}?${toScriptSource(value)}:${toScriptSource(otherwise)})`;
