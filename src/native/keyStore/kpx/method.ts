import { decodeMessage, encodeMessage, type Message, type MessageInput, type MessageName } from './messages';

export const UNSUPPORTED = 'velmora_does_not_support_this_method';

export type Method = (param: Message<'google.protobuf.Any'>) => Promise<Uint8Array>;

/** A method over its messages. */
export function method<Param extends MessageName, Result extends MessageName>(
  paramName: Param,
  resultName: Result,
  run: (param: Message<Param>) => MessageInput<Result> | Promise<MessageInput<Result>>,
): Method {
  return async ({ type_url, value }) => {
    if (type_url !== paramName) throw new Error(UNSUPPORTED);
    return encodeMessage(resultName, await run(decodeMessage(paramName, value)));
  };
}

export function decodeInput<Name extends MessageName>(
  name: Name,
  input: Message<'google.protobuf.Any'> | null,
): Message<Name> {
  if (input?.type_url !== name) throw new Error(UNSUPPORTED);
  return decodeMessage(name, input.value);
}
