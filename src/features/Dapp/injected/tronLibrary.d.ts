/** The bundler hands the page's library over as a text. */
declare module 'tronweb/dist/TronWeb.js' {
  const source: string;
  export default source;
}
