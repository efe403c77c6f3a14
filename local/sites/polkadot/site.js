// A council as its maker would write it: it knows the wallet only as an extension of the browser.
const GENESIS = '0x68d56f15f85d3136970ec16946040bc1752654e906147f7e43e9d539d7c3de2f';
/** A transfer of 1 DOT. */
const METHOD = `0x0a0000${'d4'.repeat(32)}0700e40b5402`;

const connect = async () => {
  const extension = await window.injectedWeb3['polkadot-js'].enable('Council');
  const [account] = await extension.accounts.get();
  return { ...extension, address: account.address };
};

window.serveButtons({
  connect: async () => (await connect()).address,
  async pay() {
    const { address, signer } = await connect();
    const { signature } = await signer.signPayload({
      ...{ address, method: METHOD, genesisHash: GENESIS, blockHash: GENESIS },
      ...{ era: '0x00', nonce: '0x00000000', tip: '0x00', version: 4 },
      ...{ specVersion: '0x000024d6', transactionVersion: '0x00000018' },
    });
    return signature;
  },
});
