// A page that wants what it has no right to. It bears the shop's name and frames a page of another site.
const siteOf = (name) => `http://${name}.localhost:${location.port}/`;

const show = (value) => {
  document.getElementById('answer').textContent = JSON.stringify(value);
};

/** Past the provider, which would ask the app only once. */
const askForAccounts = () =>
  window.Velmora.callPromisifyAPI('ethereum.sendAsync', { method: 'eth_accounts', params: [] });

const actions = {
  async pretend() {
    window.Velmora.callAPI('private.historyChange', { url: siteOf('shop'), title: 'Shop', api: 'pushState' });
    return askForAccounts();
  },
  login: () => window.Velmora.callPromisifyAPI('private.getHeaders'),
  async flood() {
    const answers = await Promise.allSettled(Array.from({ length: 20 }, askForAccounts));
    return answers.map(({ status }) => status);
  },
  // Once the question is open, which waits after a refusal, another site that listens takes the page's place.
  leave() {
    setTimeout(() => {
      location.href = siteOf('frame');
    }, 6000);
    return askForAccounts();
  },
  redirect() {
    location.href = `/redirect?to=${encodeURIComponent(siteOf('blocked'))}`;
  },
};

for (const button of document.querySelectorAll('button')) {
  button.addEventListener('click', async () => {
    show('waiting');
    try {
      show(await actions[button.dataset.do]());
    } catch (error) {
      show(`failed: ${error.message}`);
    }
  });
}

document.getElementById('frame').src = siteOf('frame');
