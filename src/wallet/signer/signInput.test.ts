import { beforeEach, expect, test, vi } from 'vitest';
import { startWalletStore } from '@/store/wallets/testStore';
import type { SignParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';
import { validateSignInput } from './signInput';

const validateSignFields = vi.hoisted(() => vi.fn());
vi.mock('@/wallet/signRequest/validation/validate', () => ({ validateSignFields }));

beforeEach(() => {
  startWalletStore();
  validateSignFields.mockReset().mockReturnValue({ valid: true, message: '' });
});

function check(mode: string, signParams: object, previewParams: object = {}, skipped?: RuleName[]) {
  validateSignInput(mode, signParams as SignParams, previewParams as PreviewParams, skipped);
  const [record, rules] = validateSignFields.mock.lastCall ?? [];
  return { record, rules: rules.join() };
}

test.each([
  ['onlineTransaction', 'preview', 'tokenBalance,ethFee,tokenBalanceAndFee,value'],
  ['offlineTransaction', 'signed', ''],
])('%s of Ethereum checks the %s amount', (mode, value, more) => {
  const { record, rules } = check(
    mode,
    { chainType: 'ETHEREUM', value: 'signed', chainId: 1 },
    { value: 'preview' },
  );
  expect(record.value).toBe(value);
  expect(rules).toBe(['from,nonce,gas,to,data,chainId,password,fileId,feeData', more].filter(Boolean).join());
});

test('the rules follow the chain, the EOS action and what is skipped', () => {
  const eos = (name: string) => ({
    chainType: 'EOS',
    actions: [{ name, data: { to: 'bob', quantity: '1.5000 EOS' } }],
  });
  expect(check('onlineTransaction', eos('transfer'))).toMatchObject({
    record: { to: 'bob', amount: '1.5000' },
    rules: 'from,to,eosBalance,amount',
  });
  expect(check('onlineTransaction', eos('vote')).rules).toBe('from');
  expect(check('offlineTransaction', { chainType: 'EOS' }).rules).toBe('from,to,password');
  expect(check('onlineTransaction', { chainType: 'COSMOS' }, {}, ['password']).rules).toBe('from');
  expect(check('onlineTransaction', { chainType: 'TEZOS' }).rules).toBe('');
  expect(check('onlinePersonalSign', { chainType: 'TRON', data: 'hi' })).toMatchObject({
    record: { toSignMessage: 'hi' },
    rules: 'toSignMessage',
  });
  validateSignFields.mockReturnValue({ valid: false, message: 'invalid_toSignData' });
  expect(() => check('onlinePersonalSign', { chainType: 'TRON' })).toThrow('invalid_toSignData');
});
