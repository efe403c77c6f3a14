/*
 * Lets two phones on one network keep a common address book. Both add a contact at the same time,
 * then one phone deletes a contact and changes the other, and the second phone must follow. At the
 * end the second phone picks the changed contact as the receiver of a payment. The contacts page
 * is left and entered again wherever a phone has to learn of the other's change.
 */
import { expect, test } from 'vitest';
import { openPhone, type Phone, picture } from './phone';
import { find, findButton, findText, findToken, recoverIdentity } from './steps';

const ANNA = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const BEN = '0x3C44CdDdB6a900fa2b585dd299e03d12FA4293BC';

const findContact = ({ page }: Phone, name: string) =>
  page.getByTestId('contact').filter({ hasText: name, visible: true });

async function openContacts(phone: Phone): Promise<void> {
  await find(phone, 'TabProfile').click();
  await find(phone, 'contacts').click();
  await findText(phone, 'Contacts').waitFor();
}

async function addContact(phone: Phone, name: string, address: string): Promise<void> {
  await find(phone, 'addContact').click();
  await find(phone, 'contactAddress').fill(address);
  await find(phone, 'contactName').fill(name);
  await picture(phone.page, `new contact ${name}`);
  await find(phone, 'saveContact').click();
  await findContact(phone, name).waitFor();
}

async function editContact(phone: Phone, name: string): Promise<void> {
  await findContact(phone, name).click();
  await picture(phone.page, 'contact actions');
  await findButton(phone, 'Edit').click();
  await find(phone, 'saveContact').waitFor();
}

test('two phones share the address book, and a payment takes its receiver from it', async () => {
  const first = await openPhone();
  // Shares the first phone's network, through which the contacts travel, and so must be closed
  // before it.
  const second = await openPhone({ network: first.network });
  try {
    await Promise.all([recoverIdentity(first), recoverIdentity(second)]);
    await Promise.all([openContacts(first), openContacts(second)]);
    await picture(first.page, 'no contacts');
    await Promise.all([addContact(first, 'Anna', ANNA), addContact(second, 'Ben', BEN)]);

    // The first phone comes twice, since its first visit may be too early for what the second one
    // has added.
    for (const phone of [first, second, first]) {
      await findButton(phone, 'Back').click();
      await find(phone, 'contacts').click();
      // Either contact shows that the list is there; both are asked for only after the last visit.
      await findContact(phone, 'Anna').or(findContact(phone, 'Ben')).first().waitFor();
    }
    for (const phone of [first, second]) {
      await findContact(phone, 'Anna').waitFor();
      await findContact(phone, 'Ben').waitFor();
    }
    await picture(first.page, 'contacts');

    await editContact(first, 'Ben');
    await picture(first.page, 'edit contact');
    await find(first, 'deleteContact').click();
    await findButton(first, 'Confirm').click();
    await findContact(first, 'Ben').waitFor({ state: 'detached' });
    await findButton(first, 'Back').waitFor();
    await findButton(second, 'Back').click();
    // Each round enters the page anew and waits for Anna, since a list that hasn't loaded would
    // also count no Ben. The extra second leaves time for a change to arrive. If Ben is still
    // there, the phone goes back so that the next round can enter again; at 0 it stays on the
    // contacts page, where the steps below go on.
    await expect
      .poll(async () => {
        await find(second, 'contacts').click();
        await findContact(second, 'Anna').waitFor();
        await second.page.waitForTimeout(1000);
        const count = await findContact(second, 'Ben').count();
        if (count > 0) await findButton(second, 'Back').click();
        return count;
      })
      .toBe(0);

    await editContact(first, 'Anna');
    await find(first, 'contactAddress').fill(BEN);
    await find(first, 'saveContact').click();
    // Ben's contact is gone by now, so his address on the page can only be Anna's new one.
    await findText(first, BEN).waitFor();
    await findButton(second, 'Back').click();
    await find(second, 'TabAssets').click();
    await findToken(second, 'ETH').waitFor();
    await findButton(second, 'Transfer').click();
    await second.page.getByTestId('tokenRow').filter({ hasText: 'ETH', visible: true }).first().click();
    await find(second, 'contacts').click();
    await findText(second, BEN).waitFor();
    await findContact(second, 'Anna').click();
    // The second phone had seen Anna with her former address, so it names that one and wants a
    // "Continue" before the form takes the new one.
    await second.page.getByText(`Before: ${ANNA}`).waitFor();
    await picture(second.page, 'changed contact');
    await findButton(second, 'Continue').click();
    // Polls, because the form may fill in only after the notice has closed.
    await expect.poll(() => find(second, 'receiver').inputValue()).toBe(BEN);
    expect([...first.errors, ...second.errors]).toEqual([]);
  } finally {
    await picture(first.page, 'contacts end first');
    await picture(second.page, 'contacts end second');
    await second.close();
    await first.close();
  }
});
