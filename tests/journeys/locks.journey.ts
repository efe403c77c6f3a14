/*
 * Locks the app behind a drawn pattern and tries the ways past it. Both journeys recover wallets
 * first and then store PATTERN through setGesture, which ends on the settings screen. One counts
 * wrong patterns across a restart, the other leaves the app for a while and comes back. Input
 * follows a wait for the text or element that invites it, so a drawing meets the prompt it is
 * meant for.
 */
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { find, findText, PASSWORD, recoverWallets } from './steps';

/**
 * Points are numbered row by row from 0 at the top left: along the top, then down the right side.
 */
const PATTERN = [0, 1, 2, 5, 8];
/**
 * Four points, just enough to be judged as a wrong pattern instead of being turned away as too
 * short.
 */
const WRONG = [0, 3, 6, 7];

/** Draws on the pad of three by three points. */
async function draw(phone: Phone, pattern: number[]): Promise<void> {
  const { mouse } = phone.page;
  const pad = find(phone, 'gesturePad');
  // Waits until the screen has slid in.
  await pad.hover({ trial: true });
  const box = await pad.boundingBox();
  if (!box) throw new Error('There is no pad.');
  // Each number becomes the centre of its cell. In a box 300 wide and high, point 5 has column 2
  // and row 1, so it lies 250 right and 150 down from the corner.
  const points = pattern.map(
    (point) =>
      [
        box.x + ((point % 3) + 0.5) * (box.width / 3),
        box.y + (Math.floor(point / 3) + 0.5) * (box.height / 3),
      ] as const,
  );
  await mouse.move(...(points[0] as readonly [number, number]));
  await mouse.down();
  // Four steps for each stretch make the pad see a movement, not a jump from point to point.
  for (const point of points) await mouse.move(...point, { steps: 4 });
  await mouse.up();
}

async function openSettings(phone: Phone): Promise<void> {
  await find(phone, 'TabProfile').click();
  await picture(phone.page, 'profile');
  await find(phone, 'settings').click();
}

async function setGesture(phone: Phone): Promise<void> {
  await openSettings(phone);
  await find(phone, 'gestureSwitch').click();
  await findText(phone, 'Draw your pattern').waitFor();
  await draw(phone, PATTERN);
  await findText(phone, 'Draw the pattern again to confirm').waitFor();
  await picture(phone.page, 'set gesture');
  // The same pattern has to come twice; the wait above keeps this drawing from running into the
  // first prompt.
  await draw(phone, PATTERN);
  await findText(phone, 'Saved').waitFor();
  await picture(phone.page, 'settings');
}

async function unlockByPassword(phone: Phone, password = PASSWORD): Promise<void> {
  await find(phone, 'unlockByPassword').click();
  await find(phone, 'unlockPassword').fill(password);
  await picture(phone.page, 'unlock by password');
  await find(phone, 'unlock').click();
}

journey('five wrong patterns end the pattern, whatever comes between', async ({ phone }) => {
  await recoverWallets(phone);
  await setGesture(phone);

  await phone.reopen();
  await draw(phone, PATTERN);
  await find(phone, 'copyAddress').waitFor();

  await phone.reopen();
  for (const _ of [1, 2, 3]) {
    await draw(phone, WRONG);
    await findText(phone, 'Wrong pattern. Please try again.').waitFor();
  }
  await phone.reopen();
  // Three points get a message of their own. The three wrong patterns before the restart and the
  // two after it make five.
  await draw(phone, [0, 1, 2]);
  await findText(phone, 'Connect at least 4 points.').waitFor();
  for (const _ of [4, 5]) {
    await draw(phone, WRONG);
    await findText(phone, 'Wrong pattern. Please try again.').waitFor();
  }
  const refusal = 'The pattern can no longer be used. Please unlock with a wallet password.';
  // Even the right pattern is refused now.
  await draw(phone, PATTERN);
  await findText(phone, refusal).waitFor();
  await picture(phone.page, 'expired gesture');

  await unlockByPassword(phone);
  await find(phone, 'copyAddress').waitFor();
  // A password opens the app but does not bring the pattern back, so the refusal must outlast
  // another restart.
  await phone.reopen();
  await draw(phone, PATTERN);
  await findText(phone, refusal).waitFor();
});

journey('the app locks itself while it is away and shows nothing of what lies below', async ({ phone }) => {
  await recoverWallets(phone);
  await setGesture(phone);
  const below = () => phone.page.getByText('Preferences').filter({ visible: true }).count();

  await phone.leaveFor(30);
  expect(await below()).toBeGreaterThan(0);
  // 61 seconds lock the app where 30 did not, and so does a time that runs backwards by an hour.
  for (const seconds of [61, -3600]) {
    await phone.leaveFor(seconds);
    await find(phone, 'gesturePad').waitFor();
    expect(await below()).toBe(0);
    await phone.page.keyboard.press('Escape');
    await phone.openLink('velmorav2://navigate/About');
    await find(phone, 'gesturePad').waitFor();
    expect(await phone.page.getByText('About us').filter({ visible: true }).count()).toBe(0);

    // The password form stays open after the alert, so the second try fills the field directly.
    await unlockByPassword(phone, 'not-the-password');
    await phone.page.getByRole('alertdialog').getByRole('button').click();
    await find(phone, 'unlockPassword').fill(PASSWORD);
    await find(phone, 'unlock').click();
    // The link has waited for the owner.
    await find(phone, 'aboutHeader').waitFor();
    // Back to the settings, so that the next round has the same screen below the lock.
    await find(phone, 'navBack').click();
    await find(phone, 'gestureSwitch').waitFor();
  }
});
