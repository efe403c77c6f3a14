import { beforeEach, expect, it } from 'vitest';
import { startStore } from '@/app/start/testStore';
import {
  type ContactDraft,
  changeDraft,
  hasOtherWithAddress,
  makeContactId,
  readScannedAddress,
  toDraft,
  validateContact,
} from './contactDraft';

const ANNA = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const BITCOIN = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';

beforeEach(() => void startStore());

const anna = { id: `ETHEREUM-${ANNA}`, chainType: 'ETHEREUM', name: 'Anna', address: ANNA } as const;

it('begins with the chain of the address', () => {
  expect([{ address: BITCOIN }, { address: ANNA }, {}].map((start) => toDraft(start).chainType)).toEqual([
    'BITCOIN',
    'ETHEREUM',
    'ETHEREUM',
  ]);
});

it.each<[string, Partial<ContactDraft>[], string]>([
  ['no name', [{ name: ' ' }], 'empty_name'],
  ['an address with blanks around it', [{ address: ` ${ANNA}\n` }], ''],
  ['a name that is still looked up', [{ address: 'anna.eth' }], 'cant_resolve_address'],
  ['a name with an address', [{ address: 'anna.eth' }, { mappingAddress: ANNA }], ''],
  ['a name without one', [{ address: 'x.eth' }, { mappingAddress: 'x.eth' }], 'invalid_$chain_address ETH'],
  [
    'a name found for another chain',
    [{ address: 'anna.eth' }, { mappingAddress: ANNA }, { chainType: 'BITCOIN' }],
    'cant_resolve_address',
  ],
  ['an address of another chain', [{ chainType: 'BITCOIN' }], 'invalid_$chain_address BTC'],
  ['an unknown chain', [{ chainType: 'NEWER' as ContactDraft['chainType'] }], 'empty_chain'],
])('judges %s', (_title, changes, problem) => {
  expect(validateContact(changes.reduce(changeDraft, toDraft(anna)))).toBe(problem);
});

it('finds the same address in other letters and with blanks, on the same chain only', () => {
  const draft = { ...toDraft({ address: ` ${ANNA.toLowerCase()} ` }), name: 'Other' };
  expect(hasOtherWithAddress([anna], draft)).toBe(true);
  expect(hasOtherWithAddress([anna], { ...draft, id: anna.id })).toBe(false);
  expect(hasOtherWithAddress([anna], { ...draft, chainType: 'TRON' })).toBe(false);
});

it('gives a new contact no id that an edited one has kept', () => {
  const moved = { ...anna, address: '0x1' };
  expect(makeContactId([moved], toDraft({ address: ANNA }))).toBe(`${anna.id}-2`);
});

it.each([
  [ANNA, ANNA],
  ['anna.eth', 'anna.eth'],
  [`ethereum:${ANNA}?value=1`, ANNA],
  [`bitcoin:${BITCOIN}`, undefined],
  ['hello', undefined],
])('reads the code %s', (text, address) => {
  const read = () => readScannedAddress(text, 'ETHEREUM');
  if (address) expect(read()).toBe(address);
  else expect(read).toThrow('scan_right_address');
});
