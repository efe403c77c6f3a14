import type { HttpAnswer } from '../../protocol';
import { fromBase64, toBase64 } from '../bytes';
import { ask, call } from '../host';
import { SharedObject } from './objects';

class NativeResponse extends SharedObject {
  answer: HttpAnswer = { status: 0, url: '', headers: [], body: '' };
  readonly bodyUsed = false;
  readonly redirected = false;
  readonly statusText = '';
  get _rawHeaders() {
    return this.answer.headers;
  }
  get status() {
    return this.answer.status;
  }
  get url() {
    return this.answer.url;
  }
  cancelStreaming() {}
  async startStreaming() {
    return fromBase64(this.answer.body);
  }
  async arrayBuffer() {
    return fromBase64(this.answer.body).buffer;
  }
  async text() {
    return call('utf8', this.answer.body);
  }
}

class NativeRequest extends SharedObject {
  constructor(readonly response: NativeResponse) {
    super();
  }
  async start(
    url: string,
    { method, headers }: { method: string; headers: [string, string][] },
    body?: Uint8Array<ArrayBuffer>,
  ) {
    this.response.answer = await ask('fetch', url, method, headers, body ? toBase64(body) : null);
  }
  cancel() {}
}

export const nativeFetch = { NativeRequest, NativeResponse };
