import { expect, it, vi } from 'vitest';
import { handleScan } from './scannedText';

const app = vi.hoisted(() => ({ navigate: vi.fn(), track: vi.fn(), remember: vi.fn() }));

vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate: app.navigate } }));
vi.mock('@/ui/navigation/toScanner', () => ({ toScanner: () => {} }));
vi.mock('@/services/analytics/analytics', () => ({ track: app.track }));
vi.mock('@/store/dapps/dappActions', () => ({ addSearchHistory: app.remember }));
vi.mock('@/features/Dapp/flows/DAppFlowRegistry', () => ({ DAppFlowRegistry: {} }));

const page = (url: string) => ({ screen: 'DappView', passProps: { url, from: 'Scan' } });
const search = (keyword: string) => ({ screen: 'DappSearch', passProps: { keyword } });

it.each([
  ['shop.example', page('https://shop.example')],
  ['http://shop.example/a?b=1', page('http://shop.example/a?b=1')],
  ['HTTPS://shop.example', page('HTTPS://shop.example')],
  ['two words', search('two words')],
])('opens the page that "%s" names, or searches for it', (text, target) => {
  handleScan(text);
  expect(app.navigate).toHaveBeenLastCalledWith(target);
});

it.each([
  'test test test test test test test test test test test junk',
  `0x${'ab'.repeat(32)}`,
  '5KJvsngHeMpm884wtkJNzQGaCErckhHJBGFsvd3VyK5qMZXj3hS',
  '{"crypto":{"ciphertext":"00"}}',
])('tells nobody of a secret: %s', (text) => {
  vi.clearAllMocks();
  handleScan(text);
  expect(app.navigate).toHaveBeenCalledExactlyOnceWith(search(''));
  expect(JSON.stringify(app.track.mock.calls)).not.toContain(text.slice(2, 12));
  expect(app.remember).not.toHaveBeenCalled();
});
