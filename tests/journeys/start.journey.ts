/*
 * Covers two awkward starts in a browser: a second tab that claims the app, and a choice made
 * before the app's script has arrived.
 */
import { browserJourney, picture } from './phone';
import { find, findButton, findText } from './steps';

browserJourney('a second tab takes the app over, and the first one steps back', async ({ phone }) => {
  await findText(phone, 'Create identity').waitFor();
  await picture(phone.page, 'start');

  const second = await phone.context.newPage();
  await second.goto(phone.network.url);
  // The helpers read only the page of a phone, so a copy with another page points them at the
  // second tab.
  await findButton({ ...phone, page: second }, 'Use it here').click();
  await second.getByText('Create identity').waitFor();
  await findText(phone, 'Velmora is already open in another tab.').waitFor();
});

browserJourney(
  'what a newcomer chooses while the app is still loading opens when it is there',
  async ({ phone }) => {
    let letLoad = () => {};
    const isWanted = new Promise<void>((resolve) => {
      // A promise runs this function at once, so letLoad is set before any request can wait.
      letLoad = resolve;
    });
    let requests = 0;
    await phone.context.route('**/app-*.js', async (route) => {
      await isWanted;
      requests += 1;
      // The line breaks at first.
      if (requests <= 2) await route.abort();
      else await route.continue();
    });

    // Waiting for more than the commit could hang on the script that is held back.
    await phone.page.reload({ waitUntil: 'commit' });
    await findText(phone, 'Recover identity').click();
    await phone.page.getByRole('progressbar').waitFor();
    await picture(phone.page, 'start-early');
    letLoad();
    await find(phone, 'mnemonic').waitFor();
    const others = phone.errors.filter((error) => !error.includes('ERR_FAILED'));
    // The aborted requests leave errors that are expected here. The array is changed in place, so
    // whoever else holds it sees the shorter list.
    phone.errors.splice(0, phone.errors.length, ...others);
  },
);
