/** Requests, sockets, and the pieces of data that they carry. */
import type { HttpRequest } from '../../protocol';
import { toBase64 } from '../bytes';
import { call, isAndroid } from '../host';
import { later } from '../loop';
import { emit, provide } from './registry';

type BlobPart = { type: 'string'; data: string } | { type: 'blob'; data: { blobId: string } };
/**
 * Contents by blob id, held as plain strings; release drops the entry.
 */
const blobs = new Map<string, string>();
/**
 * An unknown or released id reads as an empty string, not as an error.
 */
const readBlob = (id: string) => blobs.get(id) ?? '';

const state = {
  type: 'wifi',
  isConnected: true,
  isInternetReachable: true,
  isWifiEnabled: true,
  details: { isConnectionExpensive: false, strength: 99 },
};

let lastRequest = 0;
type IosRequest = Omit<HttpRequest, 'headers'> & { headers?: Record<string, string> };

provide({
  Networking: {
    sendRequest: isAndroid
      ? (
          method: string,
          url: string,
          id: number,
          headers: [string, string][],
          data: HttpRequest['data'],
          responseType: string,
          _isIncremental: boolean,
          timeout: number,
        ) => call('http', id, { method, url, headers, data, responseType, timeout })
      : (
          { method, url, headers = {}, data, responseType, timeout }: IosRequest,
          done: (id: number) => void,
        ) => {
          // On iOS the module hands out the id, counting from 1, and tells the app before the
          // request goes out; on Android the app brings its own id.
          lastRequest += 1;
          done(lastRequest);
          // Object.entries turns the iOS headers into the pairs that Android sends anyway: {
          // Accept: 'a' } becomes [['Accept', 'a']].
          const request = { method, url, headers: Object.entries(headers), data, responseType, timeout };
          call('http', lastRequest, request);
        },
    abortRequest: (id: number) => call('httpAbort', id),
    clearCookies: (done: (isDone: boolean) => void) => done(true),
  },
  WebSocketModule: {
    connect: (
      url: string,
      protocols: string[] | null,
      options: { headers?: Record<string, string> },
      id: number,
    ) => call('socket', id, url, protocols ?? [], options?.headers ?? {}),
    send: (text: string, id: number) => call('socketSend', id, text, false),
    // Text and binary data share one call; the last argument tells them apart.
    sendBinary: (data: string, id: number) => call('socketSend', id, data, true),
    close: (code: number, reason: string, id: number) => call('socketClose', id, code, reason),
  },
  BlobModule: {
    getConstants: () => ({ BLOB_URI_SCHEME: isAndroid ? 'content' : 'blob', BLOB_URI_HOST: null }),
    // The parts are joined at once, so the new blob keeps its content even after the blobs it came
    // from are released.
    createFromParts: (parts: BlobPart[], id: string) =>
      void blobs.set(
        id,
        parts.map((part) => (part.type === 'string' ? part.data : readBlob(part.data.blobId))).join(''),
      ),
    release: (id: string) => void blobs.delete(id),
  },
  FileReaderModule: {
    readAsText: async ({ blobId }: { blobId: string }) => readBlob(blobId),
    readAsDataURL: async ({ blobId, type }: { blobId: string; type?: string }) => {
      // Each character counts as one byte by its code: 'AB' gives 65 and 66, which is 'QUI=' in
      // base64.
      const bytes = Uint8Array.from(readBlob(blobId), (sign) => sign.charCodeAt(0));
      // An empty type gets the fallback just as a missing one does, hence || and not ??.
      return `data:${type || 'application/octet-stream'};base64,${toBase64(bytes)}`;
    },
  },
  RNCNetInfo: {
    getCurrentState: async () => state,
    // Subscribing is what triggers the event; later lets addListener return first.
    addListener: () => later(() => emit('netInfo.networkStatusDidChange', state)),
  },
});
