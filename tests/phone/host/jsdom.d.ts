/** What lies behind the objects that scripts see. */
declare module 'jsdom/lib/generated/idl/utils.js' {
  export function implForWrapper(wrapper: Element): { _dispatch(event: object): void };
  export function implForWrapper(wrapper: object): object;
}
