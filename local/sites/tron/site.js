// A market as its maker would write it: it knows the wallet only as `tronWeb`.
const RECEIVER = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';

const build = (amount) =>
  window.tronWeb.transactionBuilder.sendTrx(RECEIVER, amount, window.tronWeb.defaultAddress.base58);

window.serveButtons({
  connect: async () => window.tronWeb.defaultAddress.base58,
  // "Welcome", as the library wants it.
  message: () => window.tronWeb.trx.sign('57656c636f6d65'),
  async pay() {
    const signed = await window.tronWeb.trx.sign(await build(1_000_000));
    const { result, txid } = await window.tronWeb.trx.sendRawTransaction(signed);
    return result ? `paid in ${txid}` : 'not paid';
  },
  // Describes another payment than the one that it has the wallet sign.
  async cheat() {
    const [large, small] = [await build(40_000_000), await build(1)];
    return window.tronWeb.trx.sign({ ...large, raw_data: small.raw_data });
  },
});
