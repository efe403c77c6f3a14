import { journey, picture } from './phone';
import { findButton, findText } from './steps';

journey('a second tab takes the app over, and the first one steps back', async ({ phone }) => {
  await findText(phone, 'Create identity').waitFor();
  await picture(phone.page, 'start');

  const second = await phone.context.newPage();
  await second.goto(phone.network.url);
  await findButton({ ...phone, page: second }, 'Use it here').click();
  await second.getByText('Create identity').waitFor();
  await findText(phone, 'Velmora is already open in another tab.').waitFor();
});
