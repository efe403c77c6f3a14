/** Has each button of the page do what it is named for, and shows what comes of it. */
window.serveButtons = (actions) => {
  const show = (value) => {
    document.getElementById('answer').textContent = typeof value === 'string' ? value : JSON.stringify(value);
  };
  for (const button of document.querySelectorAll('button')) {
    button.addEventListener('click', async () => {
      show('waiting');
      try {
        show(await actions[button.dataset.do]());
      } catch (error) {
        show(`failed: ${error.code} ${error.message ?? error}`);
      }
    });
  }
};
