import { beforeEach, describe, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { openFreshRealm } from '@/store/database/testRealm';
import { createIdentity } from '@/store/identityActions';
import type { ContactRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { selectAllContacts } from '@/store/wallets/walletSelectors';
import { findFormerAddress, settleChangedContact } from './changedContacts';
import { createContact, deleteContact, updateContact } from './contactActions';
import { keepDeletedContacts } from './deletedContacts';
import { syncContacts } from './syncContacts';

const server = vi.hoisted(() => ({
  file: undefined as string | undefined,
  read: vi.fn(),
  write: vi.fn(),
  alert: vi.fn(),
}));
vi.mock('@/services/api/ipfs', () => ({ getContentByPath: server.read, putContentByPath: server.write }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: server.alert }));
vi.mock('@/native/bridges/legacy', () => ({
  legacyKeyStore: {
    encryptDataToIpfs: async ({ content }: { content: string }) => ({ encrypted: `locked ${content}` }),
    decryptDataFromIpfs: async ({ encrypted }: { encrypted: string }) => ({ content: encrypted.slice(7) }),
  },
}));

const contact = (id: string, timestamp = 1): ContactRecord => ({
  id,
  chainType: 'ETHEREUM',
  address: id,
  name: id,
  description: '',
  timestamp,
});

const store = (...contacts: ContactRecord[]) => {
  server.file = `locked ${JSON.stringify({ contacts })}`;
};
const listStored = () =>
  JSON.parse((server.file ?? '').slice(7)).contacts.map(({ name }: ContactRecord) => name);
const listOwn = () => selectAllContacts().map(({ name }) => name);

beforeEach(async () => {
  vi.resetAllMocks();
  server.file = undefined;
  server.read.mockImplementation(async () => {
    if (server.file === undefined) throw new Error('open contact.json: No such file or directory');
    return server.file;
  });
  server.write.mockImplementation(async ({ content }) => {
    server.file = content;
  });
  await openFreshRealm();
  startStore();
  const identity = { identifier: 'me', ipfsId: 'Qm', name: 'Anna', isBackup: true, email: '' };
  dispatch(createIdentity({ ...identity, quizPassed: false }));
});

it('writes the first file, and takes what other phones have added', async () => {
  dispatch(createContact(contact('own')));
  await syncContacts();
  expect(listStored()).toEqual(['own']);
  store(contact('own'), contact('other'));
  await syncContacts();
  expect(listOwn()).toEqual(['own', 'other']);
});

it('keeps what the user changes while the file is on its way', async () => {
  store(contact('a'), contact('b'));
  await syncContacts();
  server.read.mockImplementationOnce(async () => {
    dispatch(updateContact({ ...contact('a', 2), name: 'changed' }));
    keepDeletedContacts([contact('b')]);
    dispatch(deleteContact(contact('b')));
    return server.file;
  });
  await syncContacts();
  expect([listOwn(), listStored()]).toEqual([['changed'], ['changed']]);
});

it('never undoes a deletion, though syncs fail and a slow phone writes the contact back', async () => {
  store(contact('a'), contact('b'));
  await syncContacts();
  dispatch(deleteContact(contact('b')));
  server.read.mockRejectedValueOnce(new Error('timeout'));
  await syncContacts([contact('b')]);
  expect(server.alert).not.toHaveBeenCalled();
  server.write.mockRejectedValueOnce(new Error('timeout'));
  await syncContacts();
  expect(server.alert).toHaveBeenCalledOnce();

  await syncContacts();
  await syncContacts();
  expect(listStored()).toEqual(['a']);
  store(contact('a'), contact('b'));
  await syncContacts();
  expect([listOwn(), listStored()]).toEqual([['a'], ['a']]);
});

it('joins what another phone writes between reading and writing', async () => {
  dispatch(createContact(contact('own')));
  store();
  server.read.mockImplementationOnce(async () => {
    const old = server.file;
    store(contact('other'));
    return old;
  });
  await syncContacts();
  expect(listStored().sort()).toEqual(['other', 'own']);
  expect(listOwn().sort()).toEqual(['other', 'own']);
});

it('leaves all as it is when the file cannot be read', async () => {
  dispatch(createContact(contact('own')));
  for (const file of ['locked {', 'locked {"contacts":{}}']) {
    server.file = file;
    await syncContacts();
    expect([server.file, listOwn()]).toEqual([file, ['own']]);
  }
});

describe('addresses that another device has changed', () => {
  const anna = { ...contact('anna'), address: '0xA' };
  const ben = { ...contact('ben'), address: '0xB' };
  const readFormer = () =>
    Object.fromEntries(selectAllContacts().map((one) => [one.name, findFormerAddress(one)]));

  beforeEach(async () => {
    store(anna, ben);
    await syncContacts();
    expect(readFormer()).toEqual({ anna: undefined, ben: undefined });
  });

  it.each([
    ['edited', [{ ...anna, address: '0xT', timestamp: 2 }, ben], { anna: '0xA', ben: undefined }],
    [
      'put in place of a deleted one',
      [{ ...contact('0xT'), name: 'Anna ' }, ben],
      { 'Anna ': '0xA', ben: undefined },
    ],
    [
      'exchanged with their names',
      [
        { ...anna, name: 'ben', timestamp: 2 },
        { ...ben, name: 'anna', timestamp: 2 },
      ],
      { ben: '0xB', anna: '0xA' },
    ],
    ['only named anew', [{ ...anna, name: 'Ann', timestamp: 2 }, ben], { Ann: undefined, ben: undefined }],
  ])('are told when they were %s', async (_case, stored, expected) => {
    server.file = `locked ${JSON.stringify({ contacts: stored, deleted: stored[0]?.id === '0xT' ? [anna] : [] })}`;
    await syncContacts();
    expect(readFormer()).toEqual(expected);
  });

  it.each(['Anna', 'An\u200bna', '\u0410nna'])('are told when %j comes back later', async (name) => {
    server.file = `locked ${JSON.stringify({ contacts: [ben], deleted: [anna] })}`;
    await syncContacts();
    expect(readFormer()).toEqual({ ben: undefined });
    store({ ...contact('0xT', 2), name }, contact('carol'), ben);
    await syncContacts();
    expect(readFormer()).toEqual({ [name]: '0xA', carol: undefined, ben: undefined });
  });

  it('are told when others came in between', async () => {
    const thief = { ...contact('0xT', 2), name: 'anna' };
    const renamed = { ...anna, name: 'Zoe', timestamp: 2 };
    for (const stored of [
      [renamed, ben],
      [renamed, ben, thief],
      [renamed, ben],
      [renamed, ben, thief],
    ]) {
      const deleted = stored.includes(thief) ? [] : [thief];
      server.file = `locked ${JSON.stringify({ contacts: stored, deleted })}`;
      await syncContacts();
    }
    expect(readFormer()).toEqual({ Zoe: undefined, ben: undefined, anna: '0xA' });
  });

  it('are told once, with the one that the user has known, and not when it is back', async () => {
    const edit = async (address: string, timestamp: number) => {
      store({ ...anna, address, timestamp }, ben);
      await syncContacts();
      await syncContacts();
      return readFormer().anna;
    };
    expect(await edit('0xT', 2)).toBe('0xA');
    expect(await edit('0xU', 3)).toBe('0xA');
    expect(await edit('0xA', 4)).toBeUndefined();
    expect(await edit('0xT', 5)).toBe('0xA');
    settleChangedContact(anna);
    expect(await edit('0xT', 6)).toBeUndefined();
  });
});
