/*
 * Renders the reader where no camera can be started, so that it offers its file field, and lets
 * the decoder's module fail to load before it loads at the second picture.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { CodeReader } from './camera';

/**
 * Mock factories are moved above the imports, so the state they share with the test has to be
 * hoisted too.
 */
const app = vi.hoisted(() => ({ toasts: [] as string[], isOffline: true }));

vi.mock('./shortToast', () => ({ showShortToast: (text: string) => app.toasts.push(text) }));
vi.mock('./codeDecoder', () => {
  // A factory that throws makes the import fail; the next import runs it again and sees the new
  // value of `isOffline`.
  if (app.isOffline) throw new Error('no connection');
  return { decodePicture: () => 'text of the code' };
});

test('a reader whose script does not come says so, and tries again at the next picture', async () => {
  const context = { fillRect() {}, drawImage() {}, getImageData: () => ({}) };
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
  vi.stubGlobal('createImageBitmap', async () => ({ width: 9, height: 9, close() {} }));
  vi.stubGlobal('fetch', async () => new Response());
  URL.createObjectURL = () => 'blob:picture';
  URL.revokeObjectURL = () => {};

  const handleRead = vi.fn();
  render(<CodeReader onRead={handleRead} />);
  const pick = async () => {
    const field = await screen.findByTestId('codeReaderFile');
    fireEvent.change(field, { target: { files: [new File([], 'code.png')] } });
  };
  await pick();
  await waitFor(() => expect(app.toasts).toEqual(['network_error']));
  app.isOffline = false;
  await pick();
  await waitFor(() => expect(handleRead).toHaveBeenCalledWith('text of the code'));
  // The picture that was read added no second toast.
  expect(app.toasts).toHaveLength(1);
});
