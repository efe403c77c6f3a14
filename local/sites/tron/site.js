// A market as its maker would write it: it knows the wallet only as `tronWeb`.
const RECEIVER = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';

/** The contract of the test token. */
const DOLLAR = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const address = { name: 'account', type: 'address' };
const uint256 = { name: 'value', type: 'uint256' };
const DOLLAR_ABI = [
  { name: 'balanceOf', type: 'function', stateMutability: 'view', inputs: [address], outputs: [uint256] },
  {
    ...{ name: 'transfer', type: 'function', stateMutability: 'nonpayable' },
    ...{ inputs: [address, uint256], outputs: [{ type: 'bool' }] },
  },
];

const build = (amount) =>
  window.tronWeb.transactionBuilder.sendTrx(RECEIVER, amount, window.tronWeb.defaultAddress.base58);

async function pay(payment) {
  const signed = await window.tronWeb.trx.sign(payment);
  const { result, txid } = await window.tronWeb.trx.sendRawTransaction(signed);
  return result ? `paid in ${txid}` : 'not paid';
}

window.serveButtons({
  connect: async () => window.tronWeb.defaultAddress.base58,
  message: () => window.tronWeb.trx.sign(window.tronWeb.toHex('Welcome').slice(2)),
  pay: async () => pay(await build(1_000_000)),
  async payDollars() {
    const dollar = window.tronWeb.contract(DOLLAR_ABI, DOLLAR);
    const hash = await dollar.transfer(RECEIVER, 2_000_000).send();
    return `${await dollar.balanceOf(RECEIVER).call()} after ${hash}`;
  },
  async payWithMemo() {
    const payment = await build(1_000_000);
    const options = { txLocal: true };
    return pay(await window.tronWeb.transactionBuilder.addUpdateData(payment, 'Order 7', 'utf8', options));
  },
  // Describes another payment than the one that it has the wallet sign.
  async cheat() {
    const [large, small] = [await build(40_000_000), await build(1)];
    return window.tronWeb.trx.sign({ ...large, raw_data: small.raw_data });
  },
});
