// A shop as its maker would write it: it knows the wallet only as a browser's Ethereum provider.
const provider = new ethers.BrowserProvider(window.ethereum, 'any');
const RECEIVER = '0x90F79bf6EB2c4f870365E785982E1f101E93b906';

const show = (id, value) => {
  document.getElementById(id).textContent = typeof value === 'string' ? value : JSON.stringify(value);
};

window.ethereum.on('chainChanged', (chainId) => show('events', `chainChanged ${chainId}`));

const order = {
  domain: { name: 'Shop', version: '1', chainId: 1, verifyingContract: RECEIVER },
  types: {
    Order: [
      { name: 'item', type: 'string' },
      { name: 'price', type: 'uint256' },
    ],
  },
  value: { item: 'Cup', price: 12 },
};

const actions = {
  // Public libraries do so on their own.
  look: () => provider.listAccounts(),
  async connect() {
    const [account] = await provider.send('eth_requestAccounts', []);
    const { chainId } = await provider.getNetwork();
    return `${account} on ${chainId}`;
  },
  async message() {
    const signer = await provider.getSigner();
    const signature = await signer.signMessage('Welcome to the shop');
    return `signed by ${ethers.verifyMessage('Welcome to the shop', signature)}`;
  },
  async typedData() {
    const signer = await provider.getSigner();
    const { chainId } = await provider.getNetwork();
    const domain = { ...order.domain, chainId };
    const signature = await signer.signTypedData(domain, order.types, order.value);
    return `ordered by ${ethers.verifyTypedData(domain, order.types, order.value, signature)}`;
  },
  async pay() {
    const signer = await provider.getSigner();
    const payment = await signer.sendTransaction({ to: RECEIVER, value: ethers.parseEther('0.01') });
    const receipt = await payment.wait();
    return `paid in ${receipt.hash}`;
  },
  addNetwork: () =>
    window.ethereum.request({
      method: 'wallet_addEthereumChain',
      params: [
        {
          chainId: '0x2a',
          chainName: 'Shop network',
          rpcUrls: [`http://127.0.0.1:${location.port}/nodes/eip155-42`],
          nativeCurrency: { name: 'Shop', symbol: 'SHOP', decimals: 18 },
        },
      ],
    }),
  switchNetwork: () =>
    window.ethereum.request({ method: 'wallet_switchEthereumChain', params: [{ chainId: '0x38' }] }),
  unknownNetwork: () =>
    window.ethereum.request({ method: 'wallet_switchEthereumChain', params: [{ chainId: '0x3039' }] }),
};

for (const button of document.querySelectorAll('button')) {
  button.addEventListener('click', async () => {
    show('answer', 'waiting');
    try {
      show('answer', await actions[button.dataset.do]());
    } catch (error) {
      const { code, message } = error.info?.error ?? error.error ?? error;
      show('answer', `failed: ${code} ${message}`);
    }
  });
}
