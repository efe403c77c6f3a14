import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';

/** The messages that a method takes and answers; the third is the one inside `input`. */
export type Codec<Name extends string> = readonly [param: Name | null, result: Name, input?: Name];

/** A native module that takes and answers protobuf messages as hex text. */
export interface NativeApi<Name extends string> {
  /** The message that carries a call, and the one whose hex text is a failure's message. */
  actionName: Name;
  failureName: Name;
  encodeMessage(name: Name, record: object): Uint8Array;
  decodeMessage(name: Name, bytes: Uint8Array): object;
  call(message: string): Promise<string>;
}

/** Method and chain names also come from outside: only those of the table itself count. */
export function findIn<Entry>(table: Readonly<Record<string, Entry>>, name: string, refusal: string): Entry {
  const entry = Object.hasOwn(table, name) ? table[name] : undefined;
  if (!entry) throw new Error(refusal);
  return entry;
}

/** A failure that isn't a message of the module may repeat what was sent, so its text is dropped. */
function toError<Name extends string>(api: NativeApi<Name>, failure: unknown): Error {
  try {
    const record = api.decodeMessage(api.failureName, hexToBytes((failure as Error).message));
    const { error } = record as { error: string };
    if (error) return new Error(error);
  } catch {
    // Told below.
  }
  return new Error('unexpected_error_occurred');
}

export function sendAction<Name extends string>(api: NativeApi<Name>, action: object): Promise<string> {
  const message = bytesToHex(api.encodeMessage(api.actionName, action));
  return api.call(message).catch((failure) => Promise.reject(toError(api, failure)));
}

/** Runs a method of the module; its failures are errors whose message is the module's text. */
export async function callMethod<Name extends string>(
  api: NativeApi<Name>,
  [paramName, resultName, inputName]: Codec<Name>,
  method: string,
  params: object,
): Promise<object> {
  const { input } = params as { input?: object };
  const pack = (name: Name, record: object) => ({ type_url: name, value: api.encodeMessage(name, record) });
  const fields = inputName ? { ...params, input: pack(inputName, input ?? {}) } : params;
  const answer = await sendAction(api, { method, ...(paramName && { param: pack(paramName, fields) }) });
  return api.decodeMessage(resultName, hexToBytes(answer));
}
