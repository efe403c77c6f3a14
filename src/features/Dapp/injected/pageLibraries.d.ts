// The bundler hands the libraries of pages over as texts.

declare module 'tronweb/dist/TronWeb.js' {
  const source: string;
  export default source;
}

declare module 'eruda/eruda.js' {
  const source: string;
  export default source;
}
