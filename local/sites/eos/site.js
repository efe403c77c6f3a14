// A game as its maker would write it: it knows the wallet only as `scatter`.
const chainId = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
const network = {
  blockchain: 'eos',
  chainId,
  httpEndpoint: `http://127.0.0.1:${location.port}/nodes/eosio-${chainId.slice(0, 32)}`,
};
const RECEIVER = 'bob123451234';

const getAccount = async () => {
  const { accounts } = await window.scatter.getIdentity({ accounts: [network] });
  return accounts[0];
};
const pay = async (makeEos) => {
  const { name, authority } = await getAccount();
  const authorization = [`${name}@${authority}`];
  const payment = await makeEos().transfer(name, RECEIVER, '1.0000 EOS', 'a sword', { authorization });
  return `paid in ${payment.transaction_id}`;
};

window.serveButtons({
  connect: async () => (await getAccount()).name,
  async message() {
    const { publicKey } = await getAccount();
    return window.scatter.getArbitrarySignature(publicKey, 'Welcome to the game', 'login', false);
  },
  pay: () => pay(() => window.scatter.eos(network, window.Eos, {})),
  // Tells the wallet of another payment than the one that it has it sign.
  cheat: () =>
    pay(() => {
      const signProvider = ({ buf, transaction }) => {
        const told = JSON.parse(JSON.stringify(transaction));
        told.actions[0].data = { from: 'x', to: RECEIVER, quantity: '0.0001 EOS', memo: '' };
        const request = { signargs: { buf, transaction: told }, txObject: told, chainId };
        return window.Velmora.callPromisifyAPI('eos.signTransaction', request);
      };
      return window.Eos({ httpEndpoint: network.httpEndpoint, chainId, signProvider });
    }),
  // Asks and is gone before the answer.
  leave() {
    setTimeout(() => {
      location.href = `http://shop.localhost:${location.port}/`;
    }, 3000);
    return pay(() => window.scatter.eos(network, window.Eos, {}));
  },
});
