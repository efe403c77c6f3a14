// A page made for this wallet alone, which reaches chains through `Velmora`.
const ask = (name, payload) => window.Velmora.callPromisifyAPI(name, payload);

const payBitcoin = async (change) => {
  const [from] = await ask('bitcoin.getAccounts');
  const payment = { amount: '5000000', feePrice: '10' };
  const { unspents, feeSize, internalUsed } = await ask('bitcoin.getUnspent', { address: from, ...payment });
  const to = '2N3oefVeg6stiTb5Kh3ozCSkaqmx91FDbsm';
  return ask('bitcoin.sendTransaction', {
    ...{ from, to, ...payment, feeSize, internalUsed },
    outputs: unspents.map(change),
  });
};

window.serveButtons({
  bitcoin: () => payBitcoin((coin) => coin),
  // What the coins hold beyond this would go to the miners.
  burn: () => payBitcoin((coin) => ({ ...coin, amount: 5_010_000 })),
});
