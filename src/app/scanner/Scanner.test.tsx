import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { openEventBus } from '@/base/eventBus';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import type { ScannerParams } from '@/ui/navigation/toScanner';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import type { Scan } from './dispatch';
import { Scanner } from './Scanner';

const app = vi.hoisted(() => ({
  read: undefined as ((text: string) => void) | undefined,
  handleScheme: vi.fn<(text: string, scan: Scan) => void>(),
  alert: vi.fn(),
  pop: vi.fn(),
}));
vi.mock('@/platform/camera', () => ({
  CodeReader: ({ onRead }: { onRead: (text: string) => void }) => {
    app.read = onRead;
    return null;
  },
}));
vi.mock('./dispatch', () => ({ handleScheme: app.handleScheme }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { pop: app.pop, execDelayTaskSoon: () => {} },
}));
vi.mock('@/base/codes/scheme', () => ({
  encodeUrlScheme: ({ targetAddress }: { targetAddress: string }) => `ethereum:${targetAddress}`,
}));

const route = { key: 'Scanner-1', name: 'Scanner' };
const navigation = { addListener: () => () => {}, isFocused: vi.fn(() => true), setOptions: () => {} };

function open(params: ScannerParams = {}) {
  const place = { route: { ...route, params }, navigation } as unknown as ScreenProps;
  render(<Scanner {...place} />);
  act(() => void vi.advanceTimersByTime(300));
}
const read = async (text: string) => {
  await act(async () => app.read?.(text));
};

beforeEach(() => {
  startStore();
  vi.clearAllMocks();
  vi.useFakeTimers();
  app.read = undefined;
  return () => void vi.useRealTimers();
});

it('hands a text to its caller once, and reads again after an error has been seen', async () => {
  const scanCallback = vi.fn().mockImplementationOnce(() => {
    throw new Error('no address');
  });
  open({ type: 'callback', scanCallback });
  await read('first');
  await read('first');
  expect(scanCallback).toHaveBeenCalledTimes(1);
  const [, message, [button]] = app.alert.mock.calls[0] as [null, string, [{ onPress: () => void }]];
  expect(message).toBe('no address');

  button.onPress();
  await read('iban:XE7338O073KYGTWWZN0F2WZ0R8PX5ZPPZS?to=thief');
  expect(scanCallback).toHaveBeenLastCalledWith('ethereum:0x00c5496aEe77C1bA1f0854206A26DdA82a81D6D8');
});

it('reads nothing while something lies over it', async () => {
  const scanCallback = vi.fn();
  open({ type: 'callback', scanCallback });
  navigation.isFocused.mockReturnValueOnce(false);
  await read('behind the lock');
  await read('seen');
  expect(scanCallback.mock.calls).toEqual([['seen']]);
});

it('collects the parts of a long text and opens it once', async () => {
  open();
  for (const text of ['qr:2@3?c', 'qr:0@3?qr:0@1?', 'qr:2@3?c']) await read(text);
  expect(app.handleScheme).not.toHaveBeenCalled();
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('67');
  await read('qr:1@3?b');
  await read('qr:1@3?b');
  expect(app.handleScheme.mock.calls.map(([text]) => text)).toEqual(['qr:0@1?bc']);
});

it('lets the user choose', async () => {
  const run = vi.fn();
  app.handleScheme.mockImplementation((_, { choose }) => choose([{ title: 'Transfer', run }]));
  open();
  await read('address');
  fireEvent.click(screen.getByRole('button', { name: 'Transfer' }));
  act(() => void vi.advanceTimersByTime(500));
  expect(run).toHaveBeenCalledTimes(1);
});

it('tells its caller that the user has left', () => {
  const scanCancel = vi.fn();
  open({ scanCancel });
  fireEvent.click(screen.getByRole('button', { name: 'back' }));
  expect([scanCancel.mock.calls.length, app.pop.mock.calls.length]).toEqual([1, 0]);
});

it('draws header buttons that call the screen, unless disabled', () => {
  const handle = vi.fn();
  openEventBus.on('Key', handle);
  const params = { walletId: 'a' };
  const items = [
    { id: 'handleSave', title: 'Save' },
    { id: 'handleDelete', title: 'Delete', disabled: true },
  ];
  render(renderHeaderButtons({ key: 'Key', params }, items));
  for (const button of screen.getAllByRole('button')) fireEvent.click(button);
  expect(handle.mock.calls).toEqual([['handleSave', params]]);
  expect(renderHeaderButtons({ key: 'Key' })).toBeUndefined();
});
