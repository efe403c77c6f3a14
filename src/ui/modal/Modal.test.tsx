import { act, fireEvent, render, screen } from '@testing-library/react';
import { memo, type ReactNode, useState } from 'react';
import { Pressable, Text, TextInput } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useLockLayer } from '@/ui/overlay/layers';
import { Modal } from './Modal';
import { useBackAction } from './useBackAction';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const pressEscape = () => fireEvent.keyDown(document.activeElement ?? document, { key: 'Escape' });

function Lock() {
  useLockLayer();
  return null;
}

it('stays away when the lock covered it in the middle of its closing', async () => {
  const onModalHide = vi.fn();
  const draw = (isVisible: boolean, lock?: ReactNode) => (
    <>
      <Modal isVisible={isVisible} onModalHide={onModalHide}>
        <Text>content</Text>
      </Modal>
      {lock}
    </>
  );
  const { rerender } = render(draw(true));
  await wait(300);
  rerender(draw(false));
  await wait(100);
  rerender(draw(false, <Lock />));
  await wait(300);
  rerender(draw(false));
  await wait(300);
  expect(screen.queryByText('content')).toBeNull();
  expect(onModalHide).toHaveBeenCalledOnce();
});

it('has risen when the lock goes that covered it in the middle of its opening', async () => {
  const draw = (lock?: ReactNode) => (
    <>
      <Modal isVisible testID="modal" />
      {lock}
    </>
  );
  const { rerender } = render(draw());
  await wait(60);
  rerender(draw(<Lock />));
  await wait(300);
  rerender(draw());
  await wait(300);
  expect(screen.getByTestId('modal').style.opacity).toBe('1');
});

it('closes by a downward swipe, unless that scrolls its content back', async () => {
  const onModalHide = vi.fn();
  render(
    <Modal isVisible onModalHide={onModalHide}>
      <Text>content</Text>
    </Modal>,
  );
  await wait(300);
  const content = screen.getByText('content');
  const swipe = async () => {
    fireEvent.mouseDown(content, { clientY: 0, buttons: 1 });
    for (const clientY of [20, 60, 120]) {
      vi.advanceTimersByTime(16);
      fireEvent.mouseMove(content, { clientY, buttons: 1 });
    }
    fireEvent.mouseUp(content, { clientY: 120 });
    await wait(300);
  };
  content.scrollTop = 50;
  await swipe();
  expect(onModalHide).not.toHaveBeenCalled();
  content.scrollTop = 0;
  await swipe();
  expect(onModalHide).toHaveBeenCalledOnce();
});

function Steps() {
  const [step, setStep] = useState(0);
  return (
    <>
      <Pressable role="button" onPress={() => setStep(1)}>
        <Text>start</Text>
      </Pressable>
      <Modal isVisible={step === 1}>
        <Pressable role="button" onPress={() => setStep(2)}>
          <Text>next</Text>
        </Pressable>
      </Modal>
      <Modal isVisible={step === 2}>
        <TextInput autoFocus />
      </Modal>
    </>
  );
}

it('gives the focus back to its opener', async () => {
  render(<Steps />);
  const start = screen.getByRole('button', { name: 'start' });
  act(() => start.focus());
  fireEvent.click(start);
  await wait(300);
  pressEscape();
  await wait(300);
  expect(document.activeElement).toBe(start);
});

it('leaves the focus to the modal that was opened from it', async () => {
  render(<Steps />);
  const start = screen.getByRole('button', { name: 'start' });
  act(() => start.focus());
  fireEvent.click(start);
  await wait(300);
  fireEvent.click(screen.getByRole('button', { name: 'next' }));
  await wait(600);
  expect(screen.queryByText('next')).toBeNull();
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
});

it("leaves the keys to the system's alert above it", async () => {
  render(<Modal isVisible />);
  await wait(300);
  const alert = document.createElement('dialog');
  alert.setAttribute('open', '');
  document.body.append(alert);
  const isTaken = (key: string) => !fireEvent.keyDown(document.body, { key });
  expect([isTaken('Escape'), isTaken('Tab')]).toEqual([false, false]);
  alert.remove();
  expect([isTaken('Tab'), isTaken('Escape')]).toEqual([true, true]);
});

const Page = memo(function Page({ onBack }: { onBack: () => void }) {
  useBackAction(true, onBack);
  return null;
});

it('calls the latest handler of a component that is memoised', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  render(<Page onBack={first} />).rerender(<Page onBack={second} />);
  pressEscape();
  expect([first, second].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
});
