// Node has a module of the same name: the library itself is found by its file.
declare module 'punycode/punycode.js' {
  const punycode: { toASCII(host: string): string };
  export default punycode;
}
