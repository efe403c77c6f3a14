import { expect, test } from 'vitest';
import { getStatusContent } from './orderStatus';

test('a status reads the same in either case', () => {
  expect(getStatusContent('success')).toEqual(getStatusContent('SUCCESS'));
  expect(getStatusContent('success').text).toBe('exchange_success');
  expect(getStatusContent('INVALID')).toEqual(getStatusContent('failed'));
  expect(getStatusContent('approving').text).toBe('quandrel_exchange_pending');
});
